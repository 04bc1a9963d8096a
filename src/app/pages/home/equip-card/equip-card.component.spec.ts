/*
 * Drives the real card component with taps and device reports, while the services that send orders
 * and open pages are replaced by stubs that write down their calls. A test shows a device, taps,
 * and then reads the drawn switch together with what was recorded. The clock is faked, so that
 * waiting for an answer and the gap between two taps take no real time.
 */
import { signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DeviceReach } from '../../../service/helper/device-reach';
import { MessageService } from '../../../service/helper/message.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import type { Card } from '../card-list';
import { openStatus } from '../open-status';
import { EquipCardComponent } from './equip-card.component';

describe('a device’s card', () => {
  let fixture: ComponentFixture<EquipCardComponent>;
  // Each entry starts with the name of the sending method's stub: device, mesh or socket. Its
  // arguments follow.
  let sent: unknown[][];
  let opened: string[];
  let hasRoad: boolean;
  // Made once for all tests, so it still holds the last test's card until show() replaces it.
  // Nothing should be drawn before that.
  const live = signal<Card | undefined>(undefined);

  const button = () => fixture.nativeElement.querySelector('[role=switch]') as HTMLElement | null;
  const isOn = () => button()?.getAttribute('aria-checked');
  // Plays a report from the device. The card's fields are spread last, so a case can override the
  // defaults, as with alive: 0. The open status is worked out by the app's own function, not
  // written by hand.
  const show = (card: Omit<Card, 'id' | 'openStatus'>) => {
    const device = { id: 'd1', name: 'Light', alive: 1, ...card };
    live.set({ ...device, openStatus: openStatus(device) });
    TestBed.inject(MessageService).sendMessage({ source: 'app', action: 'update_device' });
    fixture.detectChanges();
  };
  // The button is looked up at the time of the tap, so it is the one drawn now. Without a button
  // the click throws and the test fails.
  const tap = (element = button()) => {
    element!.click();
    fixture.detectChanges();
  };
  // Channel 1 stays off, so a card that read the wrong channel would show it.
  const light = (status: number): Omit<Card, 'id' | 'openStatus'> => ({
    type: 'Switch_2gang',
    switchIndex: 2,
    payload: { status: { 1: 0, 2: status } },
  });

  beforeEach(() => {
    // Must come before the component is made. The double tap is measured with performance.now(),
    // which has to follow this clock.
    vi.useFakeTimers();
    [sent, opened, hasRoad] = [[], [], true];
    const send =
      (name: string) =>
      (...order: unknown[]) => {
        // The order is recorded even when it fails. hasRoad is read at the call, so a test can
        // change it between two taps.
        sent.push([name, ...order]);
        return hasRoad;
      };
    TestBed.configureTestingModule({
      providers: [
        {
          provide: DeviceReach,
          useValue: { isOnline: ({ alive }: Card) => alive === 1, isCutOff: () => false },
        },
        {
          provide: CmdApiService,
          useValue: {
            controlDevicePayload: send('device'),
            controlSpsDevice: send('mesh'),
            controlSPSPayload: send('socket'),
          },
        },
        {
          provide: GlobalUpdateService,
          useValue: { lookAtHome: (done: () => void) => done() },
        },
        { provide: HomeService, useValue: { multiBlegatewayControl: () => 'S1,S2' } },
        {
          provide: UIDataService,
          useValue: { getDeviceRoomId: () => '7' },
        },
        {
          provide: NavigatorService,
          useValue: {
            getCurrentUrl: () => '/myHome',
            hasPane: () => false,
            isChanging: () => false,
            open: (url: string) => opened.push(url),
          },
        },
      ],
    });
    fixture = TestBed.createComponent(EquipCardComponent);
    // The input takes the signal itself, not its value; later reports go through the signal
    // without setting the input again.
    fixture.componentRef.setInput('card', live);
  });

  it('shows at once what was asked for, and stays with it when the device follows', () => {
    show(light(0));
    tap();
    // The order names channel 2 alone and leaves channel 1 untouched.
    expect(sent).toEqual([['device', 'd1', 'Switch_2gang', { status: { 2: 1 } }]]);
    expect(isOn()).toBe('true');
    show(light(1));
    // The report of 1 has fulfilled the wish, so this later 0 counts as news from the device and
    // turns the switch off.
    show(light(0));
    expect(isOn()).toBe('false');
  });

  it('turns back with a word when the device says nothing, or no road leads to it', () => {
    const said = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    show(light(0));
    tap();
    // No report comes in this time, so the switch falls back to the 0 that the device last told.
    vi.advanceTimersByTime(5000);
    fixture.detectChanges();
    expect(isOn()).toBe('false');
    hasRoad = false;
    tap();
    // flat() joins the arguments of all toast calls in order, so this checks what was said but not
    // how it was split into calls.
    expect([isOn(), said.mock.calls.flat()]).toEqual(['false', ['control_failed', 2014]]);
  });

  it('takes a second tap for a change of mind, whatever the device has told meanwhile', () => {
    show(light(1));
    tap();
    tap();
    // The last argument is the payload: first off, then on again, though no report came in
    // between.
    expect(sent.map((order) => order.at(-1))).toEqual([{ status: { 2: 0 } }, { status: { 2: 1 } }]);
    // This is the late echo of the first order. The second wish is still open, so the switch must
    // not flicker to off.
    show(light(0));
    expect(isOn()).toBe('true');
  });

  // In the floor heating, the part's status 0 counts and not the outer 1, so the order is to turn
  // on, and it goes out under the real type. The dimmer's status 2 isn't taken for on, so a tap
  // sends 1. A group without a payload is taken for off. The mesh order also carries the gateways
  // that the home service names.
  it.each<[Omit<Card, 'id' | 'openStatus'>, unknown[]]>([
    [{ type: 'FreshAir', payload: { status: 1 } }, ['device', 'd1', 'FreshAir', { status: 0 }]],
    [
      {
        type: 'VeltaFloorHeating',
        realType: 'ThermostatMulti',
        payload: { support: 7, status: 1, FloorHeating: { status: 0 } },
      },
      ['device', 'd1', 'ThermostatMulti', { FloorHeating: { status: 1 } }],
    ],
    [
      { type: 'Dimmer_Switch_1gang', payload: { status: { 1: 2 } } },
      ['device', 'd1', 'Dimmer_Switch_1gang', { status: { 1: 1 } }],
    ],
    [{ type: 'group' }, ['device', 'd1', 'group', { status: { 1: 1 } }]],
    [
      { type: 'BlemeshSwitch_1gang', category: 'switch', gateway: 'S1', switchIndex: 1 },
      ['mesh', 'd1', 'switch', { status: { 1: 1 } }, 'S1,S2'],
    ],
    [
      { type: 'BlemeshGateway', payload: { status: 1 } },
      ['socket', 'd1', 'BlemeshGateway', { status: 0 }],
    ],
  ])('switches %o', (card, order) => {
    show(card);
    tap();
    // Comparing the whole list also proves that one tap sends one order.
    expect(sent).toEqual([order]);
  });

  // The light fails because it is offline and not cut off; the other two are online and are
  // refused for what they are.
  it.each<Omit<Card, 'id' | 'openStatus'>>([
    { ...light(1), alive: 0 },
    { type: 'DoorSensor' },
    { type: 'Curtain_1gang', switchIndex: 1 },
  ])('can not switch %o', (card) => {
    show(card);
    expect(button()).toBeNull();
  });

  it('opens its page once for a double tap, and a lock’s through its gate', async () => {
    const face = () => fixture.nativeElement.querySelector('.face') as HTMLElement;
    show(light(1));
    tap(face());
    // One millisecond short of the limit, so the second tap is dropped.
    vi.advanceTimersByTime(499);
    tap(face());
    expect(opened).toHaveLength(1);

    const asked = vi.fn();
    // This makes exactly 500 ms since the first tap. The dropped tap didn't start the wait again,
    // so the next one counts.
    vi.advanceTimersByTime(1);
    show({ type: 'Lock_M137' });
    tap(face());
    // Who asks for the second password may be loaded only after the tap.
    TestBed.inject(EventBusService).subscribe('lock_panel_clicked', asked);
    // Lets the waiting message reach the subscriber that came after it was published.
    await Promise.resolve();
    expect(asked.mock.calls[0]![0]).toMatchObject({
      from: 'equip-card',
      data: { path: '/device/lock' },
    });
    // Still the one page from before: the lock went over the event bus and not to the navigator.
    expect(opened).toHaveLength(1);
  });
});
