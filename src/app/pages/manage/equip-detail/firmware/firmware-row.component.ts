import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { Firmware } from './firmware';

@Component({
  selector: 'app-firmware-row',
  template: `
    <div class="row">
      <span class="row-label">
        {{ 'manage.equip_version' | translate }}
        @for (line of firmware.lines(); track $index) {
          <small>{{ line }}</small>
        }
      </span>
    </div>
  `,
  styles: ':host { display: block; }',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FirmwareRowComponent {
  protected readonly firmware = inject(Firmware);
}
