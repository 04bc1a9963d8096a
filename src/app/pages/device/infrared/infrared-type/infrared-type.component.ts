/*
 * Lists the appliance types a remote can be made for. A tap either creates a custom remote at once
 * or goes on to the brands. On entering, the page listens for library keys, then load() points the
 * library at the room's hub, fetches a key if the hub has none, and fills the list. Loading and
 * tapping both start from the same computed hub, which is found through the room id.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { ApplianceArtComponent } from '../../../../components/appliance-art/appliance-art.component';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HomeService } from '../../../../service/home.service';
import { InfraredService } from '../../../../service/infrared.service';
import type { RemoteType } from '../../../../service/infrared/code-library';
import type { DeviceRecord } from '../../../../service/model/device';
import { TextService } from '../../../../service/text.service';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';

/** The first step of adding a remote: what it is for. A new hub is introduced to the library here. */
@Component({
  selector: 'app-infrared-type',
  templateUrl: './infrared-type.component.html',
  styleUrl: './infrared-type.component.scss',
  imports: [ShareModule, ApplianceArtComponent],
})
export class InfraredTypeComponent extends VisitedPage {
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly infrared = inject(InfraredService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  /** A room has one hub at most. */
  readonly roomId = input('');

  protected readonly devices = signal<readonly RemoteType[]>([]);
  /**
   * Takes the first entry of the room's infrareds. There may be no hub, so whoever reads this must
   * allow for that.
   */
  private readonly hub = computed(() => {
    const room = this.home.getInfraredRoom().find(({ id }) => id === this.roomId());
    return this.home.getDeviceById(room?.infrareds[0] ?? '');
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.infrared.keys.addEventListener(this.visit);
    void this.load();
  }

  onCheckDevice({ type, typeId }: RemoteType): void {
    const hub = this.hub();
    if (!hub) return this.toast.showErrorToast('gone');
    if (!this.discover.canDeviceEdit(hub)) return;
    const irDeviceId = hub.id;
    // Without a typeId it is the custom entry that load() appends. It has no brands to search, so
    // the remote is created here with an empty command list.
    if (!typeId) {
      const name = this.texts.get('device_default_name.custom');
      const toAdd = { name, rid: newRemoteId(), irDeviceId, command: [] };
      this.infrared.addIRDevices(this.visit, { type: 'customize', ...toAdd });
      return;
    }
    // A list that is full is better told before a remote has been searched for.
    const least = { type: type as DeviceRecord['type'], typeId, rid: '', irDeviceId };
    if (!this.infrared.hasRoomFor(least)) return;
    const params = { roomId: this.roomId(), type, typeId, irDeviceId };
    this.navigator.open('/device/infrared/brand', params);
  }

  private async load(): Promise<void> {
    const { visit } = this;
    const { library, keys } = this.infrared;
    const hub = this.hub();
    // A hub that the library doesn't take ends the loading. With no hub at all the types are still
    // loaded, and a tap then answers 'gone'.
    if (hub && !library.useHub(hub.id)) return;
    if (hub && !hub.payload?.Key) {
      const key = await library.getActivatedCode(visit);
      if (key) keys.activate(hub.id, key);
    }
    // Who comes back from the brands isn't kept waiting for what stands there.
    if (this.devices().some(({ typeId }) => typeId)) return;
    // Also reached when an earlier load left only the custom entry, which has no typeId, so the
    // types are asked for again.
    const types = await library.getInfraredDeviceTypeList(visit);
    if (!visit.closed) this.devices.set([...types, { type: 'customize' }]);
  }
}

/**
 * Puts five random decimals before the time in milliseconds and writes the number in base 36:
 * 0.4821375 gives 82137, followed by the digits of the time.
 */
const newRemoteId = (): string =>
  Number(Math.random().toString().slice(3, 8) + Date.now()).toString(36);
