/*
 * Runs the permission service on a simulated phone, with the dialogs replaced by a recorder, and
 * checks which questions reach the phone, which explanations come up and which callback is called.
 * A test sets the kind of phone first, then goes through the check helper, which calls one method,
 * presses a button of the latest explanation and returns the outcome as a word.
 */
import { TestBed } from '@angular/core/testing';
import { SimulatedDevice } from '../platform/simulated/phone-info';
import { type Answer, simulatedPhone } from '../platform/simulated/phone';
import { CustomToastService } from './custom-toast.service';
import { PermissionService } from './permission.service';

/**
 * The methods that can be called with two callbacks alone; checkAndroidPermission takes a
 * permission first, so it is left out.
 */
type Check = Exclude<
  Extract<keyof PermissionService, `check${string}Permission`>,
  'checkAndroidPermission'
>;

describe('asking for a permission', () => {
  const phone = simulatedPhone();
  const android = (name: string) => `android.permission.${name}`;
  let alerts: { header: string; message?: string; OK?: () => void; Cancel?: () => void }[];

  beforeEach(() => {
    alerts = [];
    // The phone is shared by the tests: a permission granted in one would spare the next its
    // question.
    phone.change({ permissions: [], answers: {} });
    vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockImplementation(
      (header, message, ok, cancel) => {
        alerts.push({ header, message, OK: ok?.handler, Cancel: cancel?.handler });
      },
    );
  });

  /** Checks, presses the button if an explanation comes up, and tells the outcome. */
  async function check(name: Check, button: 'OK' | 'Cancel' = 'OK'): Promise<string> {
    // A callback called twice would give "yes,yes" and fail the test; "nothing" means that neither
    // was called.
    const outcomes: string[] = [];
    TestBed.inject(PermissionService)[name](
      () => outcomes.push('yes'),
      () => outcomes.push('no'),
    );
    await settle();
    alerts.at(-1)?.[button]?.();
    await settle();
    return outcomes.join() || 'nothing';
  }
  // Lets pending dynamic imports finish, then gives the promises that follow them 5 ms.
  const settle = async () => {
    await vi.dynamicImportSettled();
    await new Promise((resolve) => setTimeout(resolve, 5));
  };
  const asked = () => phone.done.map(([, what]) => what);

  it.each<[Check, string, string]>([
    ['checkCameraPermission', 'Camera Permission Specification', 'CAMERA'],
    ['checkRecordPermission', 'Record Permission Specification', 'RECORD_AUDIO'],
    ['checkLocationPermission', 'Location Permission Specification', 'ACCESS_FINE_LOCATION'],
  ])('%s explains itself on Android, and asks once', async (name, header, permission) => {
    phone.kind = 'android';
    expect(await check(name)).toBe('yes');
    expect(alerts).toMatchObject([{ header }]);
    expect(asked()).toEqual([android(permission)]);

    // Emptied, because the helper presses the last alert it finds, and would press the first
    // explanation's button again.
    alerts = [];
    expect(await check(name)).toBe('yes');
    expect(alerts).toEqual([]);
    expect(asked()).toHaveLength(1);
  });

  // After "no" the phone can be asked again, so two checks make two questions. After "never" it
  // puts none, yet the outcome is still "no" both times.
  it.each<[Answer, number]>([
    ['no', 2],
    ['never', 0],
  ])('takes "%s" for an answer', async (answer, questions) => {
    phone.kind = 'android';
    phone.change({ answers: { [android('CAMERA')]: answer } });
    expect(await check('checkCameraPermission')).toBe('no');
    expect(await check('checkCameraPermission')).toBe('no');
    // What an earlier file has begun may ask the same phone for something else.
    expect(asked().filter((what) => what === android('CAMERA'))).toHaveLength(questions);
  });

  // The camera check passes no callback for cancelling, so closing its explanation calls nothing;
  // for drawing over other apps, the cancel button calls the failure callback.
  it.each<[string, Check, string]>([
    ['the camera', 'checkCameraPermission', 'nothing'],
    ['drawing over other apps', 'checkBackgroundPopUpPermission', 'no'],
  ])('asks for nothing when the explanation of %s is cancelled', async (_, name, outcome) => {
    phone.kind = 'android';
    expect(await check(name, 'Cancel')).toBe(outcome);
    expect(phone.done).toEqual([]);
  });

  it('leads to the settings for drawing over other apps', async () => {
    phone.kind = 'android';
    // Opening the system's settings tells no result, so neither callback is called.
    expect(await check('checkBackgroundPopUpPermission')).toBe('nothing');
    expect(phone.done).toEqual([['openOverlaySettings', undefined]]);
  });

  it('asks for both Bluetooth permissions at once, without an explanation', async () => {
    phone.kind = 'android';
    // Only one of the two is refused, but they go out in one request with one result, so the whole
    // counts as refused.
    phone.change({ answers: { [android('BLUETOOTH_SCAN')]: 'no' } });
    expect(await check('checkConnectBLEPermission')).toBe('no');
    expect(asked()).toEqual([android('BLUETOOTH_SCAN'), android('BLUETOOTH_CONNECT')]);
    expect(alerts).toEqual([]);
  });

  // The service compares the leading number with 10: "8.1.0" gives 8, so storage is asked for,
  // while "10" already succeeds without a question.
  it.each([
    ['8.1.0', ['WRITE_EXTERNAL_STORAGE']],
    ['10', []],
    ['13', []],
    ['15', []],
  ])('asks for photos as Android %s wants it', async (osVersion, permissions) => {
    phone.kind = 'android';
    vi.spyOn(SimulatedDevice.prototype, 'getInfo').mockResolvedValue({ osVersion } as never);
    expect(await check('checkPhotoPermission')).toBe('yes');
    expect(asked()).toEqual(permissions.map(android));
  });

  // An empty question marks a check that has no iOS permission to ask for: it fails at once.
  it.each<[Check, string]>([
    ['checkCameraPermission', 'camera'],
    ['checkPhotoPermission', 'photos'],
    ['checkRecordPermission', 'microphone'],
    ['checkNotificationPermission', 'notifications'],
    ['checkLocationPermission', ''],
    ['checkConnectBLEPermission', ''],
    ['checkBackgroundPopUpPermission', ''],
  ])('%s leaves it to iOS', async (name, question) => {
    phone.kind = 'ios';
    expect(await check(name)).toBe(question ? 'yes' : 'no');
    expect(asked()).toEqual(question ? [question] : []);
    expect(alerts).toEqual([]);
  });
});
