/*
 * Runs `WifiService` against a simulated phone, with stubs for the location check, the alert and
 * the log. The callbacks of a call become one promise through `outcome`, whose value a test
 * compares. The phone and `NETWORKS` outlive a test, so `beforeEach` or the test itself puts back
 * what was changed.
 */
import { TestBed } from '@angular/core/testing';
import { NETWORKS } from '../platform/simulated/networks';
import { type PhoneState, simulatedPhone } from '../platform/simulated/phone';
import { CustomToastService } from './custom-toast.service';
import { LogService } from './log.service';
import { PermissionService } from './permission.service';
import { WifiService } from './wifi.service';

type Callback = (value?: unknown) => void;

describe("the phone's Wi-Fi", () => {
  const phone = simulatedPhone();
  const log = vi.fn();
  let wifi: WifiService;
  let isPermitted: boolean;
  let tell: Callback;

  beforeEach(() => {
    phone.kind = 'android';
    phone.change({ connection: 'wifi', ssid: 'Maple Street', internet: true, location: true });
    isPermitted = true;
    // Reads `isPermitted` when called, so a test can still change it after this setup.
    const checkLocationPermission = (yes: Callback, no: Callback) => (isPermitted ? yes() : no());
    // The real method, so an iPhone's answer comes from the simulated phone's `answers`.
    const { requestPermissions } = PermissionService.prototype;
    const permissions = { checkLocationPermission, requestPermissions };
    TestBed.configureTestingModule({
      providers: [
        { provide: PermissionService, useValue: permissions },
        { provide: CustomToastService, useValue: { showAlertDialog: () => tell('alert') } },
        { provide: LogService, useValue: { log, warn: log } },
      ],
    });
    wifi = TestBed.inject(WifiService);
  });

  /** What comes first: an answer, a failure, or the alert about the location. */
  const outcome = (work: (success: Callback, error: Callback) => void) =>
    new Promise((resolve) => {
      // Set before `work` runs, since a refused permission raises the alert at once, within that
      // call.
      tell = resolve;
      // `??` keeps a `false` from `checkWifiInfo`; only a success without a value becomes "done".
      work(
        (value) => resolve(value ?? 'done'),
        (reason) => resolve(`failed: ${String(reason)}`),
      );
    });

  // A name that was not seen gives `false`, and an iPhone gets `false` before any scan.
  it.each([
    ['android', 'Maple Street 5G', true],
    ['android', 'Maple Street', false],
    ['android', 'Never seen', false],
    ['ios', 'Maple Street 5G', false],
  ] as const)('on %s, that %s is on 5 GHz only is %s', async (kind, name, is5G) => {
    phone.kind = kind;
    expect(await outcome((...then) => wifi.checkWifiInfo(name, ...then))).toBe(is5G);
  });

  it('looks again before it says a second time that a network is on 5 GHz only', async () => {
    const check = () => outcome((...then) => wifi.checkWifiInfo('Maple Street 5G', ...then));
    expect(await check()).toBe(true);
    // The same name now also sends at 2437 MHz, between the 2000 and 3000 that `is5G` looks for;
    // the kept list alone would still say true.
    NETWORKS.push({ ssid: 'Maple Street 5G', password: '', frequency: 2437, signal: -50 });
    expect(await check()).toBe(false);
    NETWORKS.pop();
  });

  // A refusal leads to the same read as a consent, so the failure told is the phone's own.
  it.each([
    ['yes', 'Maple Street'],
    ['no', 'failed: not permitted'],
  ] as const)('asks an iPhone for the place to learn the network: %s', async (answer, told) => {
    phone.kind = 'ios';
    phone.change({ permissions: [], answers: { location: answer } });
    expect(await outcome((...then) => wifi.getCurrentWifi(...then))).toBe(told);
    phone.change({ answers: {} });
  });

  it('judges the band by the last list, which neither a bare nor a failed scan replaces', async () => {
    await outcome((...then) => wifi.scan(...then));
    expect(await outcome((...then) => wifi.getScanResults(...then))).toContainEqual({
      SSID: 'Maple Street 5G',
      frequency: 5745,
    });
    // `getScanResults` handed out the 5745 MHz entry without keeping it, so the service's own list
    // is still empty.
    expect(wifi.is5G('Maple Street 5G')).toBe(false);
    await outcome((...then) => wifi.getWifiList(...then));
    phone.change({ location: false });
    expect(await outcome((...then) => wifi.getWifiList(...then))).toBe('failed: scan_failed');
    expect(wifi.is5G('Maple Street 5G')).toBe(true);
  });

  // A missing permission and a location that is off both raise the alert in the check, while a
  // scan only reports "scan_failed". On an iPhone neither is looked at.
  it.each<['android' | 'ios', boolean, Partial<PhoneState>, string, string]>([
    ['android', true, {}, 'done', 'done'],
    ['android', false, {}, 'alert', 'failed: scan_failed'],
    ['android', true, { location: false }, 'alert', 'failed: scan_failed'],
    ['ios', false, { location: false }, 'done', 'failed: platform_error'],
  ])(
    'on %s, permitted %s, with %j: the location check is "%s", a scan "%s"',
    async (kind, permitted, state, location, scan) => {
      phone.kind = kind;
      phone.change(state);
      isPermitted = permitted;
      expect(await outcome((...then) => wifi.isGpsEnabled(...then))).toBe(location);
      expect(await outcome((...then) => wifi.scan(...then))).toBe(scan);
    },
  );

  it("joins a network, passes the phone's refusal on, and logs no password", async () => {
    const join = (password: string) =>
      outcome((...then) => wifi.connectToWifi('Garden House', password, 'WPA', false, ...then));
    expect(await join('corvant2')).toBe('failed: could not join');
    expect(await join('corvant1')).toBe('done');
    expect(await outcome((...then) => wifi.getCurrentWifi(...then))).toBe('Garden House');
    // `log` also takes the warnings, so the refused attempt is covered too.
    expect(JSON.stringify(log.mock.calls)).not.toMatch(/corvant\d/);
  });
});
