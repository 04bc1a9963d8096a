import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../custom-toast.service';
import { panelOfCard, typeToRoute } from '../device/panel-routes';
import { isWifiDevice } from '../device/type-lists';
import { UIDataService } from '../helper/ui-data.service';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { DEVICES, HomeKnowledge } from '../home/home-knowledge';
import { LaunchTarget, type QuickStartInfo } from '../home/launch-target';
import { NavigatorService } from './navigator.service';
import { WayOut } from './way-out';

/** What a link opens that names no device, by its type. */
const LINKED_PAGES: Readonly<Record<string, string | undefined>> = {
  log: '/security/alarm-log',
  setting: '/userCenter/widgets',
};

/** They take the user to his other home at once, whatever he was doing here. */
const ALARMS = ['log', 'sps_overload'];

/** Of a switch gateway. */
const LIGHTS = 'device/switch-1gang';

/** The home knows where a device leads, whatever the link calls it. */
export const hasPage = ({ type, deviceId }: QuickStartInfo) => !!deviceId || type in LINKED_PAGES;
export const namesDevice = ({ type }: QuickStartInfo) => !(type in LINKED_PAGES);

/** Opens the page that a link or a notice names. */
@Injectable({ providedIn: 'root' })
export class LinkedPanel {
  private readonly bus = inject(EventBusService);
  private readonly uiData = inject(UIDataService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly launch = inject(LaunchTarget);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly wayOut = inject(WayOut);

  /**
   * Opens the waiting target in the running app. That of another home goes by way of the welcome page, and
   * so does any while an installer is at work, as panels then don't see the home's devices.
   */
  follow(): void {
    this.wayOut.follow(() => this.openWaiting());
  }

  private openWaiting(): void {
    // Of two in the same instant, the first has opened the later one's.
    if (!this.launch.fromQuickStart) return;
    // The home is about to change: the welcome page takes the target with it.
    if (this.navigator.leadsTo('/welcome')) return;
    const target = this.launch.fromQSInfo;
    const isOwnHome = this.home.isOwnHome(target.homeId);
    const isOpen = isOwnHome && target.homeId === this.home.getHomeId();
    if (!isOpen || !this.uiData.isNormalMode()) {
      const go = () => {
        this.launch.ask(target);
        this.navigator.navigateRoot('/welcome', { homeId: target.homeId });
      };
      // Anybody can make a link that names some home.
      if (isOwnHome && ALARMS.includes(target.type)) return go();
      // Who stays to save something has forgotten the link by the next start.
      this.launch.clearFromQSInfo();
      return this.wayOut.leave(go);
    }
    this.launch.clearFromQSInfo();
    if (hasPage(target) && !this.open(target)) void this.openOnceKnown(target);
  }

  /** Another phone may have added the device since this one has heard of the home. */
  private async openOnceKnown(target: QuickStartInfo): Promise<void> {
    const isThere = () => !!this.home.getDeviceById(target.deviceId);
    if (isThere() || !(await this.knowledge.ensure(this.navigator.here, ...DEVICES))) return;
    if (isThere()) return void this.open(target);
    const words = this.home.wordsForMissing(target.deviceId);
    this.toast.showAlertDialog(words, undefined, { text: 'confirm' });
  }

  /** False when the home doesn't have the device, or not yet. */
  open(target: QuickStartInfo, from = 'welcome'): boolean {
    const { type, route, deviceId } = target;
    const page = LINKED_PAGES[type];
    if (page) this.navigator.navigateForward(page);
    else if (type !== 'sps_overload') return this.openPanel(target, from);
    else {
      const isStart = this.navigator.isActive('/welcome');
      this.navigator.navigateForward(route, { id: deviceId, ...(isStart && { from }) });
    }
    return true;
  }

  private openPanel(target: QuickStartInfo, from: string): boolean {
    const { type, deviceId, irDeviceId, switchIndex } = target;
    const device = this.home.getDeviceById(deviceId);
    if (!device) return false;
    const { brandName } = device;
    const data = { from, deviceId, brandName, irDeviceId, switchIndex };
    if (!isWifiDevice(device.type)) {
      const route = this.panelOf(target);
      if (route) this.navigator.navigateForward(route, data);
      else this.navigator.navigateForward('/manage/equip/detail', { id: deviceId, from });
      return true;
    }
    // Nobody reaches a lock past the question for its second password, which is asked over the home.
    // Who asks it is loaded after the first page.
    if (!this.bus.hasReceiver('lock_panel_clicked')) return false;
    if (this.navigator.isActive('/welcome')) this.navigator.navigateRoot('/myHome');
    const path = type === 'lock_event' ? target.route : '/device/lock';
    this.bus.publish('lock_panel_clicked', { from: 'link', data: { ...data, path } });
    return true;
  }

  /** The home says what a device is. A link only chooses among its parts and lights. */
  private panelOf({ deviceId, route, switchIndex }: QuickStartInfo): string | undefined {
    const types = this.home.getDevices().flatMap(({ id, type }) => (id === deviceId ? type : []));
    const isPart = types.some((type) => typeToRoute(type) === route);
    const isLight = types.includes('SwitchGateway') && !!switchIndex && route === LIGHTS;
    if (isPart || isLight) return route;
    const own = panelOfCard(types[0]);
    return own && `/device/${own}`;
  }
}
