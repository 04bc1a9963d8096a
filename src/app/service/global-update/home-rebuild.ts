import { Injectable, inject } from '@angular/core';
import { toldRecords } from '../../utils/changed-list';
import { isRecord, text } from '../../utils/shape';
import { getDeviceIcon } from '../device/icons';
import { EventBusService } from '../event/event-bus.service';
import { CertificateHelperService } from '../helper/certificate-helper.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { HomeService } from '../home.service';
import { HUB_ID, setSubGateways } from '../home/devices';
import { HOME_MODEL } from '../home/home-model.token';
import { IntelligentService } from '../intelligent.service';
import { isSecurityAutomation, isTimer } from '../intelligent/editing-form';
import { isLightGroup } from '../intelligent/gateway-lists';
import { LogService } from '../log.service';
import type { DeviceRecord } from '../model/device';
import type { ThingEntry, ThingShadow } from '../model/home';
import type { GatewayAutomation, LinkageRecord } from '../model/scene';
import { SecurityService } from '../security.service';
import type { GatewayThing } from './checked-things';
import { mainGatewayOf } from './main-gateway';

/** A start fills the home several times in a row; the certificates are fetched with the first. */
const RENEWAL_MS = 60_000;

/** Fills the home anew with all that is known of its things. */
@Injectable({ providedIn: 'root' })
export class HomeRebuild {
  private readonly model = inject(HOME_MODEL);
  private readonly home = inject(HomeService);
  private readonly scenes = inject(IntelligentService);
  private readonly security = inject(SecurityService);
  private readonly connection = inject(DiscoverHelperService);
  private readonly certificates = inject(CertificateHelperService);
  private readonly log = inject(LogService);
  private homeId: string | null = null;
  private main?: string;
  private listedByMain: object = {};
  private isFresh = true;
  /** When each gateway's certificate was last asked for. */
  private readonly renewed = new Map<string, number>();

  constructor() {
    // The certificates go with the login.
    inject(EventBusService).subscribe('signed_out', () => this.renewed.clear());
  }

  /** @param isFresh the cloud has told this just now; else it is what the phone has kept */
  updateHomeInfo(things: ThingShadow, isFresh = true): void {
    this.isFresh = isFresh;
    const homeId = this.home.getHomeId();
    const known = this.home.getHomeGateway()?.serialNo;
    this.main = mainGatewayOf(things, known);
    this.listedByMain = (this.main && things[this.main].devices) || {};
    // They were another gateway's, and not every home has one that would replace them.
    const isOther = homeId !== this.homeId || (known && known !== this.main);
    if (isOther) this.scenes.clearGatewayLists();
    this.homeId = homeId;
    this.home.clearGatewayInfo();
    this.home.cleanHomeGateway();
    this.home.clearDeviceInfo();
    for (const [serialNo, thing] of Object.entries(things)) this.addThing(serialNo, thing);
  }

  private addThing(serialNo: string, thing: ThingEntry): void {
    const { gateway, lock, socket } = thing;
    if (gateway) {
      this.addGateway({ ...gateway, id: serialNo } as DeviceRecord, thing);
    } else if (lock) {
      this.home.addDevice({ id: serialNo, type: 'Lock', ...lock });
    }
    if (socket) this.home.addDevice({ ...socket, id: serialNo } as DeviceRecord);
    // What a smart socket hears lies one level deeper than the devices of other gateways.
    for (const [id, { reported }] of Object.entries(thing.devices ?? {})) {
      if (!isRecord(reported)) continue;
      const gateway = text(reported['gateway']) || serialNo;
      this.home.addDevice({ payload: { status: {} }, ...reported, id, gateway } as DeviceRecord);
    }
  }

  private addGateway(gateway: DeviceRecord, thing: ThingEntry): void {
    switch (gateway.type as GatewayThing) {
      case 'BlemeshGateway':
        return this.home.addDevice(gateway);
      case 'TouchPanelGateway':
      case 'SwitchGateway':
        return this.addPanel(gateway, thing);
      case 'HalvoGateway_KQ4':
        return this.addWiredGateway(gateway, thing);
      case 'Gateway':
        return this.addHub(gateway, thing);
    }
  }

