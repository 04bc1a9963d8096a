import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import type { ContactAlarmPage } from './contact-alarm-page';
import { ContactRowsComponent } from './contact-rows.component';

/** The tip, the switch and the contacts of a `ContactAlarmPage`. Rows inside stand under the switch. */
@Component({
  selector: 'app-contact-alarm',
  templateUrl: './contact-alarm.component.html',
  styleUrl: './contact-alarm.component.scss',
  imports: [ShareModule, ContactRowsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContactAlarmComponent {
  readonly page = input.required<ContactAlarmPage>();
  /** What the switch is called. */
  readonly label = input.required<string>();
  /** The table that holds the tips. */
  readonly tips = input.required<'sos_sensor_panel' | 'fall_detector_panel'>();
}
