import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import { HubComponent } from '../../../../components/hub/hub.component';
import {
  type RoomChoice,
  RoomSelectDialogComponent,
} from '../../../../components/room-select-dialog/room-select-dialog.component';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { SubGatewayDeviceType } from '../../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../../service/helper/ui-data.service';
import { HomeService } from '../../../../service/home.service';
import { DevicePlaces } from '../../../../service/home/device-places';
import type { FirmwareVersionReport } from '../../../../service/model/firmware';
import {
  FirmwareStatus,
  gatewayVersions,
  readSubGatewayReport,
} from '../../../../service/upgrade-ota/job-rules';
import { Visit } from '../../../../utils/visit';
import { ShareModule } from '../../../share/share.module';
import { GatewayUpgrade } from '../../gateway-detail/gateway-upgrade';

/** One sub-gateway: its firmware, its room and its serial number. */
@Component({
  selector: 'sub-gateway',
  templateUrl: './sub-gateway.component.html',
  styleUrl: './sub-gateway.component.scss',
  imports: [ShareModule, HubComponent, RoomSelectDialogComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SubGatewayComponent {
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly places = inject(DevicePlaces);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  readonly deviceId = input.required<string>();
  /** The hub's report of versions, and its serial number. */
  readonly info = input.required<FirmwareVersionReport>();
  readonly serialNo = input.required<string>();

  private readonly life = new Visit();
  protected readonly upgrade = new GatewayUpgrade();
  protected readonly roomId = computed(() =>
    this.uiData.getDeviceRoomId(this.deviceId(), this.uiData.getRoomsWithoutDevicefilter()),
  );
  protected readonly roomName = computed(
    () => this.uiData.getRoomNameById(this.roomId())?.roomName,
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => this.life.unsubscribe());
    effect(() => {
      const info = this.info();
      untracked(() => this.onCheckVersion(info));
    });
  }

  protected doOTAUpdateAlertSub(): void {
    if (!this.uiData.isInstaller()) this.upgrade.doOTAUpdateAlert();
  }

  protected onEditRoom(rooms: RoomSelectDialogComponent): void {
    if (this.discover.canHomeEdit()) void rooms.show(this.home.getConstructedRooms);
  }

  protected async onCheckRoom({ room: { id: target } }: RoomChoice): Promise<void> {
    if (!this.discover.canHomeEdit() || !target || target === this.roomId()) return;
    const waiting = this.toast.waitDuring(this.life);
    const id = this.deviceId();
    const failure = await this.places.move({ id, type: SubGatewayDeviceType }, target);
    waiting.unsubscribe();
    if (failure) this.toast.showErrorToast(failure);
  }

  private onCheckVersion(info: FirmwareVersionReport): void {
    const target = this.deviceId();

    this.upgrade.installed.set(gatewayVersions(this.home.getSubGateway()?.[target]));
    if (this.uiData.isInstaller()) return this.upgrade.state.set({ status: FirmwareStatus.latest });
    const job = { serialNo: this.serialNo(), jobId: info.jobId, jobStatus: info.jobStatus, target };
    this.upgrade.offer(this.life, job, readSubGatewayReport(info, target));
  }
}
