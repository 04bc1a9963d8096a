import { Injectable, inject } from '@angular/core';
import { CommonService } from '../common.service';
import { CustomToastService } from '../custom-toast.service';
import { nameKeyOf } from '../device/device-types';
import type { DeviceCode } from '../device/qr-code';
import { isPanelGateway, isSmartSocket, isSpsDevice } from '../device/type-lists';
import { EventBusService } from '../event/event-bus.service';
import { GatewayService } from '../gateway.service';
import { GlobalUpdateService } from '../global-update.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { UIDataService } from '../helper/ui-data.service';
import { HomeService } from '../home.service';
import { HomeKnowledge } from '../home/home-knowledge';
import { Ownership } from '../home/ownership';
import type { DeviceRecord } from '../model/device';
import { NavigatorService, type PageParams } from '../navigator/navigator.service';
import { TextService } from '../text.service';
import { type AddingWay, addingWay } from './ways';

const MAX_GATEWAYS = 4;

/** These begin with something that needs the internet, a gateway or a smart socket. */
const NEED_REACH: readonly AddingWay[] = ['panelCode', 'mesh', 'join'];

/** What is known of a device when its way in begins. */
export interface NewDevice {
  roomId?: string;
  /** Without one, a gateway takes whatever device comes by. */
  label?: Pick<DeviceCode, 'mac' | 'installCode'>;
  /** The usual one of its type when missing. */
  name?: string;
}

/** What the user came for: any device, as long as it has no type. */
export interface Wish extends Pick<NewDevice, 'roomId' | 'label'> {
  type?: string;
}

