/*
 * Checks how the lever of a circuit breaker follows orders, reports and trips by hand, with a
 * simulated breaker and fake timers. Orders from the page land in a stub that records them and,
 * depending on road, passes them on to the breaker and tells the page whether they were taken.
 * Reports come the other way through tell and byHand, which both let 500 ms pass so that the page
 * has them before a test looks.
 */
import { TestBed } from '@angular/core/testing';
import type { MockInstance } from 'vitest';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { CircuitBreakerComponent } from './circuit-breaker.component';

describe('the lever of a circuit breaker', () => {
  let at: TestHome;
  let id: string;
  let page: CircuitBreakerComponent;
  let sent: object[];
  /** Whether a transport takes the command, and the breaker hears it. */
  let road: { isOpen: boolean; leadsHome: boolean };
  let offline: MockInstance<DiscoverHelperService['isDeviceOffline']>;

  const tell = (translate: object) => {
    at.sim.change(id, { translate });
    vi.advanceTimersByTime(500);
  };
  const byHand = (value: 1 | 2) => {
    at.sim.operate(id, { reg: 8, value, byHand: true });
    vi.advanceTimersByTime(500);
  };

  beforeEach(() => {
    vi.useFakeTimers();
    [sent, road] = [[], { isOpen: true, leadsHome: true }];
    const controlModBusDevice = (device: string, type: string, model: string, payload: object) => {
      sent.push([type, model, payload]);
      // Being heard and being taken are separate: a command can be accepted and still never reach
      // the breaker, which is how the first test makes the page wait.
      if (road.leadsHome) at.sim.operate(device, { ...payload });
      return road.isOpen;
    };
    const params = { deviceId: '' };
    TestBed.configureTestingModule({
      providers: [{ provide: CmdApiService, useValue: { controlModBusDevice } }],
    });
    at = new TestHome().open();
    params.deviceId = id = at.idOf('Lighting breaker');
    // The answer is fixed to online, and the spy also lets a test count how often the page asks.
    offline = vi.spyOn(TestBed.inject(DiscoverHelperService), 'isDeviceOffline');
    offline.mockReturnValue(false);
    page = createPage(CircuitBreakerComponent, params).componentInstance;
    page.ionViewWillEnter();
  });

  it('stays where the finger put it until the breaker has had its time', () => {
    road.leadsHome = false;
    page.onToggleStatus();
    expect(sent).toEqual([['MODBUS', 'ZEL1P', { cmdType: 0, reg: 8, value: 2 }]]);
    // A report on something other than the status must not move the lever back. Entry 4 of the
    // readings is the voltage, and 230.96 is shown with one decimal as 231.0.
    tell({ Voltage_A: { value: 230.96 } });
    expect([page.isClosed(), page.readings()[4].value]).toEqual([false, '231.0']);
    // With the 500 ms spent in tell this makes 10,000 ms, the patience of the control, after which
    // the reported state shows again.
    vi.advanceTimersByTime(9500);
    expect(page.isClosed()).toBe(true);
  });

  it('goes back at once when the command went nowhere', () => {
    road = { isOpen: false, leadsHome: false };
    const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    page.onToggleStatus();
    expect(page.isClosed()).toBe(true);
    expect(notice).toHaveBeenCalledWith(2014);
  });

  it('lets each notice be read, but for one that it can’t be reached', () => {
    const hide = vi.spyOn(TestBed.inject(CustomToastService), 'hideToast');
    const change = (alive: 0 | 1) => {
      at.sim.change(id, { alive });
      vi.advanceTimersByTime(500);
    };
    // A report from a breaker that was online all along must leave the toast alone, and so must
    // its going offline. Only the return hides it.
    tell({ Voltage_A: { value: 230.96 } });
    change(0);
    expect(hide).not.toHaveBeenCalled();
    change(1);
    expect(hide).toHaveBeenCalledOnce();
  });

  it('can’t be moved from afar after a trip by hand', () => {
    byHand(2);
    page.onToggleStatus();
    expect([page.isClosed(), page.isTrippedByHand(), sent]).toEqual([false, true, []]);
    // One that is out of reach, too, says that.
    expect(offline).toHaveBeenCalledOnce();
    // Closing by hand lifts the lock, so the next toggle goes out as a trip and the lever ends
    // open, with one command sent.
    byHand(1);
    page.onToggleStatus();
    expect([page.isClosed(), page.isTrippedByHand(), sent.length]).toEqual([false, false, 1]);
  });

  it.each([
    ['both', { Closed: true, Tripped: true }, true],
    ['neither', { Closed: 0, Tripped: 0 }, true],
    ['tripped', { Closed: 0, Tripped: '1' }, false],
  ])('stands right when the breaker says %s', (_, Status, closed) => {
    // The lever starts closed, so "neither" proves that the old position is kept, and "both" that
    // Closed wins over Tripped. The '1' stands for flags that arrive as text.
    expect(page.isClosed()).toBe(true);
    tell({ Status });
    expect(page.isClosed()).toBe(closed);
  });
});
