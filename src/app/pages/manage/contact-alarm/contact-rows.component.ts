import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { AlarmContact } from '../../../service/model/alarm';
import { ShareModule } from '../../share/share.module';

/** The people whom an alarm calls, under the row that adds one. */
@Component({
  selector: 'app-contact-rows',
  templateUrl: './contact-rows.component.html',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContactRowsComponent {
  readonly contacts = input.required<readonly AlarmContact[]>();
  readonly add = output();
  readonly remove = output<AlarmContact>();
}
