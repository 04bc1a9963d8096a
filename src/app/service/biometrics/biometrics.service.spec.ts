/*
 * Runs BiometricsService against a simulated phone whose sensor, platform and owner's answer are
 * set per test. The callback methods are wrapped in promises, so a test can await an outcome and
 * compare it. Availability, error notices, the prompt's result and the stored switches are covered
 * in turn.
 */
import { TestBed } from '@angular/core/testing';
import type { PhoneState } from '../../platform/simulated/phone';
import { simulatedPhone } from '../../platform/simulated/phone';
import { CustomToastService } from '../custom-toast.service';
import { StorageService } from '../storage.service';
import { BiometricsService } from './biometrics.service';

describe('asking for the phone’s owner', () => {
  const phone = simulatedPhone();
  let service: BiometricsService;

  beforeEach(() => {
    // The simulated phone is shared by the whole suite, so what an earlier test changed is put
    // back before the service is used.
    phone.change({ biometrics: 'finger', answers: {} });
    service = TestBed.inject(BiometricsService);
  });

  // Resolves with the whole argument list, because the reason for a "no" comes as the second
  // argument.
  const ask = (
    query: 'isBiometricsAvailable' | 'isFingerprintAvailable' | 'isFaceIdAvailable',
  ): Promise<unknown[]> => new Promise((resolve) => service[query]((...args) => resolve(args)));

  // The last row is the odd one: a face on Android is expected as finger true and face false.
  it.each<[PhoneState['biometrics'], 'android' | 'ios', boolean, boolean]>([
    ['finger', 'ios', true, false],
    ['face', 'ios', false, true],
    ['finger', 'android', true, false],
    ['face', 'android', true, false],
  ])('offers what the phone has: %s on %s', async (biometrics, kind, finger, face) => {
    phone.kind = kind;
    phone.change({ biometrics });
    expect((await ask('isBiometricsAvailable'))[0]).toBe(true);
    expect((await ask('isFingerprintAvailable'))[0]).toBe(finger);
    expect((await ask('isFaceIdAvailable'))[0]).toBe(face);
  });

  it.each<[PhoneState['biometrics'], number, string]>([
    ['not enrolled', -106, 'No biometrics found!'],
    ['weak face', -106, 'No biometrics found!'],
    ['not supported', -104, 'The device do not support biometrcs!'],
  ])('tells why it can’t: %s', async (biometrics, code, notice) => {
    phone.kind = 'ios';
    phone.change({ biometrics });
    // The code has to arrive here as the platform gave it, since showError picks its notice by
    // that number.
    const [available, error] = await ask('isFaceIdAvailable');
    expect([available, error]).toEqual([false, expect.objectContaining({ code })]);

    const show = vi.spyOn(TestBed.inject(CustomToastService), 'showToast');
    service.showError(error as never);
    expect(show).toHaveBeenCalledWith(expect.objectContaining({ message: notice, type: 'fail' }));
  });

  it('is not available in a browser', async () => {
    expect(await ask('isBiometricsAvailable')).toEqual([false, 'platform_error']);
  });

  it.each([
    ['yes', undefined],
    ['no', -108],
    ['never', -111],
  ] as const)('hands on what the prompt says: %s', async (owner, code) => {
    phone.kind = 'android';
    phone.change({ answers: { owner } });
    // Both callbacks settle the same promise: success gives undefined, so the code is undefined
    // too, while a failure gives the error with its code.
    const outcome = await new Promise<{ code: number } | undefined>((resolve) =>
      service.startVerify(() => resolve(undefined), resolve),
    );
    expect(outcome?.code).toBe(code);
  });

  it('takes no face that a photo could pass for', async () => {
    phone.kind = 'android';
    phone.change({ biometrics: 'weak face' });
    // Success resolves with 'open', so a prompt that let the weak face through would fail the
    // match below.
    const outcome = await new Promise((resolve) =>
      service.startVerify(() => resolve('open'), resolve),
    );
    expect(outcome).toMatchObject({ code: -106 });
  });

  it('remembers the switches of each user', () => {
    const storage = TestBed.inject(StorageService);
    storage.setLocalStorageItem('userId', 'anna');
    service.setFaceIdEnabled(true);
    service.setFingerprintEnabled(true);
    // Switching on and then off must leave the fingerprint off without touching the face switch.
    service.setFingerprintEnabled(false);
    expect([service.isFaceIdEnabled(), service.isFingerprintEnabled()]).toEqual([true, false]);
    storage.setLocalStorageItem('userId', 'ben');
    expect(service.isFaceIdEnabled()).toBe(false);
    // Going back to the first user shows that the other one's turn has not erased the setting.
    storage.setLocalStorageItem('userId', 'anna');
    expect(service.isFaceIdEnabled()).toBe(true);
  });
});
