import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  effect,
  inject,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SecurityDeviceID, getDeviceType, isWifiDevice } from '../../../service/device/type-lists';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DEVICES } from '../../../service/home/home-knowledge';
import type { DeviceRecord } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { FIRMWARE_WORDS, FirmwareStatus } from '../../../service/upgrade-ota/job-rules';
import { channelIcons } from '../../../utils/device-icon-util';
import { groupsByFrame } from '../../../utils/frame-by-frame';
import { toneOf } from '../../home/equip-card/card-face';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { BulkUpgrade } from './bulk-upgrade';

/** Here a tap opens the device, and starts no upgrade. */
const WORDS = FIRMWARE_WORDS.map((word, status) =>
  status === FirmwareStatus.available ? 'gateway_detail.has_new_ver' : word,
);

const ROWS_PER_FRAME = 30;

/** These have pages of their own, and light groups are no devices. */
const NOT_LISTED = ['Gateway_COO', 'SubGateway_COO', 'group'];

/** All devices of the home, room by room, and the firmware that waits for them. */
@Component({
  selector: 'app-equipment',
  templateUrl: './equipment.component.html',
  styleUrl: './equipment.component.scss',
  imports: [ShareModule, NgTemplateOutlet],
  providers: [BulkUpgrade],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EquipmentComponent extends VisitedPage {
  private readonly bus = inject(EventBusService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly uiData = inject(UIDataService);
  private readonly texts = inject(TextService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly content = viewChild.required(IonContent);
  private scroller?: HTMLElement;

  readonly bulk = inject(BulkUpgrade);
  protected readonly WORDS = WORDS;
  protected readonly toneOf = toneOf;

  /** A touch panel that leads the home stands in its room. */
  readonly hubs = computed(() => {
    const name = this.texts.get('common.gateway');
    const ids = this.uiData.getHubIds();
    return ids.map((id) => ({ id, name: ids.length > 1 ? `${name} ${id.slice(-4)}` : name }));
  });

  /** One row for each id: a thermostat's parts and a panel's lights are no devices of their own. */
  readonly rooms = computed(() => {
    const seen = new Set([SecurityDeviceID]);
    const devices = this.uiData
      .getRoster()
      .filter(({ id, type }) => !NOT_LISTED.includes(type) && !seen.has(id) && seen.add(id))
      // What its keys are bound to names an auxiliary switch, and only its own reports tell that.
      .flatMap((device) =>
        getDeviceType(device) === 'auxiliary' ? this.uiData.getDeviceParts(device.id) : device,
      );
    this.uiData.updateEquipmentsName(devices);
    return this.uiData.inRooms(devices);
  });

  protected readonly drawn = groupsByFrame(this.rooms, ROWS_PER_FRAME);
  protected readonly isKnown = computed(() => this.uiData.isKnown(...DEVICES));

  constructor() {
    super();
    afterNextRender(async () => (this.scroller = await this.content().getScrollElement()));
    effect(() => {
      this.bulk.upgrades();
      this.holdRows();
    });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.bulk.onEnter(this.visit);
  }

  onViewGateway(id: string): void {
    this.navigator.navigateForward('/manage/gateway-detail', { id });
  }

  onViewDevice(device: DeviceRecord): void {
    const { id, type, irDeviceId } = device;
    if (isWifiDevice(type)) {
      // The root asks for the lock's second password first.
      this.bus.publishOnceHeard('lock_panel_clicked', {
        data: { ...device },
        from: 'all-equipment',
      });
      return;
    }
    const params = { id, type, ...(irDeviceId && { irDeviceId }) };
    // The page follows the home, so nobody has to wait for the reload.
    if (this.uiData.isNormalMode()) this.updates.getThingShadowByHttp();
    this.navigator.navigateForward('/manage/equip/detail', params);
  }

  /** At its top, the list makes way for what the cloud tells late. */
  protected wayOfArriving(): string {
    return this.scroller?.scrollTop ? '' : 'arrives';
  }

  /** Further down, nothing that comes, goes or grows above moves the rows under the finger. */
  private holdRows(): void {
    const { scroller } = this;
    if (!scroller?.scrollTop) return;
    const { top } = scroller.getBoundingClientRect();
    const inSight = (parts: Iterable<Element>) =>
      [...parts].find((part) => part.getBoundingClientRect().bottom > top);
    const group = inSight(this.element.querySelectorAll('ion-content > :not(.bulk)'));
    const row = group && (inSight(group.children) ?? group);
    if (!row) return;
    const place = row.getBoundingClientRect().top;
    const hold = () => {
      if (row.isConnected) scroller.scrollTop += row.getBoundingClientRect().top - place;
    };
    afterNextRender({ mixedReadWrite: hold }, { injector: this.injector });
  }

  /** A device with channels looks like its first. */
  protected pictureOf({ type, icon }: DeviceRecord): string {
    const channels = channelIcons(icon);
    return (channels ? channels[0]?.icon : icon) || type;
  }
}
