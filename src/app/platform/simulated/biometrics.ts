import type {
  AvailableResult,
  BiometricOptions,
  NativeBiometricPlugin,
} from '@capgo/capacitor-native-biometric';
import { simulatedPhone } from './phone';

/** The phone asks for its "owner": "no" cancels, "never" tries other fingers until it gives up. */
export class SimulatedBiometrics implements Partial<NativeBiometricPlugin> {
  private readonly phone = simulatedPhone();

  async isAvailable(): Promise<AvailableResult> {
    const { biometrics } = this.phone.state;
    const errorCode = { 'not supported': 1, 'not enrolled': 3 }[biometrics as string];
    return {
      isAvailable: !errorCode,
      errorCode,
      biometryType: biometrics === 'face' ? 2 : 1,
      authenticationStrength: 1,
      deviceIsSecure: true,
      strongBiometryIsAvailable: !errorCode && biometrics !== 'weak face',
    };
  }

  /** Weak faces pass, too, unless the phone is asked for fingerprints (3) only. */
  async verifyIdentity(options?: BiometricOptions): Promise<void> {
    const { isAvailable, errorCode = 3, strongBiometryIsAvailable } = await this.isAvailable();
    const takesWeak = !options?.allowedBiometryTypes?.every((type) => Number(type) === 3);
    if (!strongBiometryIsAvailable && !(isAvailable && takesWeak))
      throw { code: String(errorCode), message: 'Authentication not available' };
    const answer = this.phone.ask('owner');
    if (answer === 'no') throw { code: '16', message: 'Cancelled' };
    if (answer === 'never') throw { code: '4', message: 'Too many failed attempts' };
  }
}
