import { Injectable, inject } from '@angular/core';
import { isRecord } from '../../utils/shape';
import { CmdApiService } from '../cmd/cmd-api.service';
import { type QueryReply, listedIn } from '../cmd/query-reply';
import { EngmodeService } from '../engmode.service';
import { GATEWAY_LISTS } from '../engmode/trial-home';
import { CmdCustomEvent, CmdGatewayEvent, CmdMgrEvent, CmdShadowEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { GatewayService } from '../gateway.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { UIDataService } from '../helper/ui-data.service';
import { HomeKnowledge } from '../home/home-knowledge';
import { HomeService } from '../home.service';
import { IntelligentService } from '../intelligent.service';
import { serialOf } from '../model/device';
import { type ReplyEvent, reportedIn } from '../model/reply-event';
import { NewerReports } from './newer-reports';

/** Hands each report of the home to those who keep what it tells. */
@Injectable({ providedIn: 'root' })
export class LiveReports {
  private readonly bus = inject(EventBusService);
  private readonly onboarding = inject(GatewayService);
  private readonly cmd = inject(CmdApiService);
  private readonly home = inject(HomeService);
  private readonly scenes = inject(IntelligentService);
  private readonly engmode = inject(EngmodeService);
  private readonly uiData = inject(UIDataService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly newer = inject(NewerReports);
  private readonly connection = inject(DiscoverHelperService);
  private isListening = false;

  /** The home is up to date before those who start to listen later, such as the connectivity manager. */
  init(): void {
    if (this.isListening) return;
    this.isListening = true;
    const { bus } = this;
    bus.subscribe<ReplyEvent>(CmdGatewayEvent.InfoRsp, (event) => this.onGatewayInfo(event));
    bus.subscribe<ReplyEvent>(CmdShadowEvent.UpdateAccepted, (event) => this.onThingShadow(event));
    const { SceneReport, AutomationReport, LinkageReport, DeviceReport, RoomReport } = CmdMgrEvent;
    for (const topic of [SceneReport, AutomationReport, LinkageReport]) {
      bus.subscribe<ReplyEvent>(topic, (event) => this.onSceneReport(event));
    }
    bus.subscribe<ReplyEvent>(DeviceReport, (event) => this.onDeviceReport(event));
    bus.subscribe<ReplyEvent>(RoomReport, ({ data }) => this.engmode.updateRooms(data['data']));
    for (const kind of GATEWAY_LISTS) {
      bus.subscribe(`${kind}/query/rsp`, (event: ReplyEvent<QueryReply>) => {
        if (event.data.error !== 0) return;
        const told = listedIn(kind, event.data);
        this.engmode.takeList(kind, told);
        if (!this.isFromMain(event) || this.onboarding.holdsLink) return;
        if (kind === 'automation' || kind === 'linkage') this.scenes.takeGatewayList(kind, told);
      });
    }
    bus.subscribe(CmdCustomEvent.MqttConnected, () => this.knowledge.reload());
    for (const connected of [CmdCustomEvent.WssConnected, CmdCustomEvent.WsConnected] as const) {
      bus.subscribe(connected, () => this.onLocalConnected());
    }
  }

  private onThingShadow(event: ReplyEvent): void {
    this.newer.note(event, (again) => {
      this.restoreMainGateway(again);
      this.followShadow(again);
    });
    this.engmode.updateThingShadow(event);
    this.followShadow(event);
  }

  private followShadow(event: ReplyEvent): void {
    if (this.isFromMain(event)) this.scenes.saveShadowUpdateData(event);
    // Last, since it writes into the report of a touch panel.
    this.home.saveShadowUpdateDevice(event);
  }

  /** When it came, the connectivity manager took this part of the report. */
  private restoreMainGateway({ gateway: serialNo, data }: ReplyEvent): void {
    const main = this.home.getGatewayInfo();
    const { gateway } = reportedIn(data);
    const alive = isRecord(gateway) ? gateway['alive'] : undefined;
    if (!main || main.id !== serialNo || (alive !== 0 && alive !== 1)) return;
    this.home.setGatewayInfo({ ...main, alive });
    this.connection.setGwOnline(alive === 1);
  }

  private onDeviceReport(event: ReplyEvent): void {
    const follow = (report: ReplyEvent) =>
      this.home.saveShadowUpdateDevice(report, 'wss', this.uiData.isInstaller());
    this.newer.note(event, follow);
    this.engmode.updateDevices(event.data['data']);
    follow(event);
  }

  /** An installer's lists follow the gateway near by only; `topic` is a local link's. */
  private onSceneReport(event: ReplyEvent): void {
    const isFromMain = this.isFromMain(event);
    this.newer.note(event, (again) => isFromMain && this.scenes.saveShadowUpdateData(again, 'wss'));
    const told = event.data['data'];
    if (event.topic === CmdMgrEvent.SceneReport) this.engmode.updateScenes(told);
    if (event.topic === CmdMgrEvent.AutomationReport) this.engmode.updateAutomations(told);
    if (event.topic === CmdMgrEvent.LinkageReport) this.engmode.updateLinkages(told);
    if (isFromMain) this.scenes.saveShadowUpdateData(event, 'wss');
  }

  /** Other gateways keep lists, too, with the same numbers. On a local link nobody else speaks. */
  private isFromMain({ gateway }: Pick<ReplyEvent, 'gateway'>): boolean {
    const main = serialOf(this.home.getGatewayInfo());
    return !gateway || !main || gateway === main;
  }

  private onGatewayInfo({ data }: ReplyEvent<{ data?: { sn?: string; ver?: string } }>): void {
    const { sn, ver } = data.data ?? {};
    if (!sn) return;
    this.engmode.setGatewayInfo({ sn, ver });
    // One that is being set up is not the home's yet.
    if (this.home.getGatewayInfo() && !this.onboarding.holdsLink) {
      this.home.setGatewayInfo({ sn, ver, type: 'Gateway_COO', alive: 1 });
    }
  }

  /** A gateway without the internet has lost the time. One that is being set up has yet to say who it is. */
  private onLocalConnected(): void {
    if (!this.onboarding.holdsLink) this.cmd.updateUTC(Math.round(Date.now() / 1000));
    this.cmd.gatewayInfo();
    // How the home is armed, which nobody else can tell now.
    this.cmd.queryAutomation();
  }
}
