import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CollectionComponent } from '../../../components/collection/collection.component';
import { DeviceDropdownMenuComponent } from '../../../components/device-dropdown-menu/device-dropdown-menu.component';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import { SpinnerComponent } from '../../../components/spinner/spinner.component';
import { VobNavBarComponent } from '../../../components/vob-nav-bar/vob-nav-bar.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import type { DevicePanel } from './device-panel';

/**
 * A panel's title bar, with the room, the star and the menu, and the page below it:
 * `<app-panel-frame [panel]="this" [title]="device().name">…</app-panel-frame>`
 */
@Component({
  selector: 'app-panel-frame',
  templateUrl: './panel-frame.component.html',
  styleUrl: './panel-frame.component.scss',
  host: { '[class.off]': 'off()' },
  imports: [
    IonContent,
    CollectionComponent,
    DeviceGoneComponent,
    DeviceDropdownMenuComponent,
    SpinnerComponent,
    TranslatePipe,
    VobNavBarComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PanelFrameComponent {
  readonly panel = input.required<DevicePanel>();
  readonly title = input<string>();
  /** For the panel of one channel: the star then is that channel's, else the whole device's. */
  readonly channel = input<number>();
  /** What the panel controls rests: the page turns grey. */
  readonly off = input(false, { transform: booleanAttribute });
  /** The panel has no place of its own for the word that its device is offline. */
  readonly tellsOffline = input(false, { transform: booleanAttribute });
  /** Without the star and the menu. */
  readonly bare = input(false, { transform: booleanAttribute });
  readonly virtual_type = input<string>();

  protected readonly device = computed(() => this.panel().device());
}
