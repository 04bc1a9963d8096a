import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/** Stands in the place of a page whose device the home doesn't have. */
@Component({
  selector: 'app-device-gone',
  template: `
    <div class="empty">
      <app-icon name="help" [size]="58" />
      <h2>{{ 'device.not_in_home' | translate }}</h2>
    </div>
  `,
  styles: ':host { display: contents; }',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceGoneComponent {}
