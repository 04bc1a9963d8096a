/*
 * Shows the home's gateways and hands the chosen one to the bind page as parameters: gateway 1
 * with an empty subgatewayid for the main one, gateway 0 with an id for another. A touch panel
 * must be online and have room, and it stays marked for a second before the page is left. isMain()
 * compares with the home's gateway info, while isMaster() also accepts the record's own flag, so
 * the two can differ beside a hub.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import { AddingService } from '../../../service/adding/adding.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { type DeviceRecord, serialOf } from '../../../service/model/device';
import { channelIcons } from '../../../utils/device-icon-util';
import { ShareModule } from '../../share/share.module';
import { JoinPage } from '../bind/join-page';

/** Long enough to see which one was hit. */
const LINGER_MS = 1000;

/** Through which of the home's gateways a new device joins. */
@Component({
  selector: 'app-select-gateway',
  templateUrl: './select-gateway.component.html',
  styleUrl: './select-gateway.component.scss',
  imports: [ShareModule, DevicePictureComponent],
})
export class SelectGatewayComponent extends JoinPage {
  private readonly adding = inject(AddingService);
  private readonly home = inject(HomeService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  protected readonly activeCard = signal('');
  private isClick = false;

  protected readonly hasHub = computed(() => this.home.getGatewayInfo()?.type === 'Gateway_COO');
  protected readonly touchGateways = computed(() =>
    this.home.getGateways().map((record) => {
      // Three stored channels are a panel's own name followed by its two lights, so the first is
      // used. Otherwise, or when it is empty, the record's name serves.
      const channels = channelIcons(record.icon);
      const isMaster = this.isMaster(record);
      return {
        record,
        name: (channels?.length === 3 && channels[0]?.name) || record.name,
        role: isMaster ? 'gateway_detail.master_gateway' : 'gateway_detail.sub_gateway',
        room: this.uiData.getDeviceRoomName(record.id).roomName,
      };
    }),
  );
  protected readonly subGateways = computed(() =>
    this.home.getSubGatewaysOf(serialOf(this.home.getGatewayInfo())).map((id) => {
      const { floorName, roomName } = this.uiData.getDeviceRoomName(id);
      // Without a room name the text stays empty, and no lone floor and dash are shown.
      return { id, room: roomName && `${floorName} - ${roomName}` };
    }),
  );

  protected onBindMaster(): void {
    this.navigator.navigateBack('/device/bind', { gateway: 1, subgatewayid: '' });
  }

  protected onBindTouchGateway(gateway: Readonly<DeviceRecord>): void {
    if (this.isClick) return;
    const { id, alive, masterconnect } = gateway;
    const isMaster = this.isMaster(gateway);
    // A master only has to be alive; another panel must also be connected to its master. Only an
    // explicit 0 counts as offline, so a missing value passes.
    if (alive === 0 || (!isMaster && masterconnect === 0)) {
      return this.toast.showErrorToast('check_touch_panel_gateway_online');
    }
    this.activeCard.set(id);
    // Comes after the marking, so a full gateway is still shown as the one that was hit.
    if (this.adding.isFull(gateway)) {
      return this.toast.showErrorToast('touch_panel_gateway_over_limit_tip');
    }
    // Raised only once the checks are passed, so after a refusal another panel can be tapped at
    // once.
    this.isClick = true;
    this.visit
      .after(LINGER_MS, () => {
        // Goes by isMain() and not by the role shown: beside a hub, a panel with isMaster 1 is
        // still joined through its own id.
        if (this.isMain(id)) this.onBindMaster();
        else this.navigator.navigateBack('/device/bind', { gateway: 0, subgatewayid: id });
      })
      .add(() => (this.isClick = false));
  }

  /** Also one that leads because nobody made another the master. */
  private isMaster({ id, isMaster }: Readonly<DeviceRecord>): boolean {
    return isMaster === 1 || this.isMain(id);
  }

  /** Beside a hub, the master of the touch panels isn't. */
  private isMain(id: string): boolean {
    return id === serialOf(this.home.getGatewayInfo());
  }

  protected onBindChild(subgatewayid: string): void {
    // The spread comes first, so the gateway and subgatewayid given here win over any in
    // joining().
    this.navigator.navigateForward('/device/bind', { ...this.joining(), gateway: 0, subgatewayid });
  }
}
