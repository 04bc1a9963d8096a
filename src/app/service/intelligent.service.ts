import { Injectable, inject, signal } from '@angular/core';
import { HttpApiService } from './api/http-api.service';
import { EventBusService } from './event/event-bus.service';
import * as form from './intelligent/editing-form';
import { GatewayLists } from './intelligent/gateway-lists';
import { currentActions, hasOwnLights } from './intelligent/scene-actions';
import { sceneTemplates } from './intelligent/scene-templates';
import { getDeviceType } from './device/type-lists';
import { HomeService } from './home.service';
import type {
  CloudScene,
  EditingScene,
  GatewayAutomation,
  LinkageRecord,
  SceneStep,
  SecurityAutomation,
} from './model/scene';
import type { ReplyEvent } from './model/reply-event';
import { SecurityService } from './security.service';
import { TextService } from './text.service';
import { UserInfoService } from './user/user-info.service';

/** The scenes, automations, linkages and light groups of the home. */
@Injectable({ providedIn: 'root' })
export class IntelligentService {
  private readonly api = inject(HttpApiService);
  private readonly userInfo = inject(UserInfoService);
  private readonly gateway = inject(GatewayLists);
  private readonly home = inject(HomeService);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);
  private readonly cloudScenes = signal<readonly CloudScene[]>([]);
  private loadedHome?: string;
  private currentScene: Partial<EditingScene> = {};
  /** Scenes are edited for a template, in the form that gateways keep. */
  isEngMode = false;

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => {
      this.cloudScenes.set([]);
      this.loadedHome = undefined;
      this.clearGatewayLists();
    });
  }

  /** Calls neither callback when the app has gone on to another home in the meantime. */
  getSceneListFromCloud(
    homeId: string | null,
    onDone?: () => void,
    onFail?: (code: number) => void,
  ): void {
    if (!homeId) return;
    this.api.getSceneList(homeId).subscribe((reply) => {
      if (homeId !== this.userInfo.getHomeId()) return;
      const isDone = reply?.code === 200;
      const scenes = isDone ? reply.body : undefined;
      this.cloudScenes.set(scenes ?? []);
      this.loadedHome = scenes && reply?.message !== 'offline' ? homeId : undefined;
      if (isDone) onDone?.();
      else onFail?.(reply?.code ?? 1109);
    });
  }

  /** The cloud has told all scenes of this home: what isn't among them doesn't exist. */
  hasAllScenesOf(homeId: string): boolean {
    return homeId === this.loadedHome;
  }

  /** The manual scenes, with the names that their devices bear now. */
  getSceneList(): EditingScene[] {
    const devices = this.home.getDevices();
    return this.cloudScenes()
      .filter(isOfType('scene'))
      .map(form.editingScene)
      .map((scene) => ({
        ...scene,
        actions: currentActions(scene.actions, devices, this.security),
      }));
  }

  /** @param id the number by which gateways and switches know the scene */
  getSceneByReportId(id: number | string): EditingScene | undefined {
    return this.getSceneList().find(({ reportId }) => reportId && reportId === Number(id));
  }

  /** Scenes to begin with; not those whose name the home has taken already. */
  getSceneTemplate(): EditingScene[] {
    const taken = this.cloudScenes()
      .filter(isOfType('scene'))
      .map(({ sceneName }) => sceneName);
    return sceneTemplates(this.texts.table('scene_template')).filter(
      ({ name }) => !taken.includes(name),
    );
  }

  /** The scene that is edited or run. The next page or the dialog asks for it. */
  setCurrentScene(scene: Partial<EditingScene> = {}): void {
    this.currentScene = {
      ...scene,
      conditions: scene.conditions?.map(withTypeIcon),
      actions: scene.actions?.map((action) =>
        action.type === 'device' ? withTypeIcon(action) : action,
      ),
    };
  }

  /** A copy. */
  getCurrentScene(): EditingScene {
    const { id = '', name = '', icon = '', conditions = [], actions = [] } = this.currentScene;
    return structuredClone({ ...this.currentScene, id, name, icon, conditions, actions });
  }

  /** @param isAll false leaves out the timers */
  getAutoList(isAll = true, includeSecurity = false): EditingScene[] {
    const automations = [
      ...this.cloudScenes().filter(isOfType('auto')).map(form.cloudAutomation),
      ...[...this.gateway.securityAutos, ...this.gateway.timers].map(form.gatewayAutomation),
    ];
    return form.chosenAutomations(automations, isAll, includeSecurity);
  }

  /** A copy; its `enable` is 0 disarmed, 1 armed, 2 in alarm. */
  getSecurityAutomation(): SecurityAutomation | undefined {
    const automation = this.gateway.securityAutos.find(form.isSecurityAutomation);
    return automation && form.gatewayAutomation(structuredClone(automation));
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

  /** A template starts with nothing in the editor. */
  setIsEngMode(isEngMode: boolean): void {
    this.isEngMode = isEngMode;
    if (isEngMode) this.cleanScene();
  }

  /** Forgets what the home's gateway keeps: arming, timers, linkages and light groups. */
  clearGatewayLists(): void {
    this.gateway.clear();
  }

  /** @param deep also forgets the scenes, linkages and light groups */
  cleanScene(deep = false): void {
    this.setCurrentScene();
    if (!deep) return;
    this.cloudScenes.set(this.cloudScenes().filter(isOfType('auto')));
    this.loadedHome = undefined;
    this.setLinkageList();
    this.setLightGroupList();
  }
}

const isOfType =
  (type: string) =>
  ({ sceneType }: CloudScene): boolean =>
    sceneType === type;

/** Only channels have icons of their own in a scene. */
function withTypeIcon(step: SceneStep): SceneStep {
  const { device } = step;
  if (!device || hasOwnLights(device.type)) return step;
  if (['switch', 'curtain', 'socket'].includes(getDeviceType(device))) return step;
  return { ...step, device: { ...device, icon: device.type } };
}
