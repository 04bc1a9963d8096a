import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import { VobNavBarComponent } from '../../../components/vob-nav-bar/vob-nav-bar.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import type { SettingsPage } from './settings-page';

/**
 * A settings page's title bar and the page below it, or a word when its device is gone:
 * `<app-settings-frame [page]="this" label="device.led_level">…</app-settings-frame>`.
 * A child with the attribute `bar` stands at the end of the title bar.
 */
@Component({
  selector: 'app-settings-frame',
  templateUrl: './settings-frame.component.html',
  styleUrl: './settings-frame.component.scss',
  imports: [IonContent, DeviceGoneComponent, TranslatePipe, VobNavBarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SettingsFrameComponent {
  readonly page = input.required<Pick<SettingsPage, 'device' | 'deviceId' | 'onBack'>>();
  /** The title's key in the text tables. */
  readonly label = input('');
  /** The page is about the whole home this time, and misses no device. */
  readonly forHome = input(false);
}
