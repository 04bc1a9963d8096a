import { Component, computed, inject, signal } from '@angular/core';
import { Observable, firstValueFrom, from, timer } from 'rxjs';
import { tuya } from '../../../platform/tuya';
import { EVENT_ID } from '../../../service/analysis.service';
import type { TempKeyRecord } from '../../../service/model/temporary-password';
import type { Records } from '../../../service/writes/records';
import { Writes } from '../../../service/writes/writes';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { delHeaderText } from '../../share/delete-question';
import { ShareModule } from '../../share/share.module';
import { KeyRingComponent } from '../../../components/key-tag/key-ring.component';
import { getExpiryDate } from '../temporary-passwords/end-times';
import { PasswordsPage, answered } from '../temporary-passwords/passwords-page';

const MOST_PASSWORDS = 5;
/** What a lock needs to tell the cloud which keys it has. */
const SYNC_MS = 10_000;

/** The temporary passwords of a lock, without their codes. */
@Component({
  selector: 'app-lock-temporary-password',
  templateUrl: './lock-temporary-password.component.html',
  styleUrl: './lock-temporary-password.component.scss',
  imports: [ShareModule, SettingsFrameComponent, KeyRingComponent],
})
export class LockTemporaryPasswordComponent extends PasswordsPage {
  private readonly writes = inject(Writes);

  /** Nothing until they have been read. */
  readonly passwords = signal<readonly TempKeyRecord[] | undefined>(undefined);
  /** Whether they can be asked for once more. */
  protected readonly hasAnswer = signal(false);
  readonly updateEnable = signal(true);
  /** Such a lock is never told of a password: it works it out. */
  private readonly hasOfflineCodes = computed(() =>
    ['Lock_K591', 'Lock_M137'].includes(this.device().type),
  );

  /** Without the internet, the phone still works out some codes: only the lock's own absence counts. */
  private readonly isAway = computed(() => this.device().alive === 0);

  addTemporaryPassword(): void {
    if (Number(this.device().doubleCheck)) this.toast.showErrorToast('double_auth_open_tip');
    else if ((this.passwords()?.length ?? 0) >= MOST_PASSWORDS) {
      this.toast.showErrorToast('temporary_password_length', undefined, 2500);
    } else if (this.isAway()) this.toast.showErrorToast('device_offline');
    else this.navigator.open(this.addPage(), { deviceId: this.device().id });
  }

  deleteTemporaryPassword({ id, alias_temp_pwd }: TempKeyRecord): void {
    if (this.isAway()) return this.toast.showErrorToast('device_offline');
    this.toast.showAlertDialog(
      delHeaderText(alias_temp_pwd, this.texts),
      undefined,
      { text: 'confirm', handler: () => this.onDelPassword(id) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  syncKey(): void {
    if (this.isOnPlatform()) return this.load();
    this.updateEnable.set(false);
    this.commands.confirm(this.visit, {
      send: () => this.api.syncKey(this.device().id, this.lockCommand()),
      effect: timer(SYNC_MS),
      ifLeft: 'end',
      done: () => this.load({ isTracked: false }),
      failed: () => this.updateEnable.set(true),
    });
  }

  showHelpAlertMessage(): void {
    this.showTip('device.lock_panel.temporary_key_activate_tip', 'confirm');
  }

  protected expiryOf({ end_time }: TempKeyRecord): string {
    return getExpiryDate(end_time, this.texts);
  }

  protected override onEnter(): void {
    this.load();
    this.track(EVENT_ID.PANEL_VIEW, { type: 'Lock', panel: 'temporaryPW' });
  }

  protected override onReload(): void {
    const reading = this.isOnPlatform()
      ? from(this.passwordsOnPlatform())
      : this.passwordsInCloud();
    // What is shown stays until then.
    const error = () => undefined;
    this.visit.add(reading.subscribe({ next: (all) => this.passwords.set(all), error }));
  }

  private addPage(): string {
    if (this.hasOfflineCodes()) return '/device/add-tuya-lock-temp-password';
    if (this.isOnPlatform()) return '/device/add-tuya-online-lock-temp-password';
    return this.device().type === 'Lock_K481'
      ? '/device/add-lock-temp-ten-password'
      : '/device/add-lock-temporary-password';
  }

  private load({ isTracked = true } = {}): void {
    this.updateEnable.set(true);
    const done = (passwords: TempKeyRecord[]) => {
      this.hasAnswer.set(true);
      this.passwords.set(passwords);
      if (isTracked) this.trackList('listTempPW');
    };
    const failed = (code: string | number) => {
      this.hasAnswer.set(true);
      this.toast.showErrorToast(code);
    };
    if (this.isOnPlatform())
      this.askPlatform(this.passwordsOnPlatform(), { done, failed, ifLeft: 'end' });
    else
      this.visit.add(
        this.toast
          .waitFor(this.passwordsInCloud(), { canLeave: true })
          .subscribe({ next: done, error: failed }),
      );
  }

  /** Through the home, where the pages that add one look for the names in use. */
  private passwordsInCloud(): Observable<TempKeyRecord[]> {
    const { id } = this.device();
    return new Observable((receiver) =>
      this.home.syncTempLockKeysFromCloud(
        id,
        this.homeId,
        () => receiver.next(this.home.getLockTempKeys(id)),
        (code) => receiver.error(code),
      ),
    );
  }

  private onDelPassword(id: string): void {
    const done = () => {
      this.passwords.update((passwords) => passwords?.filter((password) => password.id !== id));
      this.home.forgetLockTempKey(this.device().id, id);
      this.toast.showSuccessMessageToast('delete');
      this.trackList('deleteTempPW');
    };
    if (this.hasOfflineCodes()) {
      const failed = (code: string) =>
        this.toast.showErrorToast(code, this.texts.get('errors.2013'));
      this.askPlatform(tuya.deleteOfflinePassword({ ...this.lock, id }), {
        done: ({ clearCode }) =>
          this.showTip(
            this.texts.get('device.lock_panel.clear_temporary_key').replace(',', `“${clearCode}”`),
            'alert.get_it',
          ),
        failed,
      });
    } else {
      void this.deleteListed(id).then((isGone) => isGone && done());
    }
  }

  private deleteListed(id: string): Promise<boolean> {
    const isOnPlatform = this.isOnPlatform();
    const read = () =>
      isOnPlatform ? this.passwordsOnPlatform() : firstValueFrom(this.passwordsInCloud());
    const codes: Records<TempKeyRecord> = {
      kind: 'lock-code',
      list: () => this.passwords() ?? [],
      renew: () =>
        read().then(
          (passwords) => (this.passwords.set(passwords), true),
          () => false,
        ),
      delete: (code) =>
        isOnPlatform
          ? answered(tuya.deleteOnlinePassword({ ...this.lock, id: code }))
          : this.cloud.deleteTemporaryPassword(code),
    };
    return this.writes.delete(this.visit, codes, id, {
      errors: (_, __, message) => (isOnPlatform ? this.platformError(message) : undefined),
    });
  }

  private showTip(message: string, button: string): void {
    this.toast.showAlertDialog(
      'security.mobile_alarm.no_contact_title',
      message,
      { text: button },
      undefined,
      false,
    );
  }

  private trackList(action: string): void {
    this.trackAction(action, this.isOnPlatform() ? this.device().type : 'Lock');
  }
}
