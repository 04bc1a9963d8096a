import { ChangeDetectionStrategy, Component, computed, inject, output } from '@angular/core';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import { IconDialogComponent } from '../../../components/icon-dialog/icon-dialog.component';
import { RoomSelectDialogComponent } from '../../../components/room-select-dialog/room-select-dialog.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isInfraredRemote } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { NewNames } from './new-names';

/** The last step of adding: a name and an icon for each channel, the room, and the two ways on. */
@Component({
  selector: 'app-name-form',
  templateUrl: './name-form.component.html',
  styleUrl: './name-form.component.scss',
  imports: [ShareModule, DevicePictureComponent, IconDialogComponent, RoomSelectDialogComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: 'staged', '(mousedown)': 'keepFocus($event)' },
})
export class NameFormComponent {
  protected readonly names = inject(NewNames);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** True when the user wants to add one more. */
  readonly save = output<boolean>();

  /** The field whose icon is being chosen. */
  protected deviceActiveIndex = 0;
  /** Those that the user chose, on the keys of the picture. */
  protected readonly keyIcons = computed(() =>
    this.names.fields().map(({ icon }) => (/Switch/.test(icon) ? '' : icon)),
  );

  /** What stands below each name: a text or its key. */
  protected readonly faults = computed(() =>
    this.names.marks().map((mark) => {
      if (mark === 'special') return 'errors.name_input_special_char';
      if (!mark) return '';
      const room = this.names.roomName();
      if (!this.names.roomId()) return 'errors.duplicate_device_name_msg';
      const [before, after] = [1, 2].map((part) => this.texts.get(`device.duplicate_msg_${part}`));
      return `${before}"${room}"${after}`;
    }),
  );

  /** A field that is left may show its fault, and push the button from under the finger: so it is left after the tap. */
  protected keepFocus(event: MouseEvent): void {
    const button = (event.target as Element).closest('button');
    if (!button) return;
    event.preventDefault();
    button.addEventListener('click', () => button.focus(), { once: true, capture: true });
  }

  protected onEditRoom(picker: RoomSelectDialogComponent): void {
    if (isInfraredRemote(this.names.thing().type)) {
      this.toast.showModuleErrorToast('infrared', 'cannot_change_room');
    } else {
      void picker.show(() => this.uiData.getConstructedRooms());
    }
  }
}
