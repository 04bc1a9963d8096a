/*
 * Puts one message together from the password and its end time, and passes it to the phone's
 * sharing or to the clipboard. For reading on the screen, the password is cut in two.
 */
import { Component, computed, input } from '@angular/core';
import { isPhone } from '../../../platform/phone';
import { copyText, shareText } from '../../../platform/sharing';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import { PasswordsPage } from '../temporary-passwords/passwords-page';

/** Shows a new password, this once, to be passed on to the visitor. */
@Component({
  selector: 'app-add-password-success',
  templateUrl: './add-password-success.component.html',
  styleUrl: './add-password-success.component.scss',
  imports: [ShareModule, SettingsFrameComponent, KeyTagComponent],
})
export class AddPasswordSuccessComponent extends PasswordsPage {
  readonly passwordName = input('');
  /** It stands in no address, so a page that was loaded anew has none. */
  readonly password = input('');
  readonly expireTime = input('');

  /** In two halves, which are easier to read out. */
  protected readonly halves = computed(() => {
    // An odd length gives the first half one more: seven digits become four and three. An empty
    // password gives two empty halves.
    const code = this.password();
    const middle = Math.ceil(code.length / 2);
    return [code.slice(0, middle), code.slice(middle)];
  });

  share(): void {
    // Off a phone this ends silently, before anything is shared or tracked.
    if (!isPhone()) return;
    shareText(this.message());
    this.trackAction('sysShare');
  }

  copy(): void {
    // The toast and the tracking wait for the promise, so a copy that was refused isn't counted.
    copyText(this.message()).then(
      () => {
        this.toast.showSuccessMessageToast('copy');
        this.trackAction('clipboardShare');
      },
      () => this.toast.showErrorToast('copy_failed'),
    );
  }

  override onBack(): void {
    this.navigator.navigateBack('/device/lock-temporary-password', { deviceId: this.deviceId() });
  }

  /**
   * Joined without separators, so spaces and line breaks have to come from the translated texts.
   */
  private message(): string {
    return [
      this.texts.get('device.lock_panel.temp_password_share_content1'),
      this.password(),
      this.texts.get('device.lock_panel.temp_password_share_content2'),
      this.expireTime(),
      this.texts.get('device.lock_panel.temp_password_share_content3'),
    ].join('');
  }
}
