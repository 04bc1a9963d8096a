import { Injectable, inject } from '@angular/core';
import { parseJson } from '../utils/parse-json';
import { HttpApiService } from './api/http-api.service';
import { EventBusService } from './event/event-bus.service';
import { HomeService } from './home.service';
import { DEVICES, HomeKnowledge, type Part } from './home/home-knowledge';
import { supportLinkage } from './intelligent/catalogue';
import { getValidTimeScope } from './intelligent/clock-time';
import { CloudLists, type OnFail } from './intelligent/cloud-lists';
import * as form from './intelligent/editing-form';
import { EditingState } from './intelligent/editing-state';
import { GatewayLists } from './intelligent/gateway-lists';
import { type Recommendation, readRecommendations } from './intelligent/recommendations';
import { engModeTemplates, sceneTemplates } from './intelligent/scene-templates';
import { getAutoActions } from './intelligent/stored-form';
import { type Meant, Surroundings } from './intelligent/stored-steps';
import { serialOf } from './model/device';
import type { ReplyEvent } from './model/reply-event';
import type {
  AutomationSaveForm,
  EditingScene,
  GatewayAutomation,
  LinkageRecord,
  SceneSaveForm,
  SecurityAutomation,
} from './model/scene';
import type { TemplateScene } from './model/template';
import { SecurityService } from './security.service';
import { StorageService } from './storage.service';
import { TextService } from './text.service';
import type { Sent } from './writes/records';

/** The lists that have to be known before what a step is about is called gone. An empty range counts as that. */
const TOLD_WITH: Readonly<Record<Meant, readonly Part[]>> = {
  device: DEVICES,
  scene: ['scenes'],
  range: ['security', ...DEVICES],
};

/**
 * The scenes, automations, linkages and light groups of the home, and the one that is being edited.
 * The lists are read from signals: a `computed` that reads one follows it. See docs/scenes.md.
 */
