/*
 * Drives the start-up checks with stubbed services and a fake clock, and verifies their order: app
 * version, legal texts, then firmware. `setUp` hands back what the stubs capture, so that a test
 * itself decides when the user refuses an update and when a firmware query is answered. The stub
 * for the legal texts answers synchronously, so their result is there as soon as `onVersion` or
 * the refusal returns.
 */
import { TestBed } from '@angular/core/testing';
import { CustomToastService } from '../../service/custom-toast.service';
import { MessageService } from '../../service/helper/message.service';
import { HomeService } from '../../service/home.service';
import type { TermCheck } from '../../service/model/legal-texts';
import { StorageService } from '../../service/storage.service';
import { UpdateService } from '../../service/update.service';
import { type ForcedUpgradeItem, UpgradeOTAService } from '../../service/upgrade-ota.service';
import { UserService } from '../../service/user.service';
import { StartUpChecks } from './start-up-checks';
import { VersionAlert } from './version-alert';

const text = { version: '2.0.0', url: { en: '', zh: '' } };
const newer: TermCheck = { needUpdate: true, termData: { policy: text, agreement: text } };

function setUp({ terms = undefined as TermCheck | undefined, signedIn = true } = {}) {
  // An object rather than a plain variable: `show` fills it in after `setUp` has already returned
  // it.
  const refuse: { update?: () => void } = {};
  const firmware: { homeId: string; answer: (items: ForcedUpgradeItem[]) => void }[] = [];
  // There is no entry for `gone` or `gateway`, so looking up either gives undefined.
  const devices: Record<string, object> = {
    lamp: { id: 'lamp', name: 'Lamp', type: 'Light_1gang', alive: 1 },
    off: { id: 'off', name: 'Socket', type: 'Socket_1gang', alive: 0 },
  };
  // `getHomeId` reads this object at each call, so a test moves to another home by setting `id`.
  const home = { id: 'h1' };
  TestBed.configureTestingModule({
    providers: [
      { provide: CustomToastService, useValue: { showErrorToast: vi.fn() } },
      {
        provide: HomeService,
        useValue: {
          getHomeId: () => home.id,
          getDeviceById: (id: string) => devices[id],
          getDeviceDefaultName: () => 'Gateway',
          getDeviceRoomId: (id: string) => (id === 'gateway' ? 'r1' : undefined),
          getRoomNameById: (id: string) =>
            id ? { floorName: '1F', roomName: 'Kitchen' } : undefined,
          updateEquipmentsName: () => undefined,
        },
      },
      { provide: StorageService, useValue: { setLocalStorageItem: vi.fn() } },
      { provide: UpdateService, useValue: { checkAppVersion: vi.fn() } },
      {
        provide: UpgradeOTAService,
        useValue: {
          checkHomeOTA: (homeId: string, answer: (items: ForcedUpgradeItem[]) => void) =>
            firmware.push({ homeId, answer }),
        },
      },
      {
        provide: UserService,
        useValue: {
          checkTermUrls: (answer: (check?: TermCheck) => void) => answer(terms),
          getTermData: () => ({}),
          getAccessToken: () => (signedIn ? 'token' : null),
        },
      },
      {
        provide: VersionAlert,
        useValue: {
          // Settles without running the callback: the checks stand still until the test calls
          // `refuse.update`.
          show: async (_: boolean, onRefused: () => void) => (refuse.update = onRefused),
        },
      },
    ],
  });
  const checks = TestBed.inject(StartUpChecks);
  // Closes the retry loop: while the version is unsettled, `checkFirmware` sends this message
  // after 2 s, and here it leads to the next call. Without the subscription, the retry would end
  // after one round.
  TestBed.inject(MessageService)
    .getMessage()
    .subscribe(({ action }) => action === 'check_ota' && checks.checkFirmware());
  return { checks, refuse, firmware, home };
}

const item = (id: string, type: string) =>
  ({ id, type, info: ['Better'] }) as unknown as ForcedUpgradeItem;

describe('the checks after the start', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
  });
  afterEach(() => vi.useRealTimers());

  it('run one after the other, however long the user takes', () => {
    const { checks, refuse, firmware } = setUp({ terms: newer });
    checks.checkFirmware();
    checks.onVersion({ need: true, force: false });
    // Five rounds of the 2 s retry pass, and each finds `versionChecked` still false.
    vi.advanceTimersByTime(10_000);
    expect(checks.latestTermData()).toBeNull();

    refuse.update!();
    expect(checks.latestTermData()).toBe(newer.termData);
    vi.advanceTimersByTime(10_000);
    // Showing the texts settles nothing yet: `versionChecked` turns true in `accept`, which here
    // waits for `agree`.
    expect(firmware).toEqual([]);

    checks.agree();
    // The retry that is already pending fires within these 2 s and now gets through to the query.
    vi.advanceTimersByTime(2000);
    expect(firmware).toHaveLength(1);
  });

  it('ask nobody to accept newer legal texts who is not signed in', () => {
    const { checks } = setUp({ terms: newer, signedIn: false });
    // Without an access token, the newer texts go straight to `accept`, which stores them and
    // settles the check.
    checks.onVersion({ need: false, force: false });
    expect(checks.latestTermData()).toBeNull();
    expect(checks.versionChecked).toBe(true);
  });

  it('list what has to be upgraded once for each home', () => {
    const { checks, firmware, home } = setUp();
    checks.onVersion({ need: false, force: false });
    checks.checkFirmware();
    // The home counts as checked when its answer arrives, not when the query is sent. Without this
    // answer, the later call for `h1` would ask again.
    firmware[0].answer([
      item('lamp', 'Light_1gang'),
      item('off', 'Socket_1gang'),
      item('gone', 'Socket_1gang'),
      item('gateway', 'Gateway'),
    ]);
    const titles = checks.otaDeviceList().map(({ title }) => title);
    // The offline socket and the unknown device drop out, and the gateway comes first although it
    // was last in the answer. The lamp has no room, so its title is the bare name.
    expect(titles).toEqual(['1FKitchen - Gateway', 'Lamp']);

    checks.closeFirmwareDialog();
    expect(checks.otaDeviceList()).toEqual([]);

    // Closing the dialog empties the list but keeps the home marked as checked.
    checks.checkFirmware();
    expect(firmware).toHaveLength(1);
    home.id = 'h2';
    checks.checkFirmware();
    expect(firmware).toHaveLength(2);
  });
});
