import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  output,
} from '@angular/core';
import type { Equipment } from '../../../service/model/device';
import { groupsByFrame } from '../../../utils/frame-by-frame';
import { ShareModule } from '../../share/share.module';
import type { Ticks } from './ticks';

const PER_FRAME = 24;

/** The boxes of a choice. They show nothing but that, so a tap that the page refuses leaves no mark. */
@Component({
  selector: 'app-ticked-devices',
  templateUrl: './ticked-devices.component.html',
  styleUrls: ['../_screen.scss', './ticked-devices.component.scss'],
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TickedDevicesComponent {
  readonly ticks = input.required<Ticks>();
  /** The class of a ticked device's tile. */
  readonly tone = input('');
  readonly disabled = input(false);
  /** Each room has its "Select all". */
  readonly byRoom = input(false, { transform: booleanAttribute });

  readonly tap = output<readonly Equipment[]>();

  protected readonly rooms = computed(() => this.ticks().rooms());
  protected readonly drawn = groupsByFrame(this.rooms, PER_FRAME);

  protected onTap(entry: Equipment, box: HTMLInputElement): void {
    this.tap.emit([entry]);
    box.checked = this.ticks().has(entry);
  }
}
