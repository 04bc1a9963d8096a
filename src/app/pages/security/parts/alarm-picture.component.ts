import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { mdiAlert, mdiPhone, mdiPhoneHangup } from '@mdi/js';
import { SHIELD } from './shield';

/** The thing that goes off in an alarm, over the words that stand inside. */
@Component({
  selector: 'app-alarm-picture',
  templateUrl: './alarm-picture.component.html',
  styleUrl: './alarm-picture.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': 'of()' },
})
export class AlarmPictureComponent {
  readonly of = input.required<'shield' | 'phone' | 'siren' | 'lamp'>();

  protected readonly signs = {
    shield: SHIELD,
    alert: mdiAlert,
    take: mdiPhone,
    refuse: mdiPhoneHangup,
  };
}
