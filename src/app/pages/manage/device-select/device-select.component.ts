/*
 * Offers three kinds of device and leads to the page that adds the chosen one. The socket and the
 * lock share openForFirstRoom, which begins the adding, lets the room service ask, and then passes
 * a room's id along. The gateway takes another way: it has to be admitted first and gets no room
 * id.
 */
import { Component, inject } from '@angular/core';
import { AddingService } from '../../../service/adding/adding.service';
import { GatewayService } from '../../../service/gateway.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { RoomFirstService } from '../../../service/room-first.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/** What a home can begin with: the devices that need no other one. */
@Component({
  selector: 'app-device-select',
  templateUrl: './device-select.component.html',
  imports: [ShareModule],
})
export class DeviceSelectComponent extends VisitedPage {
  private readonly adding = inject(AddingService);
  private readonly onboarding = inject(GatewayService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);

  protected readonly entries = [
    { type: 'Gateway_COO', add: () => this.onAddGateway() },
    { type: 'BlemeshGateway', add: () => this.onAddSmartSocket() },
    { type: 'Lock', add: () => this.openForFirstRoom('/device/type-lock', { type: 'lock' }) },
  ];

  private async onAddGateway(): Promise<void> {
    // A refusal ends the tap here, with no navigation.
    if (!(await this.adding.admits('Gateway_COO'))) return;
    this.navigator.navigateForward('/manage/gateway/network-type', { from: 'device-select' });
  }

  private onAddSmartSocket(): void {
    const deviceName = this.texts.get('device_type.BlemeshGateway');
    this.openForFirstRoom('/manage/gateway-get-wlan', { type: 'BlemeshGateway', deviceName });
  }

  private openForFirstRoom(path: string, params: Record<string, string>): void {
    this.onboarding.beginAdd();
    this.roomFirst.ask('device-select', () => {
      // The rooms are read when the callback runs, not when the user taps. Destructuring needs at
      // least one room, and the first in the list is taken.
      const [{ id }] = this.uiData.getRooms();
      this.navigator.navigateForward(path, { roomId: id, ...params });
    });
  }
}
