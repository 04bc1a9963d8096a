import { Injectable, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Reply } from './api/areas/cloud';
import { HttpApiService } from './api/http-api.service';
import { getDeviceType } from './device/type-lists';
import { KeptTemplates, type TemplateList } from './engmode/kept-templates';
import {
  isBatteryDevice,
  scanCodeCompleted,
  uniqueElements,
  uniqueElementsBy,
} from './engmode/template-devices';
import { reconfigStoreTplData, reconfigTplData } from './engmode/template-format';
import { type GatewayList, TrialHome } from './engmode/trial-home';
import { WizardDraft, type WizardSnapshot } from './engmode/wizard-draft';
import { WorkingTemplate, templateFloors } from './engmode/working-template';
import { EventBusService } from './event/event-bus.service';
import { type AppMessage, MessageService } from './helper/message.service';
import { formatAutomations, formatScene } from './intelligent/editing-form';
import { Surroundings } from './intelligent/stored-steps';
import { LogService } from './log.service';
import type { DeviceRecord } from './model/device';
import type { RoomRecord } from './model/home';
import type { DeviceBinding, GatewayBinding, TemplateSetup } from './model/installation';
import { type ReplyEvent, reportedIn } from './model/reply-event';
import { isFresh } from './model/result';
import type { EditingScene, GatewayAutomation, GatewayScene, LinkageRecord } from './model/scene';
import type {
  HouseTemplate,
  TemplateContent,
  TemplateDevice,
  TemplateFloor,
} from './model/template';
import { SecurityService } from './security.service';
import { StorageService } from './storage.service';
import { TextService } from './text.service';

/** The gateway that an installer works with. */
export interface InstalledGateway {
  id?: string;
  sn?: string;
  ver?: string;
}

/** What the cloud was sent to make a scene or an automation of a template. */
interface MadeScene {
  icon?: string;
  homeId: string;
  sceneName: string;
  sceneType: string;
  action: unknown;
  validTime?: unknown;
  logic?: string;
  trigger?: unknown;
}

const answer = <T>(reply: Reply<T>) => firstValueFrom(reply, { defaultValue: null });

/**
 * The installer's modes: building a template of a home, installing it, and trying what was installed.
 * Its topics lie in `engmode/`.
 */