  private addHub(hub: DeviceRecord, thing: ThingEntry): void {
    const devices = toldRecords<DeviceRecord>(thing.devices);
    const own = devices.find(({ type }) => type === 'Gateway_COO');
    const isMain = this.main === hub.id;
    if (isMain) {
      this.setMainGateway(hub, own);
    } else if (thing.devices) {
      const { version } = own ?? {};
      this.home.addGateways({ ...hub, version, type: 'Gateway_COO', gateway: hub.id });
    }
    if (thing.subgateway) setSubGateways(this.model, thing.subgateway, hub.id);
    // The main gateway's own entry completes its record. What it lists has left the other hubs.
    const isOwn = (device: DeviceRecord) => device !== own && !(device.id in this.listedByMain);
    this.addDevices(isMain ? devices : devices.filter(isOwn), hub.id);
    if (!this.keepsLists(hub)) return;
    this.takeAutomations(thing);
    this.takeLinkages(thing);
  }

  private addPanel(panel: DeviceRecord, thing: ThingEntry): void {
    const devices = toldRecords<DeviceRecord>(thing.devices);
    const isMaster = panel.isMaster === 1;
    // A master is there once it has told its devices.
    if (!isMaster || thing.devices) this.addWithLights(panel);
    if (this.main === panel.id) {
      this.setMainGateway(
        panel,
        devices.find(({ id }) => id === panel.id),
      );
    }
    if (this.keepsLists(panel)) {
      this.takeLinkages(thing);
      if (thing.automation) this.takeTimers(toldRecords<GatewayAutomation>(thing.automation));
    }
    this.addDevices(devices, panel.id);
  }

  /** Timers, linkages and the arming are the main gateway's, or the master's that is on its way to be it. */
  private keepsLists({ id, isMaster }: DeviceRecord): boolean {
    return this.main ? this.main === id : isMaster !== 0;
  }

  /** A touch panel switches two lights of its own, which share its id. */
  private addWithLights(panel: DeviceRecord): void {
    if (this.model.gateways.some(({ id }) => id === panel.id)) return;
    this.home.addGateways(panel);
    this.home.addDevice({ ...panel, type: 'VeltaSwitch_2gang', gateway: panel.id });
  }

  private addWiredGateway(gateway: DeviceRecord, thing: ThingEntry): void {
    for (const device of toldRecords<DeviceRecord>(thing.devices)) {
      this.home.addDevice({ ...device, gateway: gateway.id });
    }
    this.home.addGateways(gateway);
    if (this.main === gateway.id) this.setMainGateway(gateway);
  }

  private addDevices(devices: DeviceRecord[], gateway: string): void {
    for (const device of devices) {
      if (device.id === HUB_ID) continue;
      this.home.addDevice({ ...device, icon: getDeviceIcon(device), gateway });
    }
  }

  /** @param own how the gateway lists itself among its devices */
  private setMainGateway(gateway: DeviceRecord, own?: DeviceRecord): void {
    const { id, alive } = gateway;
    const { version = {}, type = gateway.type } = own ?? {};
    this.home.setGatewayInfo({ ...gateway, version, type });
    this.connection.setGatewaySerialNo(id);
    this.home.setHomeGateway(this.homeId!, id);
    if (alive === 0 || alive === 1) this.connection.setGwOnline(alive === 1);
    this.renewCertificate(id);
  }

  private renewCertificate(gateway: string): void {
    const now = Date.now();
    if (now - (this.renewed.get(gateway) ?? 0) < RENEWAL_MS) return;
    this.renewed.set(gateway, now);
    this.certificates.loadCertificate(gateway, true, (isThere) => {
      this.log.log('HomeRebuild loadCertificate', gateway, isThere);
      if (!isThere) this.renewed.delete(gateway);
    });
  }

  private takeAutomations({ automation }: ThingEntry): void {
    if (!automation) return;
    const automations = toldRecords<GatewayAutomation>(automation);
    const security = automations.filter(isSecurityAutomation);
    this.security.takeAutomation(security[0] ?? {}, this.isFresh);
    if (security.length) {
      this.security.setSecurityRange(this.security.formatSecurityRange(security[0].range));
    }
    this.scenes.setSecurityAuto(security);
    this.takeTimers(automations);
  }

  private takeTimers(automations: GatewayAutomation[]): void {
    this.scenes.setDeviceTimerAuto(automations.filter(isTimer));
  }

  private takeLinkages({ linkage }: ThingEntry): void {
    const linkages = toldRecords<LinkageRecord>(linkage);
    this.scenes.setLinkageList(linkages.filter((entry) => !isLightGroup(entry)));
    this.scenes.setLightGroupList(linkages.filter(isLightGroup));
  }
}
