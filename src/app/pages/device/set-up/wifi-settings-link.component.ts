/*
 * Shows a button that asks the phone to open its Wi-Fi settings. On anything but Android it
 * appears only where the parent sets alsoOnIos.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { ask, phoneKind } from '../../../platform/phone';
import { openSettings } from '../../../platform/settings';

/** For the title bar: opens the phone's list of networks. */
@Component({
  selector: 'app-wifi-settings-link',
  template: `
    @if (isAndroid || alsoOnIos()) {
      <button type="button" class="link" (click)="open()">
        {{ 'gateway.open_wifi_settings' | translate }}
      </button>
    }
  `,
  styles: '.link { padding: 0 var(--space-2); }',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WifiSettingsLinkComponent {
  /**
   * Through booleanAttribute the bare attribute is enough: its empty string counts as true, the
   * text "false" as false.
   */
  readonly alsoOnIos = input(false, { transform: booleanAttribute });

  protected readonly isAndroid = phoneKind() === 'android';

  protected open(): void {
    ask(() => openSettings('wifi'));
  }
}