/** Whether the home can take a device, and the first page of its way in: the same for all who ask. */
@Injectable({ providedIn: 'root' })
export class AddingService {
  private readonly common = inject(CommonService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly onboarding = inject(GatewayService);
  private readonly ownership = inject(Ownership);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly updates = inject(GlobalUpdateService);
  private wish?: Wish & { homeId: string | null; isPossible(): boolean };

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => (this.wish = undefined));
  }

  /** When not, the user has heard why, and what comes first. */
  async admits(type: string, roomId?: string, label?: NewDevice['label']): Promise<boolean> {
    if (!(await this.isSure(type))) return false;
    const hubs = type === 'Gateway_COO' ? this.home.getDevicesOfType(type) : [];
    if (hubs.length) {
      this.offerReplacement(hubs, roomId);
      return false;
    }
    const refusal = this.refusalOf(type);
    if (refusal) this.toast.showErrorToast(refusal);
    if (refusal || !NEED_REACH.includes(addingWay(type))) return !refusal;
    return this.discover.canDeviceAdd(type, (first) =>
      this.startFirst(first, { type, roomId, label }),
    );
  }

  /** The gateway or the smart socket that this phone misses may have been added on another one. */
  async isSure(type: string): Promise<boolean> {
    const way = addingWay(type);
    const isNeeded =
      isPanelGateway(type) || ['hub', 'breaker'].includes(way) || NEED_REACH.includes(way);
    const isThere =
      way === 'mesh'
        ? this.home.getDevicesOfType('BlemeshGateway').length
        : this.home.getGatewayInfo();
    // Without the internet, the user hears of that first.
    if (!isNeeded || isThere || this.uiData.isInstaller() || this.discover.isOffline()) return true;
    return this.knowledge.ensure(this.navigator.here, 'things');
  }

  /** Begins with the gateway or the smart socket that the wished device needs. */
  startFirst(first: string, wish: Wish): void {
    this.remember(wish, () => this.home.getDevicesOfType(first).length > 0);
    this.start(first, { roomId: wish.roomId });
  }

  /** Something else must come first. The wish lasts until the user is back on a page that calls `goOn`. */
  remember(wish: Wish, isPossible: () => boolean): void {
    this.wish = { ...wish, homeId: this.home.getHomeId(), isPossible };
  }

  /** Leads on to the picker if what had to come first is there now. The picker's way back leads to `from`. */
  goOn(from: string, roomId?: string): void {
    const wish = this.possibleWish(from);
    if (!wish) return;
    this.home.addDeviceFromPage = from;
    this.navigator.navigateForward('/device/type', { roomId: roomId ?? wish.roomId });
  }

  /** For the picker, which goes on with it. */
  takeWish(): Wish | undefined {
    const wish = this.possibleWish('/device/type');
    this.wish = undefined;
    return wish;
  }

  /** A touch panel has no first page: the scan widget reads its code. */
  start(type: string, { roomId, label, name }: NewDevice = {}): void {
    const open = (page: string, params: PageParams) => this.navigator.navigateForward(page, params);
    const ways: Record<AddingWay, () => void> = {
      wifi: () => {
        const deviceName = this.texts.get(`device_type.${type}`);
        open('/manage/gateway-get-wlan', { roomId, type, deviceName });
      },
      lock: () => open('/device/type-lock', { roomId, type: 'lock' }),
      breaker: () => open('/device/type-lock', { roomId, type: 'ModBus' }),
      hub: () => open('/manage/gateway/network-type', { from: 'init' }),
      wiredHub: () => open('/device/search-oxa-gateway', { type, roomId }),
      panelCode: () => this.toast.showModuleErrorToast('member', 'invalid_qr_code'),
      mesh: () => open('/device/device-bind-tip', { roomId, type }),
      join: () => this.join(type, { roomId, label, name }),
    };
    this.onboarding.beginAdd();
    ways[addingWay(type)]();
  }

  /** Opens the page on which the main gateway lets it in. */
  join(type: string, { roomId, label, name }: NewDevice, modeBusModelId?: string): void {
    this.navigator.navigateForward('/device/bind', {
      deviceId: label?.mac,
      deviceName: name || this.defaultName(type),
      installCode: label?.installCode,
      roomId,
      type,
      gateway: 1,
      modeBusModelId,
    });
  }

  /** Empty for a type that has none. */
  defaultName(type: string): string {
    return this.texts.find(`device_default_name.${nameKeyOf(type)}`) ?? '';
  }

  /** The label is not that of the picked type: asks whether to go on. */
  confirmOtherType(confirmed: () => void, cancelled?: () => void): void {
    this.toast.showAlertDialog(
      'bind_device.type_confirm',
      '',
      { text: 'common.confirm', handler: confirmed },
      { text: 'common.cancel', handler: cancelled },
      false,
    );
  }

  /** A gateway on the wall takes only so many devices. */
  isFull(gateway: Pick<DeviceRecord, 'id'>): boolean {
    return this.uiData.getGatewayEquipments(gateway).length >= this.common.VeltaProEquipmentsLimit;
  }

  /** Back to where the adding began. */
  leave(roomId?: string): void {
    const from = this.home.addDeviceFromPage;
    if (from === '/myHome') this.navigator.navigateBack(from);
    else if (from === '/manage/room/detail') this.navigator.navigateBack(from, { roomId });
    else this.navigator.pop();
  }

  /** Who comes back without what had to come first, or leaves the page while it slides in, has given it up. */
  private possibleWish(page: string): Wish | undefined {
    const { wish } = this;
    const isAtHome = wish?.homeId === this.home.getHomeId();
    if (!isAtHome || !wish.isPossible() || !this.navigator.leadsTo(page)) this.wish = undefined;
    return this.wish;
  }

  /** Arming, timers and linkages are kept by one hub: a second one would stand outside of them. */
  private offerReplacement(hubs: readonly Readonly<DeviceRecord>[], roomId?: string): void {
    // Of several, the one that works stays.
    const { id: replaces } = hubs.find(({ alive }) => !alive) ?? hubs[0];
    const which = hubs.length > 1 ? ` ${replaces.slice(-4)}` : '';
    const begin = () => {
      this.toast.hideToast();
      // Deleted on another phone, it has left its place free.
      if (!this.home.getDeviceById(replaces)) return this.start('Gateway_COO', { roomId });
      const params = { from: 'replace_gateway', replaces };
      this.navigator.navigateForward('/manage/gateway/network-type', params);
    };
    const replace = () => {
      if (!this.ownership.isOwner()) return;
      this.toast.showWaitToast();
      this.updates.getThingShadowByHttp(begin, begin);
    };
    this.toast.showAlertDialog(
      'gateway.has_hub',
      'gateway.has_hub_tip',
      { text: this.texts.get('gateway_manage.replace_gateway') + which, handler: replace },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /** Why the home has no place for one more of the type, as a text of "errors". */
  refusalOf(type: string): string | undefined {
    const main = this.home.getGatewayInfo()?.type;
    if (isSpsDevice(type) || isSmartSocket(type)) {
      return this.home.isBleDeviceOverLimited() ? 'ble_gateway_over_limit' : undefined;
    }
    if (type === 'Gateway_COO') return isPanelGateway(main) ? 'diff_type_gateway' : undefined;
    if (!isPanelGateway(type)) return undefined;
    if (main === 'Gateway_COO') return 'diff_type_gateway';
    const isFull = this.home.getGateways().length >= MAX_GATEWAYS;
    return isFull ? 'touch_panel_gateway_max_num' : undefined;
  }
}
