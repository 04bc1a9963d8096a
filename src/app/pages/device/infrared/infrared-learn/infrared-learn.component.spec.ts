/*
 * Runs the learn page against a simulated home with fake timers: a key stored at the first try,
 * one whose storing has no clear end, and a result that belongs to a learning already called off.
 * The stubbed pop tells whether the page went back, and every command is noted so that the
 * call-offs can be counted.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { TestHome } from '../../../../../test-home';
import { createPage } from '../../../../../test-page';
import { CmdService } from '../../../../service/cmd/cmd.service';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { EventBusService } from '../../../../service/event/event-bus.service';
import { GlobalService } from '../../../../service/helper/global.service';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { InfraredLearnComponent } from './infrared-learn.component';

describe('learning a key', () => {
  const pop = vi.fn();
  let at: TestHome;
  let sent: unknown[];

  beforeEach(() => {
    vi.useFakeTimers();
    pop.mockReset();
    TestBed.configureTestingModule({
      providers: [{ provide: NavigatorService, useValue: { pop, hasPane: () => false } }],
    });
    at = new TestHome().open().connect();
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    Object.assign(TestBed.inject(CustomToastService), { showToast: vi.fn(), hideToast: vi.fn() });
    const cmd = TestBed.inject(CmdService);
    const { send } = cmd;
    sent = [];
    // Notes the command as text and then really sends it, so that the simulated hub still answers.
    cmd.send = (command) => (sent.push(JSON.stringify(command)), send(command));
  });
  afterEach(() => vi.useRealTimers());

  // Without a commandId the page learns a new key; with one, it learns that key anew.
  function learn(name: string, commandId?: string) {
    const [remote] = at.home.getDevicesOfType('customize');
    const fixture = createPage(InfraredLearnComponent, {
      deviceId: remote.id,
      irDeviceId: at.idOf('Media remote'),
      ...(commandId && { commandId }),
    });
    fixture.detectChanges();
    const page = fixture.componentInstance;
    page.ionViewWillEnter();
    page.name.set(name);
    page.onSubmit();
    return page;
  }
  // The closing brace is part of the match, so "learn" has to be the last property of its object.
  const calledOff = () => sent.filter((command) => String(command).includes('"learn":1}')).length;

  it('goes back with the stored key, and calls nothing off that is over', async () => {
    learn('Stars');
    await vi.advanceTimersByTimeAsync(3_000);
    expect([pop.mock.calls.length, calledOff()]).toEqual([1, 0]);
    expect(at.home.getDevicesOfType('customize')[0].command).toContainEqual(
      expect.objectContaining({ name: 'Stars' }),
    );
  });

  it.each([
    ['new', undefined],
    ['learned anew', 'Lens'],
  ])('stores a %s one once when the answer to the first try was lost', async (_, known) => {
    const { getRooms, setDeviceIconInRoom: write } = at.cloud;
    // The write gets through, but the page hears null, and from then on the rooms can't be read
    // either. So it can't find out that the key was stored.
    at.cloud['setDeviceIconInRoom'] = (...args) => {
      write(...args).subscribe();
      at.cloud['getRooms'] = () => of(null);
      return of(null);
    };
    const keys = () => at.home.getDevicesOfType('customize')[0].command ?? [];
    const { length } = keys();
    const page = learn('Stars', keys().find(({ name }) => name === known)?.id);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(pop).not.toHaveBeenCalled();
    Object.assign(at.cloud, { getRooms, setDeviceIconInRoom: write });
    // With the cloud restored, the home reads what the first try has left there: one key of that
    // name.
    at.home.updateRoomsFromCloud(at.sim.homeId);
    expect(keys().filter(({ name }) => name === 'Stars')).toHaveLength(1);
    page.onSubmit();
    await vi.advanceTimersByTimeAsync(3_000);
    expect(pop).toHaveBeenCalled();
    expect(keys().filter(({ name }) => name === 'Stars')).toHaveLength(1);
    // A key learned anew takes the place of "Lens", so the number stays; a new key adds one, not
    // two, despite two tries.
    expect(keys()).toHaveLength(known ? length : length + 1);
  });

  it('is not ended by the last word of the one that was called off before it', async () => {
    at.sim.faults.nobodyPresses = true;
    learn('Stars').onBack();
    const next = learn('Moon');
    const payload = { Status: '17' };
    TestBed.inject(EventBusService).publish('device/cfg/result', { data: { payload } });
    expect([calledOff(), next.isLearning()]).toEqual([1, true]);
    // 62 seconds are more than the hub's minute but less than the page's own 70, so it is the
    // hub's word that ends this learning.
    await vi.advanceTimersByTimeAsync(62_000);
    expect(next.isLearning()).toBe(false);
  });
});
