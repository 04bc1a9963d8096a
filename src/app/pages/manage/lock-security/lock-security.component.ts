import { Component, inject, signal } from '@angular/core';
import type { Setting } from '../../../components/setting-rows/setting';
import { EVENT_ID } from '../../../service/analysis.service';
import { BiometricsService } from '../../../service/biometrics/biometrics.service';
import { showFailure } from '../../share/show-failure';
import { ShareModule } from '../../share/share.module';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** A switch that the phone keeps, and takes at once. */
function phoneSwitch(isOn: boolean, keep: (on: boolean) => void): Setting<boolean> {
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

  /** Nothing until the cloud has told it. */
  readonly password = signal<{ exist: boolean; enable: boolean } | undefined>(undefined);
  readonly hasFailed = signal(false);
  readonly supportFaceId = signal(false);
  readonly supportFingerprint = signal(false);
  readonly faceIdEnabled = phoneSwitch(this.biometrics.isFaceIdEnabled(), (on) =>
    this.biometrics.setFaceIdEnabled(on),
  );
  readonly fingerprintEnabled = phoneSwitch(this.biometrics.isFingerprintEnabled(), (on) =>
    this.biometrics.setFingerprintEnabled(on),
  );
  private isTracked = false;

  toPassword(action: 'set_new_password' | 'password_change'): void {
    this.navigator.open('/manage/lock-security-password', { id: this.device().id, action });
  }

  askToSwitch(enable: boolean): void {
    this.toast.showAlertDialog(
      enable ? 'device.lock_panel.password_on_tip' : 'device.lock_panel.password_off_tip',
      undefined,
      { text: 'confirm', handler: () => this.switchTo(enable) },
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

  private readPassword(): void {
    this.hasFailed.set(false);
    const before = this.password();
    this.visit.add(
      this.cloud.getSecondPswSetting().subscribe((reply) => {
        if (this.password() !== before) return;
        if (reply?.code === 200) return this.password.set(reply.body);
        this.hasFailed.set(true);
        showFailure(this.toast, reply);
      }),
    );
  }

  private switchTo(enable: boolean): void {
    const request = enable ? this.cloud.openSecondPsw(true) : this.cloud.closeSecondPsw();
    this.commands.confirm(this.visit, {
      effect: this.commands.accepted(request),
      error: enable ? 2019 : 2020,
      // Only the answer may have been lost.
      failed: () => this.readPassword(),
      done: () => {
        this.password.set({ exist: true, enable });
        this.toast.showSuccessMessageToast(
          enable ? 'open_second_psw_success' : 'close_second_psw_success',
        );
      },
    });
  }
}