@Injectable({ providedIn: 'root' })
export class IntelligentService extends EditingState {
  private readonly api = inject(HttpApiService);
  private readonly cloud = inject(CloudLists);
  private readonly gateway = inject(GatewayLists);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly security = inject(SecurityService);
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TextService);
  /** Scenes are edited for a template, in the form that gateways keep. */
  isEngMode = false;

  constructor() {
    super();
    inject(EventBusService).subscribe('signed_out', () => {
      this.cloud.clear();
      this.clearGatewayLists();
      this.cleanScene();
    });
  }

  // What the cloud keeps.

  getSceneListFromCloud(
    homeId: string | null,
    onDone?: (isFresh: boolean) => void,
    onFail?: OnFail,
  ): void {
    this.cloud.load(homeId, onDone, onFail);
  }

  /** The manual scenes, with the names that their devices bear now. */
  getSceneList(): EditingScene[] {
    const around = this.surroundings();
    return this.cloud.scenes().map((scene) => form.formatScene(scene, around));
  }

  /** The edited record, with what has become known since of the things that it is about. Live. */
  readAgain = <Scene extends EditingScene>(scene: Scene): Scene =>
    form.readAgain(scene, () => this.surroundings());

  /** @param id the number by which gateways and switches know the scene */
  getSceneByReportId(id: number | string): EditingScene | undefined {
    const scene = this.cloud.scenes().find(({ reportId }) => reportId && reportId === Number(id));
    return scene && form.formatScene(scene, this.surroundings());
  }

  /** The manual scenes as the cloud keeps them, to change one action and leave the others alone. */
  getStoredScenes = () => this.cloud.scenes();

  /** @param isAll false leaves out the timers */
  getAutoList(isAll = true, includeSecurity = false): EditingScene[] {
    const { securityAutos, timers } = this.gateway;
    const stored = [...this.cloud.automations(), ...securityAutos, ...timers];
    return form.formatAutomations(stored, this.surroundings(), isAll, includeSecurity);
  }

  /** Reads them anew; false when the cloud can't tell them just now. */
  renewScenes = (): Promise<boolean> => this.cloud.renew(this.home.getHomeId());

  addScene = ({ icon, name, lists }: SceneSaveForm): Sent =>
    this.api.createScene(1, icon, this.homeId, name, lists, 'scene');

  editScene = ({ icon, id, name, lists }: SceneSaveForm): Sent =>
    this.api.editScene(1, icon, this.homeId, id, name, lists, 'scene');

  /** For a scene that has only gained or lost its arming. */
  editSecurityScene = ({ id, name, icon, lists }: SceneSaveForm): Sent =>
    this.api.editSecurityScene(1, icon, this.homeId, id, name, lists, 'scene', 'securityOnly');

  /** What is saved is switched on. */
  addAuto = (auto: AutomationSaveForm): Sent =>
    this.api.createScene(1, auto.icon, this.homeId, ...this.cloudFields(auto));

  editAuto = (auto: AutomationSaveForm, enable = 1): Sent =>
    this.api.editScene(enable, auto.icon, this.homeId, auto.id, ...this.cloudFields(auto));

  /** A manual scene or an automation, by its id. */
  deleteScene = (id: string): Sent => this.api.deleteScene(this.homeId, id);

  // What the gateway keeps.

  /** A copy; its `enable` is 0 disarmed, 1 armed, 2 in alarm. */
  getSecurityAutomation(): SecurityAutomation | undefined {
    const automation = this.gateway.securityAutos.find(form.isSecurityAutomation);
    return automation && form.securityAutomation(automation);
  }

  getLinkageList(): LinkageRecord[] {
    return structuredClone([...this.gateway.linkages]);
  }

  getLightGroupList(): LinkageRecord[] {
    return structuredClone([...this.gateway.lightGroups]);
  }

  setSecurityAuto(list: readonly GatewayAutomation[] = []): void {
    this.gateway.securityAutos = list;
  }

  setDeviceTimerAuto(list: readonly GatewayAutomation[] = []): void {
    this.gateway.timers = list;
  }

  setLinkageList(list: readonly LinkageRecord[] = []): void {
    this.gateway.linkages = list;
  }

  setLightGroupList(list: readonly LinkageRecord[] = []): void {
    this.gateway.lightGroups = list;
  }

  /** @param netType "mqtt" for an update of the cloud's shadow, "wss" for a gateway's own report */
  saveShadowUpdateData(event: ReplyEvent, netType: 'mqtt' | 'wss' = 'mqtt'): void {
    this.gateway.follow(event, netType);
  }

  /** What the main gateway answers when it is asked for its list. */
  takeGatewayList(kind: 'automation' | 'linkage', told: unknown): void {
    this.gateway.takeList(kind, told);
  }

  /** Forgets the arming, timers, linkages and light groups. */
  clearGatewayLists(): void {
    this.gateway.clear();
  }

  supportLinkage(): boolean {
    return supportLinkage(this.home.getGateways(), this.home.getGatewayInfo()?.ver);
  }

  // To begin with.

  /** Not those whose name the home has taken already, so none before it has told its own. */
  getSceneTemplate(): EditingScene[] {
    if (!this.cloud.told.at(this.homeId)) return [];
    const taken = this.cloud.scenes().map(({ name }) => name);
    return sceneTemplates(this.texts.table('scene_template'), taken);
  }

  getEngModeTemplate(): TemplateScene[] {
    return engModeTemplates(this.texts.table('scene_template'));
  }

  /** The recommendations that were downloaded last. */
  getRecommends(): Recommendation[] {
    return readRecommendations(parseJson(this.storage.getLocalStorageItem('recommends'))) ?? [];
  }

  setRecommends(list: readonly Recommendation[] = []): void {
    this.storage.setLocalStorageItem('recommends', JSON.stringify(list));
  }

  // Starting anew.

  /** A template starts with nothing in the editor. */
  setIsEngMode(isEngMode: boolean): void {
    this.isEngMode = isEngMode;
    if (isEngMode) this.cleanScene();
  }

  /** @param deep also forgets the scenes, linkages and light groups */
  override cleanScene(deep = false): void {
    super.cleanScene();
    if (!deep) return;
    this.cloud.forgetScenes();
    this.setLinkageList();
    this.setLightGroupList();
  }

  private get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  private surroundings(): Surroundings {
    const { home, security, cloud, isEngMode, isGone } = this;
    return new Surroundings(home.getRoster(), security, cloud.scenes(), isEngMode, isGone);
  }

  private readonly isGone = (id: string, kind: Meant): boolean =>
    this.knowledge.isGone(id, ...TOLD_WITH[kind]);

  private cloudFields({ id, name, action, validTime, logic, trigger }: AutomationSaveForm) {
    const gateway = this.home.getGatewayInfo();
    const actions = getAutoActions(action, gateway?.sn || serialOf(gateway) || '');
    const stored = this.cloud.automations().find((automation) => automation.id === id);
    const period = form.keptValidTime(stored?.validTime, validTime) ?? getValidTimeScope(validTime);
    return [name, actions, 'auto', period, logic, trigger] as const;
  }
}