@Injectable({ providedIn: 'root' })
export class EngmodeService extends WorkingTemplate {
  private readonly api = inject(HttpApiService);
  private readonly log = inject(LogService);
  private readonly messages = inject(MessageService);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);
  private readonly draft = new WizardDraft(this);
  private readonly kept = new KeptTemplates(inject(StorageService), this);
  private readonly home = signal(this.newHome());
  private readonly gatewayInfo = signal<InstalledGateway>({});
  private readonly inEngMode = signal(false);
  private readonly isTrial = signal(false);

  /** The wizard's last step replaces the template `temId`, and adds none. */
  onEditTpl = false;
  temId?: string;
  /** The template that is being installed: the next home is made from it. */
  tplId?: string;
  patchInstall = false;
  /** Its home is there: a new gateway is bound as one of the template's. */
  inUnFinishProgress = false;
  currSetupId = '';
  installingGateway?: TemplateDevice;
  unfinishedTplList: TemplateSetup[] = [];
  /** The room whose tab the page of the trial shows when it is opened again. */
  trialModeRoomIndex = 0;
  /** The trial was opened from the installer's page of gateways, or from his page of results. */
  gatewayTrial = false;
  completeTrial = false;

  constructor() {
    super();
    const bus = inject(EventBusService);
    bus.subscribe('home_changed', () => this.forgetHome());
    bus.subscribe('signed_out', () => this.forgetInstaller());
  }

  // The modes.

  checkIfInEngMode = () => this.inEngMode();
  setInEngmode = () => this.inEngMode.set(true);
  clearInEngmode = () => this.inEngMode.set(false);
  getIsTrial = () => this.isTrial();
  setIsTrial = (isTrial: boolean) => this.isTrial.set(isTrial);
  getGatewayTrialFlag = () => this.gatewayTrial;
  setGatewayTrialFlag = (isOn: boolean) => void (this.gatewayTrial = isOn);
  getCompleteTrialFlag = () => this.completeTrial;
  setCompleteTrialFlag = (isOn: boolean) => void (this.completeTrial = isOn);
  getPatchInstallFlag = () => this.patchInstall;
  setPatchInstallFlag = (isOn: boolean) => void (this.patchInstall = isOn);
  getOnUpload = () => this.onEditTpl;
  setOnUpload = (isOn: boolean) => void (this.onEditTpl = isOn);
  getTemId = () => this.temId;
  setTemId = (id?: string | null) => void (this.temId = id ?? undefined);
  setTplId = (id: string) => void (this.tplId = id);
  setSetupId = (id: string) => void (this.currSetupId = id);
  getTrialModeRoomIndex = () => this.trialModeRoomIndex;
  setTrialModeRoomIndex = (index: number) => void (this.trialModeRoomIndex = index);

  // The working template.

  uniqueElements = uniqueElements;
  uniqueElementsBy = uniqueElementsBy;
  isBatteryDevice = isBatteryDevice;
  scanCodeCompleted = scanCodeCompleted;
  reconfigTplData = reconfigTplData;
  reconfigStoreTplData = reconfigStoreTplData;

  getFloorList(): readonly string[] {
    return this.texts.list('add_room.floors');
  }

  override getConstructedRooms(): TemplateFloor[] {
    if (!this.isTrial()) return super.getConstructedRooms();
    const rooms = this.getRooms().map((room) => ({ ...room, fullName: room.name }));
    return templateFloors(this.getFloorList(), rooms);
  }

  /** The key of the error, when another scene or automation bears the name. */
  checkDuplicateScenesName(name: string, id?: string, isTrial = false): 'scene_name_repeat' | '' {
    const all = isTrial
      ? [...this.home().automations, ...this.home().scenes]
      : [...this.toInstallScenes, ...this.toInstallAutoList];
    return all.some((other) => other.id !== id && other.name === name) ? 'scene_name_repeat' : '';
  }

  /** No template is being worked on. A draft stays on the phone as it was last. */
  closeTemplate(): void {
    this.draft.letGo();
    this.onEditTpl = false;
    this.temId = undefined;
    this.setToInstallAllData();
  }

  // The wizard's draft.

  /** The wizard is at this step: from now on the phone keeps each change of the working template. */
  saveTmpData = (path: string) => this.draft.follow(path, this.onEditTpl ? this.temId : undefined);
  /** For when the app is left: it may not run again. */
  writeTmpData = () => this.draft.write();
  getTmpData = () => this.draft.read();
  retargetTmpData = (temId: string, change: Partial<WizardSnapshot>) =>
    this.draft.retarget(temId, change);
  /** The draft is in the cloud, or not wanted any more. */
  clearTmpData = (userId?: string | null) => this.draft.clear(userId);

  /** Makes the draft the working template again. */
  restoreToInstallData(): void {
    const draft = this.draft.restore();
    if (!draft) return;
    this.onEditTpl = !!draft.temId;
    this.temId = draft.temId;
  }

  // Templates in the cloud. No call fails: null is no answer, and a read may be a kept one.

  getAllTplList = () => answer(this.api.getAllTplData());
  getTplData = (temId: string) => answer(this.api.getTplData(temId));
  addSharedTpl = (temId: string) => answer(this.api.getShareTpl(temId));
  delTpl = (temId: string) => answer(this.api.deleteTpl(temId));
  uploadTpl = (name: string, content: TemplateContent) =>
    answer(this.api.uploadTplData(name, content));
  configTpl = (temId: string, name: string, content?: TemplateContent) =>
    answer(this.api.configTemplate(temId, name, content));
  getTemplates = () => this.kept.getTemplates();
  setTemplates = (templates: readonly HouseTemplate[]) => this.kept.setTemplates(templates);

  // An installation.

  getUnfinishedTplList = () => answer(this.api.getUnFinishedTpl());
  delUnfinishedTpl = (setupId: string, homeName: string) =>
    answer(this.api.delUnfinishedTpl(setupId, homeName));
  installGateway = (binding: GatewayBinding) => answer(this.api.installGateway(binding));
  getGatewaysProcess = (query: { setupId: string }) => answer(this.api.getGatewaysProcess(query));
  getBatchInstallProgress = (query: { setupId: string; progressGateway?: string }) =>
    answer(this.api.getBatchInstallProgress(query));
  bindUnConfirmDevice = (binding: DeviceBinding) => answer(this.api.bindUnConfirmDevice(binding));
  createTplScene = <Scene extends { id: string }>(scene: Scene, type: string) =>
    answer(this.api.createTplScene(this.currSetupId, scene, type));
  getMadeScenes = (homeId: string) => answer(this.api.getSceneList(homeId));
  getSceneKeys = (homeId: string, id: string) => answer(this.api.getSceneSwitchList(homeId, id));
  /** @param id in the home */
  remakeScene(id: string, scene: MadeScene) {
    const { icon = '', homeId, sceneName, action, sceneType, validTime, logic, trigger } = scene;
    const conditions = [validTime, logic, trigger] as const;
    return answer(
      this.api.editScene(1, icon, homeId, id, sceneName, action, sceneType, ...conditions),
    );
  }
  checkTplSchedule = () => answer(this.api.checkTplSchedule(this.currSetupId));
  checkTplSpecialSchedule = () => answer(this.api.checkTplSpecialSchedule(this.currSetupId));
  setupTplSpecialSchedule = ({ deviceId }: { deviceId: string }) =>
    answer(this.api.setupTplSpecialSchedule(this.currSetupId, deviceId));
  finishInstalledTpl = () => answer(this.api.finishInstalledTpl(this.currSetupId));
  /** Whether it is finished or deleted; nothing when the cloud can't tell just now. */
  async hasEnded(setupId: string): Promise<boolean | undefined> {
    const setups = await this.getUnfinishedTplList();
    return isFresh(setups) ? !setups.body.some((each) => each.setupId === setupId) : undefined;
  }
  restoreUnfinishedTpl = (list: TemplateSetup[]) => void (this.unfinishedTplList = list);
  getUnfinishedTpl = () => structuredClone(this.unfinishedTplList);

  /** Ends it on the phone only; the working template stays. */
  exitUnfinishedTpl(): void {
    this.inUnFinishProgress = false;
    this.patchInstall = false;
    this.currSetupId = '';
  }

  // An installation over the gateway's own hotspot.

  getUnfinishedInstall = () => this.kept.getUnfinished();
  setUnfinishedTpl = (page = '') => this.kept.setUnfinished(page, this.gatewayInfo().sn ?? null);
  clearUnfinishedTpl = () => this.kept.clearUnfinished();

  setUnfinishedTplByType(names: 'all' | TemplateList | readonly TemplateList[]): void {
    if (names === 'all') this.setUnfinishedTpl('install');
    else this.kept.renewUnfinished([names].flat());
  }

  // The home as its gateway tells it. What is read is yours.

  getDevices(): DeviceRecord[] {
    return structuredClone(this.home().devicesAndRemotes());
  }

  getDeviceById(id: string): DeviceRecord | undefined {
    return structuredClone(
      this.home()
        .devicesAndRemotes()
        .find((device) => device.id === id),
    );
  }

  hasSensorDevice(): boolean {
    return this.home().devices.some((device) => getDeviceType(device) === 'sensor');
  }

  getRooms(): RoomRecord[] {
    return structuredClone(this.home().furnishedRooms());
  }

  getRoomsWithoutDevicefilter(): RoomRecord[] {
    return [...this.home().rooms];
  }

  /** As the gateway has told them. */
  getStored(kind: 'scene' | 'automation'): readonly (GatewayScene & GatewayAutomation)[] {
    return this.home()[`${kind}s`];
  }

  getScenes(): EditingScene[] {
    const around = this.surroundings();
    return this.home().scenes.map((scene) => formatScene(scene, around));
  }

  getAutomations(isAll = false, includeSecurity = false): EditingScene[] {
    const { automations } = this.home();
    return formatAutomations(automations, this.surroundings(), isAll, includeSecurity);
  }

  getLinkages(): LinkageRecord[] {
    return structuredClone([...this.home().linkages]);
  }

  getGatewayInfo(): InstalledGateway {
    return this.gatewayInfo();
  }

  setGatewayInfo(gateway: InstalledGateway): void {
    this.gatewayInfo.set(gateway);
  }

  updateThingShadow({ data }: ReplyEvent): void {
    const { devices, scene, automation, linkage, room } = reportedIn(data);
    this.updateDevices(devices);
    this.updateScenes(scene);
    this.updateAutomations(automation);
    this.updateLinkages(linkage);
    this.updateRooms(room);
  }

  /** Between two trials no mode is on: the second must not show the devices as the first left them. */
  updateDevices(told: unknown): void {
    if (this.inEngMode() || this.isTrial()) this.home().updateDevices(told);
    else this.home().followDevices(told);
  }

  /** The answer to a query: a gateway reports only what changes. */
  takeList(kind: GatewayList, told: unknown): void {
    if (this.inEngMode() || this.isTrial()) this.home().takeList(kind, told);
  }

  updateRooms = (told: unknown) => this.home().updateRooms(told);
  updateScenes = (told: unknown) => this.home().updateScenes(told);
  updateAutomations = (told: unknown) => this.home().updateAutomations(told);
  updateLinkages = (told: unknown) => this.home().updateLinkages(told);

  clearData(): void {
    this.home.set(this.newHome());
  }

  /** The cloud may end a login on any page. Only the draft stays, which names its user. */
  private forgetInstaller(): void {
    this.forgetHome();
    this.exitUnfinishedTpl();
    this.closeTemplate();
    this.clearInEngmode();
    this.setIsTrial(false);
    this.gatewayTrial = this.completeTrial = false;
    this.trialModeRoomIndex = 0;
    this.tplId = this.installingGateway = undefined;
    this.newTemplateName = '';
    this.unfinishedTplList = [];
  }

  private forgetHome(): void {
    this.clearData();
    this.gatewayInfo.set({});
  }

  private surroundings(): Surroundings {
    const home = this.home();
    return new Surroundings(home.devicesAndRemotes(), this.security, home.scenes, this.inEngMode());
  }

  private newHome(): TrialHome {
    const tell = (message: AppMessage) => {
      if (this.inEngMode() || this.isTrial()) this.messages.sendMessage(message);
    };
    return new TrialHome(tell, (where) => this.log.warn('EngmodeService passes over', where));
  }
}
