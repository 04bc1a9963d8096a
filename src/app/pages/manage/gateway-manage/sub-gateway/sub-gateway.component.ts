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
import { HttpApiService } from '../../../../service/api/http-api.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../../service/helper/ui-data.service';
import { HomeService } from '../../../../service/home.service';
import { RoomLoader } from '../../../../service/home/room-loader';
import type { FirmwareVersionReport } from '../../../../service/model/firmware';
import {
  FirmwareStatus,
  gatewayVersions,
  readSubGatewayReport,
} from '../../../../service/upgrade-ota/job-rules';
import { Writes } from '../../../../service/writes/writes';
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
  private readonly api = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly rooms = inject(RoomLoader);
  private readonly uiData = inject(UIDataService);
  private readonly writes = inject(Writes);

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
    if (this.discover.canHomeEdit()) rooms.show(this.home.getConstructedRooms());
  }

  protected async onCheckRoom({ room: { id: target } }: RoomChoice): Promise<void> {
    const source = this.roomId();
    if (!this.discover.canHomeEdit() || !target || target === source) return;
    const id = this.deviceId();
    const homeId = this.home.getHomeId() ?? '';
    const request = source
      ? this.api.moveDeviceToAnotherRoom(homeId, source, target, 'gateway', id)
      : this.api.createDeviceInRoom({
          ...{ homeId, roomId: target, deviceId: id },
          ...{ type: 'gateway', icon: '', deviceName: '' },
        });
    const isMoved = async () =>
      (await this.rooms.read(homeId)) ? this.roomId() === target : undefined;
    if (await this.writes.send(this.life, 'edit', request, isMoved)) {
      this.home.updateRoomsFromCloud(homeId);
    }
  }

  private onCheckVersion(info: FirmwareVersionReport): void {
    const target = this.deviceId();

    this.upgrade.installed.set(gatewayVersions(this.home.getSubGateway()?.[target]));
    if (this.uiData.isInstaller()) return this.upgrade.state.set({ status: FirmwareStatus.latest });
    const job = { serialNo: this.serialNo(), jobId: info.jobId, jobStatus: info.jobStatus, target };
    this.upgrade.offer(this.life, job, readSubGatewayReport(info, target));
  }
}
