/*
 * Shows a bottom sheet with a grid of device types and reports the one picked. The owner opens it
 * with show(); a pick first closes the sheet and then emits the type, so the listener can navigate
 * or open something else.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  output,
  signal,
} from '@angular/core';
import { DeviceSelectType } from '../../../service/device/picker-lists';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { TypeGridComponent, tilesOf } from '../type-grid/type-grid.component';

/** A sheet with the types of a brand, to pick one. */
@Component({
  selector: 'device-dialog',
  template: `
    <base-dialog position="bottom" [(visible)]="visible">
      <h2 class="dialog-header">{{ 'device.select_device' | translate }}</h2>
      <div class="dialog-body">
        <app-type-grid
          [tiles]="tiles()"
          (pick)="visible.set(false); deviceClick.emit($event.type)"
        />
      </div>
    </base-dialog>
  `,
  imports: [ShareModule, TypeGridComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceDialogComponent {
  private readonly texts = inject(TextService);

  readonly deviceClick = output<string>();

  /**
   * Bound both ways: the dialog can also close itself, in which case nothing is emitted.
   */
  protected readonly visible = signal(false);
  protected readonly tiles = computed(() => tilesOf(DeviceSelectType, this.texts));

  show(): void {
    this.visible.set(true);
  }
}
