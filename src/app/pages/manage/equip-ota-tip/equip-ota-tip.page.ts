/*
 * Works out the number of keys from the device type in its input, for the template to use. When
 * onOpened is called, the page announces 'ota_start' and goes back; it starts no upgrade itself.
 */
import { Component, computed, inject, input } from '@angular/core';
import { WallSwitchComponent } from '../../../components/wall-switch/wall-switch.component';
import { keyCount } from '../../../service/device/channels';
import { MessageService } from '../../../service/helper/message.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/** A device on batteries sleeps, and takes a firmware only when somebody has woken it. */
@Component({
  selector: 'app-equip-ota-tip',
  templateUrl: './equip-ota-tip.page.html',
  styleUrl: './equip-ota-tip.page.scss',
  imports: [ShareModule, WallSwitchComponent],
})
export class EquipOtaTipPage extends VisitedPage {
  private readonly messages = inject(MessageService);

  readonly type = input('');

  protected readonly keys = computed(() => keyCount(this.type()));

  onOpened(): void {
    // The message carries no device id, so whoever listens must already know which device is
    // meant.
    this.messages.sendMessage({ source: 'app', action: 'ota_start' });
    this.onBack();
  }
}
