/*
 * Puts a callback interface over the platform's promise-based biometrics and keeps two switches
 * per user in local storage. The availability questions share one query, which differs only in the
 * kinds it accepts. The prompt doesn't consult the switches; that is left to the caller. Errors
 * reach the callbacks unchanged, so they can be handed to showError for a notice.
 */
import { Injectable, inject } from '@angular/core';
import {
  BIOMETRIC_ERRORS,
  type BiometricError,
  biometricKind,
  verifyOwner,
} from '../../platform/biometrics';
import { isPhone } from '../../platform/phone';
import { CustomToastService } from '../custom-toast.service';
import { LogService } from '../log.service';
import { StorageService } from '../storage.service';
import { TextService } from '../text.service';

export { BIOMETRIC_ERRORS, type BiometricError };

type Availability = (available: boolean, error?: BiometricError | 'platform_error') => void;

/**
 * Part of the storage keys: with another value here, switches that are already stored would no
 * longer be found.
 */
const FINGERPRINT = 'finger_on';
const FACE_ID = 'faceid_on';

/** Asks the phone whether its owner is there, where the user has chosen that. */
@Injectable({ providedIn: 'root' })
export class BiometricsService {
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly log = inject(LogService);

  isBiometricsAvailable(callback: Availability): void {
    this.query(
      () => true,
      (available, error) => {
        this.log.log('BiometricsService isBiometricsAvailable', available, error ?? '');
        callback(available, error);
      },
    );
  }

  isFingerprintAvailable(callback: Availability): void {
    this.query((kind) => kind === 'finger', callback);
  }

  /** Android doesn't tell faces from fingers: there it is always the fingerprint. */
  isFaceIdAvailable(callback: Availability): void {
    this.query((kind) => kind === 'face', callback);
  }

  /** The two switches stay on the phone, each for who has set it: its fingers may be another's. */
  setFingerprintEnabled(on: boolean): void {
    this.set(FINGERPRINT, on);
  }

  setFaceIdEnabled(on: boolean): void {
    this.set(FACE_ID, on);
  }

  isFingerprintEnabled(): boolean {
    return this.isOn(FINGERPRINT);
  }

  isFaceIdEnabled(): boolean {
    return this.isOn(FACE_ID);
  }

  /** Shows the system's prompt. Cancelling it is an error, too. The title says what is to be opened. */
  startVerify(success: () => void, error: (error: BiometricError) => void, title = ''): void {
    // An empty title becomes a single space, so the prompt never gets an empty string.
    const prompt = {
      title: title || ' ',
      description: this.texts.get('device.lock_panel.verify_finger'),
      reason: this.texts.get('device.lock_panel.verify_finger'),
      negativeButtonText: this.texts.get('cancel'),
    };
    verifyOwner(prompt).then(success, error);
  }

  showError(error?: BiometricError): void {
    if (!error) return;
    // Made a number first, because the comparisons below are strict and a code in text form would
    // match neither.
    const code = Number(error.code);
    if (code === BIOMETRIC_ERRORS.notEnrolled) this.toast.showErrorToast('no_biometrics');
    else if (code === BIOMETRIC_ERRORS.notSupported) {
      this.toast.showErrorToast('not_support_biometrics');
    } else this.toast.showErrorToast(code, error.message);
  }

  /**
   * Outside a phone the callback runs before this method returns, otherwise later, so callers
   * can't rely on either order.
   */
  private query(matches: (kind: 'finger' | 'face') => boolean, callback: Availability): void {
    if (!isPhone()) {
      callback(false, 'platform_error');
      return;
    }
    // The failure handler is the second argument and not a catch, so an exception thrown by the
    // callback itself doesn't call it a second time.
    biometricKind().then(
      (kind) => callback(matches(kind)),
      (error: BiometricError) => callback(false, error),
    );
  }

  private isOn(key: string): boolean {
    // Any non-empty text counts as on, and a missing entry as off.
    return !!this.storage.getLocalStorageItem(this.storage.ownKey(key));
  }

  private set(key: string, on: boolean): void {
    // Off removes the entry: a stored word such as 'disabled' would be read as on.
    if (on) this.storage.setLocalStorageItem(this.storage.ownKey(key), 'enabled');
    else this.storage.removeLocalStorageItem(this.storage.ownKey(key));
  }
}
