/*
 * Shows whether the account has a second password and whether it is in use, and keeps the phone's
 * switches for Face ID and fingerprint. The password's state comes from the cloud on entering and
 * on reloading. Switching it asks first, then writes, and either takes over the new state or reads
 * it again. The biometric switches work through the phone's own service and don't involve the
 * cloud.
 */
import { Component, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { EVENT_ID } from '../../../service/analysis.service';
import { BiometricsService } from '../../../service/biometrics/biometrics.service';
import { isFresh } from '../../../service/model/result';
import { Writes } from '../../../service/writes/writes';
import { showFailure } from '../../share/show-failure';
import { ShareModule } from '../../share/share.module';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** A switch that the phone keeps, and takes at once. */
function phoneSwitch(isOn: boolean, keep: (on: boolean) => void): Setting<boolean> {
  // The stored value is read only once, at creation. The signal carries later changes to the page,
  // so set has to update both.
  const shown = signal(isOn);
  const set = (on: boolean) => {
    keep(on);
    shown.set(on);
  };
  return Object.assign(() => shown(), { set });
}

/** The account's second password, which guards all its locks, and what may stand in for it on this phone. */
@Component({
  selector: 'app-lock-security',
  templateUrl: './lock-security.component.html',
  styleUrl: './lock-security.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LockSecurityComponent extends LockSettingsPage {
  private readonly biometrics = inject(BiometricsService);
  private readonly writes = inject(Writes);

  /** Nothing until the cloud has told it. */
  readonly password = signal<{ exist: boolean; enable: boolean } | undefined>(undefined);
  /**
   * Set by a read that got no good reply, and cleared when the page is entered again, before the
   * next read.
   */
  readonly hasFailed = signal(false);
  /**
   * Both stay false until the service calls back, which onEnter asks it to do.
   */
  readonly supportFaceId = signal(false);
  readonly supportFingerprint = signal(false);
  readonly faceIdEnabled = phoneSwitch(this.biometrics.isFaceIdEnabled(), (on) =>
    this.biometrics.setFaceIdEnabled(on),
  );
  readonly fingerprintEnabled = phoneSwitch(this.biometrics.isFingerprintEnabled(), (on) =>
    this.biometrics.setFingerprintEnabled(on),
  );
  /**
   * The page is entered again on the way back from the password page; the view is tracked just
   * once.
   */
  private isTracked = false;

  toPassword(action: 'set_new_password' | 'password_change'): void {
    this.navigator.open('/manage/lock-security-password', { id: this.device().id, action });
  }

  /**
   * Nothing is written until the user confirms, so cancelling leaves both the cloud and the shown
   * state as they were.
   */
  askToSwitch(enable: boolean): void {
    this.toast.showAlertDialog(
      enable ? 'device.lock_panel.password_on_tip' : 'device.lock_panel.password_off_tip',
      undefined,
      { text: 'confirm', handler: () => void this.switchTo(enable) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  protected override onEnter(): void {
    if (!this.isTracked) this.track(EVENT_ID.SETTINGS_VIEW, { type: 'Lock', settings: 'security' });
    this.isTracked = true;
    this.biometrics.isFaceIdAvailable((is) => this.supportFaceId.set(is));
    this.biometrics.isFingerprintAvailable((is) => this.supportFingerprint.set(is));
    this.readPassword();
  }

  protected override onReload(): void {
    this.readPassword(true);
  }

  private readPassword(isAgain = false): void {
    if (!isAgain) this.hasFailed.set(false);
    // A switch that succeeds while this read is under way puts a new object in place. The
    // comparison notices it and drops the older reply.
    const before = this.password();
    this.visit.add(
      this.cloud.getSecondPswSetting().subscribe((reply) => {
        // A reload also drops a reply that isn't fresh, without a message. A read on entering goes
        // on and shows its failure.
        if (this.password() !== before || (isAgain && !isFresh(reply))) return;
        this.hasFailed.set(reply?.code !== 200);
        if (reply?.code === 200) return this.password.set(reply.body);
        showFailure(this.toast, reply);
      }),
    );
  }

  private async switchTo(enable: boolean): Promise<void> {
    // Held on to from the start: the page may be left and entered again during the write, and
    // this.visit could then be another one.
    const { visit } = this;
    const request = enable ? this.cloud.openSecondPsw(true) : this.cloud.closeSecondPsw();
    // Finds out how the write ended when its own reply doesn't tell: true or false by a fresh
    // setting, undefined if that can't be had either.
    const isSet = async () => {
      const reply = await firstValueFrom(this.cloud.getSecondPswSetting());
      return isFresh(reply) ? reply.body.enable === enable : undefined;
    };
    // Switching on and off fail with different messages, 2019 and 2020. An unknown outcome gets
    // neither, since the write may have worked.
    const isDone = await this.writes.send(visit, 'edit', request, isSet, {
      errors: (failure) => (failure === 'unknown' ? undefined : enable ? 2019 : 2020),
    });
    if (visit.closed) return;
    // Without a confirmed write the cloud is asked for the state, instead of assuming that the old
    // one still holds.
    if (!isDone) return this.readPassword();
    // The new object also makes a read that is still under way drop its reply.
    this.password.set({ exist: true, enable });
    this.toast.showSuccessMessageToast(
      enable ? 'open_second_psw_success' : 'close_second_psw_success',
    );
  }
}
