import { ChangeDetectionStrategy, Component, computed, inject, viewChild } from '@angular/core';
import { IconDialogComponent } from '../../../../components/icon-dialog/icon-dialog.component';
import { IconComponent } from '../../../../components/icon/icon.component';
import { SecurityDirective } from '../../../../directive/security.directive';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { CommonService } from '../../../../service/common.service';
import { Naming } from '../naming';
import { ShownDevice } from '../shown-device';

/** The icon and the name of the device, or of each of its channels. A name is saved when its field is left. */
@Component({
  selector: 'app-name-plate',
  templateUrl: './name-plate.component.html',
  styleUrl: './name-plate.component.scss',
  imports: [IconComponent, IconDialogComponent, SecurityDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NamePlateComponent {
  protected readonly common = inject(CommonService);
  protected readonly naming = inject(Naming);
  private readonly shown = inject(ShownDevice);
  private readonly icons = viewChild.required(IconDialogComponent);

  /** The tile whose icon is being chosen. */
  protected deviceActiveIndex = 0;
  protected readonly marks = computed(() => [
    ...new Set(this.naming.tiles().flatMap(({ mark }) => mark ?? [])),
  ]);

  protected onEditIcon(index: number): void {
    if (!this.shown.canHomeEdit()) return;
    this.deviceActiveIndex = index;
    this.icons().show();
  }

  /** The alert would hand the focus back to the field, and so come again. */
  protected onDeviceNameEdit(field: HTMLTextAreaElement): void {
    if (!this.shown.canHomeEdit()) field.blur();
  }

  /** A long name runs over two lines, but has no line break. */
  protected onEnter(event: Event, field: HTMLTextAreaElement): void {
    if (this.common.inputZhStatus) return;
    event.preventDefault();
    field.blur();
  }

  protected inputName(event: Event, field: HTMLTextAreaElement, index: number): void {
    const hadSpecialChar = !this.common.inputZhStatus && this.common.isHasSpecialChar(field.value);
    this.common.inputCharEvent(event);
    this.naming.inputName(index, field.value, hadSpecialChar);
  }
}
