import { Injectable, inject } from '@angular/core';
import { type AndroidPermission, type Permission, permissions } from '../platform/permissions';
import { ask, isPhone, phoneKind } from '../platform/phone';
import { readPhoneInfo } from '../platform/phone-info';
import { openSettings } from '../platform/settings';
import { CustomToastService } from './custom-toast.service';
import { LogService } from './log.service';
import { TextService } from './text.service';

type Callback = () => void;

/** From this version on, Android lets every app have the user pick photos, and add its own to the album. */
const ALBUM_FOR_ALL = 10;

/** What the app tells the user before Android asks; the kinds are keys of the "android_permission" texts. */
const EXPLANATIONS: Record<AndroidPermission, string> = {
  ACCESS_FINE_LOCATION: 'location',
  WRITE_EXTERNAL_STORAGE: 'storage',
  CAMERA: 'camera',
  SYSTEM_ALERT_WINDOW: 'ap',
  RECORD_AUDIO: 'record',
  // Android's own question says enough.
  BLUETOOTH_SCAN: '',
  BLUETOOTH_CONNECT: '',
};

/**
 * Obtains a permission right before it is needed. At most one of the callbacks is called, once: only
 * `cancelled` when the user closes the explanation, and none after a visit to the system's settings.
 */
@Injectable({ providedIn: 'root' })
export class PermissionService {
  private readonly toast = inject(CustomToastService);
  private readonly texts = inject(TextService);
  private readonly log = inject(LogService);

  checkCameraPermission(success: Callback, failure: Callback): void {
    this.check('CAMERA', 'camera', success, failure);
  }

  checkRecordPermission(success: Callback, failure: Callback, cancelled?: Callback): void {
    this.check('RECORD_AUDIO', 'microphone', success, failure, cancelled);
  }

  checkPhotoPermission(success: Callback, failure: Callback): void {
    const ask = () => this.check('WRITE_EXTERNAL_STORAGE', 'photos', success, failure);
    if (phoneKind() !== 'android') return ask();
    readPhoneInfo().then(
      ({ version }) => (parseInt(version) >= ALBUM_FOR_ALL ? success() : ask()),
      (error: unknown) => this.log.error('PermissionService checkPhotoPermission', error),
    );
  }

  /** After a refusal the phone may never ask again: says what is missing, and leads to where it is allowed. */
  offerSettings(missing: 'camera' | 'image' | 'record'): void {
    const text = `${missing}_permission_forbidden`;
    if (!isPhone()) return this.toast.showErrorToast(text);
    this.toast.showAlertDialog(
      `errors.${text}`,
      '',
      { text: 'center.setting', handler: () => ask(() => openSettings('app')) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /** Android only. */
  checkLocationPermission(success: Callback, failure: Callback): void {
    this.check('ACCESS_FINE_LOCATION', undefined, success, failure);
  }

  /** Android only, from version 12 on. */
  checkConnectBLEPermission(success: Callback, failure: Callback): void {
    this.check('BLUETOOTH_CONNECT', undefined, success, failure);
  }

  /** Drawing over other apps, on Android. */
  checkBackgroundPopUpPermission(success: Callback, failure: Callback): void {
    this.check('SYSTEM_ALERT_WINDOW', undefined, success, failure);
  }

  checkNotificationPermission(success: Callback, failure: Callback): void {
    this.requestPermissions(['notifications'], success, failure);
  }

  checkAndroidPermission(
    permission: AndroidPermission,
    success: Callback,
    failure: Callback,
    cancelled?: Callback,
  ): void {
    permissions.check({ permission: `android.permission.${permission}` }).then(
      ({ granted }) => {
        if (granted) success();
        else if (EXPLANATIONS[permission]) {
          this.presentPermissionAlert(permission, success, failure, cancelled);
        } else {
          this.requestPermissions(
            ['android.permission.BLUETOOTH_SCAN', 'android.permission.BLUETOOTH_CONNECT'],
            success,
            failure,
          );
        }
      },
      () => failure(),
    );
  }

  presentPermissionAlert(
    permission: AndroidPermission,
    success: Callback,
    failure: Callback,
    cancelled?: Callback,
  ): void {
    const kind = EXPLANATIONS[permission];
    this.toast.showAlertDialog(
      this.texts.get(`android_permission.${kind}`) +
        this.texts.get('android_permission.illustrate'),
      `android_permission.${kind}_content`,
      { text: 'confirm', handler: () => this.requestPermission(permission, success, failure) },
      { text: 'cancel', role: 'cancel', handler: kind === 'ap' ? failure : cancelled },
    );
  }

  requestPermission(permission: AndroidPermission, success: Callback, failure: Callback): void {
    if (permission === 'SYSTEM_ALERT_WINDOW') {
      permissions
        .openOverlaySettings()
        .catch((error: unknown) => this.log.error('PermissionService requestPermission', error));
    } else this.requestPermissions([`android.permission.${permission}`], success, failure);
  }

  requestPermissions(list: Permission[], success: Callback, failure: Callback): void {
    permissions.request({ permissions: list }).then(
      ({ granted }) => (granted ? success() : failure()),
      () => failure(),
    );
  }

  private check(
    android: AndroidPermission,
    ios: Permission | undefined,
    success: Callback,
    failure: Callback,
    cancelled?: Callback,
  ): void {
    const kind = phoneKind();
    if (kind === 'android') this.checkAndroidPermission(android, success, failure, cancelled);
    else if (kind === 'ios' && ios) this.requestPermissions([ios], success, failure);
    else failure();
  }
}
