/*
 * Shows a spinner until the home's devices are known, and after that an icon with the words that
 * `HomeService` finds for the id. A page puts it where its content would be and passes the id that
 * it looked for.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import { DEVICES } from '../../service/home/home-knowledge';
import { IconComponent } from '../icon/icon.component';
import { SpinnerComponent } from '../spinner/spinner.component';

/** Stands in the place of a page whose device the home doesn't have, or hasn't told yet. */
@Component({
  selector: 'app-device-gone',
  template: `
    <div class="empty">
      @if (isKnown()) {
        <app-icon name="help" [size]="58" />
        <h2>{{ words() | translate }}</h2>
      } @else {
        <app-spinner /><span class="sr-only">{{ 'common.loading' | translate }}</span>
      }
    </div>
  `,
  styles: ':host { display: contents; }',
  imports: [IconComponent, SpinnerComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceGoneComponent {
  private readonly home = inject(HomeService);
  private readonly uiData = inject(UIDataService);

  readonly deviceId = input.required<string>();

  protected readonly words = computed(() => this.home.wordsForMissing(this.deviceId()));
  /**
   * Guards the message: before the devices are known, a device that just hasn't been loaded yet
   * would be reported as missing.
   */
  protected readonly isKnown = computed(() => this.uiData.isKnown(...DEVICES));
}
