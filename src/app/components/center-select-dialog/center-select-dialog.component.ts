/*
 * Keeps no choice of its own: a tap, a cancel and a confirm all go to the one injected service, so
 * what is picked here is read there.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { type SelectDialogItem, SelectDialogService } from '../../service/select-dialog.service';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';

/** Draws the list of the page's `SelectDialogService`. */
@Component({
  selector: 'app-center-select-dialog',
  templateUrl: './center-select-dialog.component.html',
  styleUrl: './center-select-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CenterSelectDialogComponent {
  protected readonly dialog = inject(SelectDialogService);

  select(item: SelectDialogItem): void {
    // A tap on a disabled item leaves the earlier value in place. Choosing only marks the item; it
    // takes `confirm` to finish.
    if (!item.disabled) this.dialog.value.set(item.value);
  }

  cancel(): void {
    this.dialog.cancel();
  }

  confirm(): void {
    this.dialog.confirm();
  }
}
