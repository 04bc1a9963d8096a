/*
 * Passes taps on tiles to the injected dialog service, which holds the chosen value and the number
 * of columns. The component keeps no state of its own, so the mark on a tile follows the service's
 * value.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import {
  type GridSelectDialogItem,
  GridSelectDialogService,
} from '../../service/grid-select-dialog.service';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';

/** Draws the tiles of the page's `GridSelectDialogService`. */
@Component({
  selector: 'app-grid-select-dialog',
  templateUrl: './grid-select-dialog.component.html',
  styleUrl: './grid-select-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GridSelectDialogComponent {
  protected readonly dialog = inject(GridSelectDialogService);

  select(item: GridSelectDialogItem): void {
    if (item.disabled) return;
    // The value must be set before `confirm()`, or the dialog would be confirmed with the earlier
    // choice.
    this.dialog.value.set(item.value);
    this.dialog.confirm();
  }

  cancel(): void {
    this.dialog.cancel();
  }

  isSelected(item: GridSelectDialogItem): boolean {
    return item.value === this.dialog.value();
  }

  /** How many of the grid's 12 units a tile takes. */
  getColSize(): number {
    // 12 units divided by the columns: 3 columns give tiles of 4. Any other count than 2, 3 or 4
    // also gets 4.
    return { 2: 6, 3: 4, 4: 3 }[this.dialog.columns()] ?? 4;
  }
}
