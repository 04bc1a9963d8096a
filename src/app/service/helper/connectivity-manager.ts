import { inject, signal } from '@angular/core';
import type { ConnectionType } from '@capacitor/network';
import { environment } from '../../../environments/environment';
import { onResume } from '../../platform/app-life';
import { checkReachable, connectionType, onConnectionChange } from '../../platform/network';
import { isPhone } from '../../platform/phone';
import { wifi } from '../../platform/wifi';
import { isGatewayHotspot, isHotspot } from '../../utils/hotspot';
import { isRecord } from '../../utils/shape';
import { CloudClock } from '../api/cloud-clock';
import { BonjourService, type GatewayAnnouncement } from '../bonjour.service';
import { CmdService } from '../cmd/cmd.service';
import { CmdCustomEvent, CmdNetEvent, CmdShadowEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { GatewayService } from '../gateway.service';
import { HomeService } from '../home.service';
import { checkedDevice } from '../home/checked-device';
import { LogService } from '../log.service';
import { serialOf } from '../model/device';
import { NetStatus, type NetModel, type RoadTrouble } from '../model/net-status';
import type { ReplyEvent } from '../model/reply-event';
import { StorageService } from '../storage.service';
import { DialogWifiService } from '../wifi-dialog/dialog-wifi.service';
import { GlobalService } from './global.service';
import { MessageService } from './message.service';
import { Retries } from './retries';

const CHECK_MS = 30_000;
const SEARCH_MS = 30_000;
/** A phone without a network is given time to find one. */
const RESTART_MS = { online: 100, offline: 3_000 };
const HOTSPOT_MS = 1_000;
/** A road that takes longer to open is worth a word to the user, and a fresh attempt at the next check. */
const OPENING_MS = 5_000;
/** One that breaks sooner has not ended the trouble: the pauses go on growing. */
const STEADY_MS = 10_000;
/** A row of taps makes one check in this time. */
const URGE_MS = 1_000;
/** After so many refusals in a row, the phone's clock is under suspicion. */
const REFUSALS = 3;

/**
 * Decides by which road the app talks to the home: through the cloud whenever the internet answers,
 * else straight to the home's main gateway, if it is on the same network. A road that is lost is opened
 * again at once, then with growing pauses; the periodic check is the last resort.
 */
export class ConnectivityManager {
  protected readonly log = inject(LogService);
  protected readonly home = inject(HomeService);
  private readonly cmd = inject(CmdService);
  private readonly bus = inject(EventBusService);
  private readonly messages = inject(MessageService);
  private readonly storage = inject(StorageService);
  private readonly global = inject(GlobalService);
  private readonly clock = inject(CloudClock);
  private readonly bonjour = inject(BonjourService);
  private readonly onboarding = inject(GatewayService);
  private readonly lockSetup = inject(DialogWifiService);

  private homeId: string | null = null;
  private serialNo: string | null = null;
  private readonly gwOnline = signal(true);
  private gwIp: string | null = null;
  private netModel: NetModel = 'none';
  private readonly netState = signal<'online' | 'offline' | 'none'>('none');

  private isStopedDiscover = true;
  private subscriptions: (() => void)[] = [];
  private periodicCheck?: ReturnType<typeof setInterval>;
  private restart?: ReturnType<typeof setTimeout>;
  private searchEnd?: ReturnType<typeof setTimeout>;
  private bonjourWatching = false;
  private readonly retries = new Retries(() => void this.checkCurrentNetAvailable());
  private connectingSince = 0;
  private urgedAt = 0;
  private isChecking = false;
  private connection = connectionType();
  private steadying?: ReturnType<typeof setTimeout>;
  private patience?: ReturnType<typeof setTimeout>;
  private readonly isOverdue = signal(false);
  private readonly refusals = signal(0);
  /** Answers to earlier questions to the phone come too late to count. */
  private lastCheck = 0;
  private lastHotspotLink = 0;

  /** Starts for a home; without one, the home before stays. */
  init(homeId?: string): void {
    if (homeId) this.homeId = homeId;
    this.netModel = 'none';
    this.cancelSearch();
    if (!this.isStopedDiscover) return;

    this.isStopedDiscover = false;
    const onReport = (event: ReplyEvent) => this.onGetAccepted(event);
    this.subscriptions = [
      this.bus.subscribe(CmdNetEvent.Connecting, () => this.onConnecting()),
      this.bus.subscribe(CmdNetEvent.Connected, () => this.onConnected()),
      this.bus.subscribe(CmdNetEvent.Closed, () => this.onClosed()),
      this.bus.subscribe('no_road', () => this.urge()),
      onResume(() => this.isSettingUp() || void this.reconnect()),
      this.bus.subscribe(CmdShadowEvent.GetAccepted, onReport),
      this.bus.subscribe(CmdShadowEvent.UpdateAccepted, onReport),
      this.bus.subscribe(CmdCustomEvent.MqttGwConnected, () => this.setGwOnline(true)),
    ];
    this.connection = connectionType();
    if (isPhone()) {
      this.netState.set(connectionType() === 'none' ? 'offline' : 'online');
      this.subscriptions.push(onConnectionChange((type) => this.onNetworkChange(type)));
    }
    void this.startCheckNetwork();
  }

  /** Forgets the home and closes the transport. */
  stop(): void {
    this.isStopedDiscover = true;
    this.homeId = null;
    this.serialNo = null;
    this.lastCheck++;
    this.lastHotspotLink++;
    this.isChecking = false;
    this.retries.reset();
    this.endTrouble();
    clearTimeout(this.restart);
    this.clearCheckNetworkInterval();
    for (const end of this.subscriptions.splice(0)) end();
    this.cancelSearch();
    this.bonjour.unwatch();
    this.bonjourWatching = false;
    this.cmd.close();
  }

  /** Checks the internet now and every 30 s from now on, unless that runs already. */
  async startCheckNetwork(): Promise<void> {
    if (this.periodicCheck) return;
    this.periodicCheck = setInterval(() => void this.checkCurrentNetAvailable(), CHECK_MS);
    await this.checkCurrentNetAvailable();
  }

  clearCheckNetworkInterval(): void {
    clearInterval(this.periodicCheck);
    this.periodicCheck = undefined;
  }

  /** One check of the internet, with all that follows from it; 0 when it can't be reached. */
  async checkCurrentNetAvailable(onlineCB?: () => void, offlineCB?: () => void): Promise<0 | 1> {
    const check = ++this.lastCheck;
    this.isChecking = true;
    const answer = isPhone() ? await checkReachable(environment.netCheckUrl) : 1;
    if (check === this.lastCheck) {
      this.isChecking = false;
      this.onChecked(answer === 1);
      if (!answer) this.retry();
    }
    (answer ? onlineCB : offlineCB)?.();
    return answer;
  }

  /** Makes sure of the road now, without waiting for a pause to end; false without the internet. */
  async reconnect(): Promise<boolean> {
    this.retries.reset(1);
    // A gateway sends no sign of life, so that a dead link to it looks like a quiet one.
    if (this.netModel === 'wss') this.connectToNetwork(true);
    // At the same address, another network may have anybody.
    else if (this.netModel === 'ws') this.setStatus('none');
    return (await this.checkCurrentNetAvailable()) === 1;
  }

  /**
   * Why the home is out of reach, once that has lasted for some seconds. A broker names no reason: where the
   * cloud doesn't tell the time to sign with, the phone's is the likeliest.
   */
  getRoadTrouble(): RoadTrouble {
    if (!this.isOverdue()) return '';
    return this.refusals() >= REFUSALS && !this.clock.isKnown() ? 'clock' : 'no_road';
  }

  /** @param reconnect makes a fresh link also when the one in use is fine */
  connectToNetwork(reconnect = false): void {
    const model = this.netModel;
    const inUse = this.cmd.isConnected() || this.cmd.isConnecting();
    if (!reconnect && inUse && this.cmd.model() === model) return;
    // What closes at once is reported at once, and the report chooses "none".
    this.cmd.close();
    this.netModel = model;
    if (model === 'none') return;
    this.cmd.create(this.homeId, model, this.serialNo, this.gwIp);
    this.cmd.connect();
  }

  /** Links to the gateway whose hotspot the phone has joined; true when that link is up already. */
  connectAPMode(): boolean {
    if (this.cmd.model() === 'ws' && this.cmd.isConnected()) return true;
    const link = ++this.lastHotspotLink;
    setTimeout(() => void this.linkToHotspot(link), HOTSPOT_MS);
    return false;
  }

  /** Whoever answers on the hotspot need not be the home's gateway, and an iPhone stays there. */
  leaveAPMode(): void {
    this.lastHotspotLink++;
    if (this.cmd.model() !== 'ws') return;
    this.setStatus('none');
    void this.reconnect();
  }

  /** The home's main gateway; an empty one keeps the one before. */
  setGatewaySerialNo(serialNo?: string | null): void {
    if (serialNo) this.serialNo = serialNo;
    this.cmd.setSerialNo(this.serialNo);
  }

  setGwOnline(online: boolean): void {
    this.gwOnline.set(online);
  }

  getAppState(): { netModel: NetModel; netStatus: NetStatus } {
    return { netModel: this.cmd.model(), netStatus: this.cmd.status() };
  }

  /** The link to the gateway as the user sees it; empty when the gateway is lost. */
  getGwModel(): NetModel | '' {
    const { netModel, netStatus } = this.getAppState();
    const isThere = {
      [NetStatus.CONNECTED]: netModel !== 'mqtt' || this.gwOnline(),
      [NetStatus.CONNECTING]: true,
      [NetStatus.CLOSED]: this.netState() === 'online',
      [NetStatus.CLOSING]: false,
    };
    return isThere[netStatus] ? netModel : '';
  }

  isMqttConnected(): boolean {
    return this.cmd.model() === 'mqtt' && this.cmd.isConnected();
  }

  /** True until the first check has found the internet. */
  isOffline(): boolean {
    return this.global.isNetworkAvailable() !== true;
  }

  /** The user wants something of the home, and there is no road. */
  protected urge(): void {
    if (this.isStopedDiscover || this.isSettingUp() || this.isChecking) return;
    if (Math.abs(Date.now() - this.urgedAt) < URGE_MS) return;
    this.urgedAt = Date.now();
    this.retries.reset(1);
    void this.checkCurrentNetAvailable();
  }

  /** The pages that set up a gateway or a lock choose the road themselves. */
  private isSettingUp(): boolean {
    return this.onboarding.isAdding || this.lockSetup.isLockMode;
  }

  private retry(): void {
    if (!this.isStopedDiscover && !this.isSettingUp()) this.retries.next();
  }

  private onConnecting(): void {
    this.connectingSince = Date.now();
    clearTimeout(this.steadying);
    this.patience ??= setTimeout(() => this.isOverdue.set(true), OPENING_MS);
  }

  private onConnected(): void {
    this.retries.cancel();
    this.endTrouble();
    this.steadying = setTimeout(() => this.retries.reset(), STEADY_MS);
  }

  private onClosed(): void {
    const isLost = this.cmd.isLost();
    if (isLost) this.refusals.update((count) => (this.cmd.wasRefusedByBroker() ? count + 1 : 0));
    clearTimeout(this.steadying);
    this.setStatus('none');
    if (isLost) this.retry();
  }

  private endTrouble(): void {
    clearTimeout(this.steadying);
    clearTimeout(this.patience);
    this.patience = undefined;
    this.isOverdue.set(false);
    this.refusals.set(0);
  }

  private onNetworkChange(type: ConnectionType): void {
    const before = this.connection;
    this.connection = type;
    // A gateway's set-up takes the phone from network to network.
    if (this.onboarding.isAdding) return;
    this.messages.sendMessage({ source: 'app', action: 'network_change' });
    // A socket of the network before would swallow commands until its pings are missed.
    const hasMoved = type !== before && before !== 'unknown' && this.cmd.model() === 'mqtt';
    if ((hasMoved || type === 'none') && !this.isSettingUp()) this.cmd.close();
    this.retries.reset(1);
    this.clearCheckNetworkInterval();
    clearTimeout(this.restart);
    this.restart = setTimeout(
      () => void this.startCheckNetwork(),
      type === 'none' ? RESTART_MS.offline : RESTART_MS.online,
    );
  }

  private onChecked(reachable: boolean): void {
    this.netState.set(reachable ? 'online' : 'offline');
    if (!reachable) {
      this.global.setNetworkAvailable(false);
      this.checkLan();
      return;
    }
    this.checkMqtt();
    this.global.setNetworkAvailable(true);
  }

  private checkMqtt(): void {
    const isLinked = this.cmd.model() === 'ws' && this.cmd.status() !== NetStatus.CLOSED;
    if (isLinked && this.onboarding.holdsLink) return;
    const hangs = this.cmd.isConnecting() && Date.now() - this.connectingSince > OPENING_MS;
    if (hangs || this.cmd.isDead()) this.cmd.close();
    if (this.isMqttConnected()) return;
    if (!this.homeId && !this.serialNo) {
      const known = this.home.getHomeGateway();
      this.homeId = known?.homeId ?? null;
      this.serialNo = known?.serialNo ?? null;
    }
    if (this.homeId && this.storage.getLocalStorageItem('clientId')) {
      // A gateway that is found later must not take over from the cloud.
      this.cancelSearch();
      this.setStatus('mqtt');
    } else {
      this.checkLan();
    }
  }

  private checkLan(): void {
    if (this.lockSetup.isLockMode) return;
    if (!isPhone() || this.isStopedDiscover) {
      this.setStatus('none');
      return;
    }
    const { netModel, netStatus } = this.getAppState();
    if (netModel !== 'mqtt' && netStatus !== NetStatus.CLOSED) return;
    this.cmd.close();
    if (this.bonjourWatching) return;
    this.bonjourWatching = true;
    this.bonjour.watch((result) => {
      this.bonjourWatching = false;
      this.onLanWatchResult(result);
    });
    clearTimeout(this.searchEnd);
    this.searchEnd = setTimeout(() => this.cancelSearch(), SEARCH_MS);
  }

  private onLanWatchResult(result: GatewayAnnouncement | null): void {
    if (!result) {
      this.bonjour.unwatch();
      this.setStatus('none');
      return;
    }
    const { txtRecord, ipv4Addresses } = result.service;
    const ip = ipv4Addresses?.[0];
    if (result.action !== 'resolved' || !ip || !txtRecord?.['SN']) return;
    if (txtRecord['SN'] !== this.serialNo) return;
    this.gwIp = ip;
    this.bonjour.unwatch();
    if (txtRecord['wifi_mode'] === 'STA') this.setStatus('wss');
    else void this.linkWithoutWifi(ip);
  }

  /** Anybody can announce a gateway's serial number: only its own hotspot spares it the certificate. */
  private async linkWithoutWifi(ip: string): Promise<void> {
    const check = this.lastCheck;
    const isOnHotspot = async () =>
      isHotspot((await wifi.getConnectedSSID()).ssid) &&
      (await wifi.getRouterAddress()).address === ip;
    const model = (await isOnHotspot().catch(() => false)) ? 'ws' : 'wss';
    if (check === this.lastCheck) this.setStatus(model);
  }

  private cancelSearch(): void {
    if (!this.searchEnd) return;
    clearTimeout(this.searchEnd);
    this.searchEnd = undefined;
    this.bonjour.close();
    this.bonjourWatching = false;
  }

  private setStatus(model: NetModel): void {
    this.netModel = model;
    if (model === 'none') this.cmd.close();
    else this.connectToNetwork();
  }

  private async linkToHotspot(link: number): Promise<void> {
    if (!isPhone() || link !== this.lastHotspotLink) return;
    this.cmd.close();
    try {
      // At the home's own router, somebody else may answer. A phone that may not tell the name is believed.
      const isElsewhere = await wifi.getConnectedSSID().then(
        ({ ssid }) => !isGatewayHotspot(ssid),
        () => false,
      );
      if (isElsewhere) return;
      const { address } = await wifi.getRouterAddress();
      if (link !== this.lastHotspotLink) return;
      this.cmd.create(null, 'ws', null, address);
      this.cmd.connect();
    } catch (error) {
      this.log.error('ConnectivityManager connectAPMode', error);
    }
  }

  /** A gateway reports itself. */
  private onGetAccepted({ gateway: serialNo, data }: ReplyEvent): void {
    const reported = member(member(data, 'state'), 'reported');
    const gateway = member(reported, 'gateway');
    const told = (serialNo && member(gateway, serialNo)) || gateway;
    if (!told) return;
    const report = checkedDevice(told, (odd) =>
      this.log.warn('ConnectivityManager passes over', serialNo, odd),
    );
    const record = this.home.getGatewayInfo();
    const isMain = record ? !serialNo || serialNo === serialOf(record) : report.isMaster !== 0;
    if (!isMain) {
      this.messages.sendMessage({ source: 'app', action: 'gateway_update' });
      return;
    }
    if ('alive' in report) this.setGwOnline(report.alive === 1);
    if (!record) return;
    const { id, type = 'Gateway_COO' } = record;
    this.home.setGatewayInfo({ ...record, ...report, id, type });
    this.messages.sendMessage({ source: 'app', action: 'gateway_update', alive: this.gwOnline() });
  }
}

function member(value: unknown, name: string): Record<string, unknown> | undefined {
  const found = isRecord(value) ? value[name] : undefined;
  return isRecord(found) ? found : undefined;
}
