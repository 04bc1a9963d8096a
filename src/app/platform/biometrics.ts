import type {
  AvailableResult,
  BiometricOptions,
  NativeBiometricPlugin,
} from '@capgo/capacitor-native-biometric';
import { phoneKind, phonePlugin } from './phone';

const checker = phonePlugin<NativeBiometricPlugin>(
  'NativeBiometric',
  SIMULATED_PHONE &&
    (() => import('./simulated/biometrics').then((m) => new m.SimulatedBiometrics())),
);

/** Why the phone can't tell whether its owner is there. */
export interface BiometricError {
  code: number;
  message: string;
}

export const BIOMETRIC_ERRORS = {
  notSupported: -104,
  notEnrolled: -106,
  cancelled: -108,
  tooManyAttempts: -111,
  other: -100,
} as const;

/** The plug-in's own codes, with those that the app tells apart. */
const CODES: Partial<Record<number, [keyof typeof BIOMETRIC_ERRORS, string]>> = {
  1: ['notSupported', 'BIOMETRIC_HARDWARE_NOT_SUPPORTED'],
  2: ['tooManyAttempts', 'BIOMETRIC_LOCKED_OUT'],
  3: ['notEnrolled', 'BIOMETRIC_NOT_ENROLLED'],
  4: ['tooManyAttempts', 'BIOMETRIC_LOCKED_OUT'],
  10: ['tooManyAttempts', 'BIOMETRIC_AUTHENTICATION_FAILED'],
  15: ['cancelled', 'BIOMETRIC_DISMISSED'],
  16: ['cancelled', 'BIOMETRIC_DISMISSED'],
};

const NOT_ENROLLED = 3;

/** The plug-in's "fingerprint" is whatever Android holds for strong. On iOS all is. */
const STRONG_ONLY = [3];

function biometricError(code: unknown, message = 'BIOMETRIC_UNKNOWN_ERROR'): BiometricError {
  const [name, text] = CODES[Number(code)] ?? ['other', message];
  return { code: BIOMETRIC_ERRORS[name], message: text };
}

/** What the phone recognises its owner by; fails with a `BiometricError`. */
export async function biometricKind(): Promise<'finger' | 'face'> {
  const answer: AvailableResult = await checker.isAvailable();
  if (!answer.isAvailable) throw biometricError(answer.errorCode);
  // Some phones also know faces that a photo could pass for: those open no door, and `verifyOwner` refuses them.
  if (!answer.strongBiometryIsAvailable) throw biometricError(NOT_ENROLLED);
  // 2 is Face ID. On Android, where there may be several, nobody asks for the kind.
  return phoneKind() === 'ios' && Number(answer.biometryType) === 2 ? 'face' : 'finger';
}

/** Has the phone check that its owner is there; fails with a `BiometricError`. */
export async function verifyOwner(prompt: BiometricOptions): Promise<void> {
  try {
    await checker.verifyIdentity({ maxAttempts: 5, ...prompt, allowedBiometryTypes: STRONG_ONLY });
  } catch (error) {
    const { code, message } = error as { code?: string; message?: string };
    throw biometricError(code, message);
  }
}
