/*
 * Offers the RS485 device types, narrowed by a search text, and opens rs485-detail for the one
 * that is picked. The gateway's id is passed along unchanged, and nothing is stored here; the new
 * device exists only once the detail page has submitted it.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { RS485DeviceTypeList } from '../../../service/device/rs485';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';

/** The kinds of device that can be added to a serial bus. */
@Component({
  selector: 'app-rs485-select',
  templateUrl: './rs485-select.component.html',
  styleUrl: './rs485-select.component.scss',
  imports: [ShareModule, FormsModule],
})
export class Rs485SelectComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);

  /** The gateway's serial number. */
  readonly id = input('');

  protected readonly searchText = signal('');
  protected readonly filteredDeviceTypes = computed(() => {
    // An empty search matches every type. "SW" is lowered to "sw" and so finds a name such as
    // "Switch".
    const text = this.searchText().toLowerCase();
    return RS485DeviceTypeList.map((type) => ({
      ...type,
      name: this.texts.get(type.labelKey),
    })).filter(({ key, name }) => name.toLowerCase().includes(text) || key.includes(text));
  });

  onBack(): void {
    this.navigator.pop();
  }

  protected onSelect({ key, name, icon }: { key: string; name: string; icon: string }): void {
    // The translated name and the icon become the form's first values, which the user can still
    // change. Where `getOnlyRoom` gives no room, the id is undefined and the room is left for the
    // user to choose.
    this.navigator.navigateForward('/manage/rs485-detail', {
      id: this.id(),
      editType: 'add',
      deviceType: key,
      name,
      icon,
      roomId: this.uiData.getOnlyRoom()?.id,
    });
  }
}
