import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  viewChild,
  viewChildren,
} from '@angular/core';
import { IconDialogComponent } from '../../../../components/icon-dialog/icon-dialog.component';
import { IconComponent } from '../../../../components/icon/icon.component';
import { NameInputDirective } from '../../../../directive/name-input.directive';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { Naming } from '../naming';
import { ShownDevice } from '../shown-device';

let count = 0;

/** The icon and the name of the device, or of each of its channels. A name is saved when its field is left. */
@Component({
  selector: 'app-name-plate',
  templateUrl: './name-plate.component.html',
  styleUrl: './name-plate.component.scss',
  imports: [IconComponent, IconDialogComponent, NameInputDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NamePlateComponent {
  protected readonly naming = inject(Naming);
  private readonly shown = inject(ShownDevice);
  private readonly icons = viewChild.required(IconDialogComponent);
  private readonly fields = viewChildren(NameInputDirective);

  /** The tile whose icon is being chosen. */
  protected deviceActiveIndex = 0;
  protected readonly marksId = `name-marks-${++count}`;
  protected readonly marks = computed(() => [
    ...new Set(this.fields().flatMap((field) => field.error() || [])),
  ]);

  protected onEditIcon(index: number): void {
    if (!this.shown.canHomeEdit()) return;
    this.deviceActiveIndex = index;
    this.icons().show();
  }

  /** The alert would hand the focus back to the field, and so come again. */
  protected onDeviceNameEdit({ target }: FocusEvent): void {
    if (!this.shown.canHomeEdit()) (target as HTMLElement).blur();
  }
}
