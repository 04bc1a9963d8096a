import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { ask, phoneKind } from '../../../platform/phone';
import { openSettings } from '../../../platform/settings';

/** For the title bar: opens the phone's list of networks, which only Android lets an app do. */
@Component({
  selector: 'wifi-settings-link',
  template: `
    @if (isAndroid) {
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
  protected readonly isAndroid = phoneKind() === 'android';

  protected open(): void {
    ask(() => openSettings('wifi'));
  }
}
