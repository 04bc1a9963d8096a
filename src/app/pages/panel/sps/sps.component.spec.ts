/*
 * Opens the panel of a socket in a simulated home and checks the energy of today and the
 * switching. Commands and error codes are collected in two arrays instead of being sent or shown.
 * Fake timers let the ten seconds that the panel waits for an answer pass at once.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { SPSComponent } from './sps.component';

const NAME = 'Night light socket';

describe('the panel of a smart socket', () => {
  let at: TestHome;
  let page: SPSComponent;
  const sent: object[] = [];
  const told: unknown[] = [];

  beforeEach(() => {
    // Comes before the home and the panel are made, so that the timers they start are fake too.
    vi.useFakeTimers();
    // Both arrays outlive a single test, so they are emptied in place.
    sent.length = told.length = 0;
    TestBed.configureTestingModule({
      providers: [
        {
          provide: CmdApiService,
          useValue: {
            querySPSPower: () => true,
            // `push` returns the new length, which is at least 1, so the command counts as sent.
            controlSPSPayload: (_id: string, _type: string, state: object) => !!sent.push(state),
          },
        },
      ],
    });
    at = new TestHome();
    at.sim.change(at.idOf(NAME), {
      alive: 1,
      powerCurrent: 0,
      payload: { status: 0 },
    });
    at.open();
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'isDeviceOffline').mockReturnValue(false);
    vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast').mockImplementation((code) =>
      told.push(code),
    );
  });
  afterEach(() => vi.useRealTimers());

  function open(lastRecord: number): void {
    at.cloud['queryElectricityConsumption'] = () => at.reply(() => ({ lastRecord, energy: '' }));
    page = createPage(SPSComponent, { deviceId: at.idOf(NAME) }).componentInstance;
    page.ionViewWillEnter();
  }

  it.each([
    [2345, '2.3'],
    [25, '0'],
    [-7000, '0'],
  ])('counts %i Wh as %s kWh of today', (used, expected) => {
    // The last record is put `used` below the meter. With -7000 it lies above the meter, and the
    // panel has to show 0 rather than a negative amount.
    open(Number(at.device(NAME)!.powerCumulation) - used);
    expect(page.electricity()).toBe(expected);
    // The home was set up with a power of 0, which is falsy in `power` and so shows as a dash.
    expect(page.power()).toBe('-');
  });

  it('shows that it is on once the socket says so, and tells when it stays silent', () => {
    open(0);
    page.onToggleStatus();
    // The command has left, but `isOpen` reads what the socket reports, and it has reported
    // nothing new yet.
    expect([sent, page.isOpen()]).toEqual([[{ status: 1 }], false]);
    at.sim.operate(at.idOf(NAME), { status: 1 });
    vi.advanceTimersByTime(10_000);
    expect([page.isOpen(), told]).toEqual([true, []]);

    // No report follows this time, so the wait runs out: the socket is still shown as on, and the
    // failure is told.
    page.onToggleStatus();
    vi.advanceTimersByTime(10_000);
    expect([sent.at(-1), page.isOpen(), told]).toEqual([{ status: 0 }, true, ['control_failed']]);
  });
});
