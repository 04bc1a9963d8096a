import { Injectable, inject, signal } from '@angular/core';
import { makeLive } from '../utils/live';
import { parseJson } from '../utils/parse-json';
import { getDeviceType } from './device/type-lists';
import { TrialHome } from './engmode/trial-home';
import { EventBusService } from './event/event-bus.service';
import { type AppMessage, MessageService } from './helper/message.service';
import { chosenAutomations, formatAutomation, formatScene } from './intelligent/editing-form';
import { Surroundings } from './intelligent/stored-steps';
import { LogService } from './log.service';
import type { DeviceRecord } from './model/device';
import type { RoomRecord } from './model/home';
import type { EditingScene, LinkageRecord } from './model/scene';
import type { TemplateAutomation, TemplateRoom, TemplateScene } from './model/template';
import { type ReplyEvent, reportedIn } from './model/reply-event';
import { SecurityService } from './security.service';
import { StorageService } from './storage.service';

/** Where an installation over the gateway's own hotspot keeps how far it has got. */
const UNFINISHED = 'inprogress_tpl';
type TemplateList = 'toInstallRooms' | 'toInstallDevices' | 'toInstallScenes' | 'toInstallAutoList';

/** The gateway that an installer works with. */
export interface InstalledGateway {
  id?: string;
  sn?: string;
  ver?: string;
}

/** The installer's modes: building a template of a home, and trying one that was just installed. */
@Injectable({ providedIn: 'root' })
export class EngmodeService {
  private readonly log = inject(LogService);
  private readonly messages = inject(MessageService);
  private readonly security = inject(SecurityService);
  private readonly storage = inject(StorageService);
  private readonly home = signal(this.newHome());
  private readonly gatewayInfo = signal<InstalledGateway>({});
  private readonly inEngMode = signal(false);
  private readonly isTrial = signal(false);

  /** The template that the installer is building or installing. */
  toInstallRooms: TemplateRoom[] = [];
  toInstallDevices: DeviceRecord[] = [];
  toInstallScenes: TemplateScene[] = [];
  toInstallAutoList: TemplateAutomation[] = [];
  /** The room whose tab the page of the trial shows when it is opened again. */
  trialModeRoomIndex = 0;
  /** The trial was opened from the installer's page of gateways, or from his page of results. */
  gatewayTrial = false;
  completeTrial = false;
  /** A template is being installed: a new gateway is bound as one of its own. */
  inUnFinishProgress = false;

  constructor() {
    makeLive(this, ['toInstallRooms', 'toInstallDevices', 'toInstallScenes', 'toInstallAutoList']);
    inject(EventBusService).subscribe('signed_out', () => {
      this.home.set(this.newHome());
      this.gatewayInfo.set({});
      this.toInstallRooms = [];
      this.toInstallDevices = [];
      this.setToInstallScenes();
      this.setToInstallAutoList();
    });
  }

  checkIfInEngMode(): boolean {
    return this.inEngMode();
  }

  setInEngmode(): void {
    this.inEngMode.set(true);
  }

  clearInEngmode(): void {
    this.inEngMode.set(false);
  }

  getIsTrial(): boolean {
    return this.isTrial();
  }

  setIsTrial(isTrial: boolean): void {
    this.isTrial.set(isTrial);
  }

  setTrialModeRoomIndex(index: number): void {
    this.trialModeRoomIndex = index;
  }

  getToInstallRooms(): TemplateRoom[] {
    return structuredClone(this.toInstallRooms);
  }

  getToInstallDevices(): DeviceRecord[] {
    return structuredClone(this.toInstallDevices);
  }

  /** The template's devices of this name have joined under that id. */
  updateDeviceId(deviceId: string, name: string): void {
    const joined = (devices: DeviceRecord[]) =>
      devices.map((device) => (device.name === name ? { ...device, deviceId } : device));
    this.toInstallDevices = joined(this.toInstallDevices);
    this.toInstallRooms = this.toInstallRooms.map((room) =>
      room.devices ? { ...room, devices: joined(room.devices) } : room,
    );
  }

  /** Renews these lists in the record of the unfinished installation, if there is one. */
  setUnfinishedTplByType(names: readonly TemplateList[]): void {
    const record = parseJson(this.storage.getLocalStorageItem(UNFINISHED));
    if (!record) return;
    const lists = Object.fromEntries(names.map((name) => [name, this[name]]));
    this.storage.setLocalStorageItem(UNFINISHED, JSON.stringify({ ...record, ...lists }));
  }

  getToInstallScenes = (): TemplateScene[] => structuredClone(this.toInstallScenes);
  getToInstallAutoList = (): TemplateAutomation[] => structuredClone(this.toInstallAutoList);

  setToInstallScenes(scenes: TemplateScene[] = []): void {
    this.toInstallScenes = structuredClone(scenes);
  }

  setToInstallAutoList(automations: TemplateAutomation[] = []): void {
    this.toInstallAutoList = structuredClone(automations);
  }

  delToInstallScene(id: string): void {
    this.toInstallScenes = this.toInstallScenes.filter((scene) => scene.id !== id);
  }

  delToInstallAuto(id: string): void {
    this.toInstallAutoList = this.toInstallAutoList.filter((automation) => automation.id !== id);
  }

  /** The template's scenes and automations are numbered together. */
  generateSceneId(): string {
    const taken = [...this.toInstallScenes, ...this.toInstallAutoList].map(({ id }) => id);
    let next = taken.length + 1;
    while (taken.includes(String(next))) next++;
    return String(next);
  }

  // The home as its gateway tells it. What is read is yours.

  getDevices(): DeviceRecord[] {
    return structuredClone([...this.home().devices]);
  }

  getDeviceById(id: string): DeviceRecord | undefined {
    return structuredClone(this.home().devices.find((device) => device.id === id));
  }

  hasSensorDevice(): boolean {
    return this.home().devices.some((device) => getDeviceType(device) === 'sensor');
  }

  getRooms(): RoomRecord[] {
    return structuredClone([...this.home().rooms]);
  }

  getRoomsWithoutDevicefilter(): RoomRecord[] {
    return [...this.home().rooms];
  }

  getScenes(): EditingScene[] {
    const around = this.surroundings();
    return this.home().scenes.map((scene) => formatScene(scene, around));
  }

  getAutomations(isAll = false, includeSecurity = false): EditingScene[] {
    const around = this.surroundings();
    const automations = this.home().automations.map((each) => formatAutomation(each, around));
    return chosenAutomations(automations, isAll, includeSecurity);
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

  /** Outside of engineering mode, devices are the home model's alone. */
  updateDevices(told: unknown): void {
    if (this.inEngMode()) this.home().updateDevices(told);
  }

  updateRooms = (told: unknown) => this.home().updateRooms(told);
  updateScenes = (told: unknown) => this.home().updateScenes(told);
  updateAutomations = (told: unknown) => this.home().updateAutomations(told);
  updateLinkages = (told: unknown) => this.home().updateLinkages(told);

  private surroundings(): Surroundings {
    const { devices, scenes } = this.home();
    return new Surroundings(devices, this.security, scenes, this.inEngMode());
  }

  private newHome(): TrialHome {
    const tell = (message: AppMessage) => {
      if (this.inEngMode() || this.isTrial()) this.messages.sendMessage(message);
    };
    return new TrialHome(tell, (where) => this.log.warn('EngmodeService passes over', where));
  }
}
