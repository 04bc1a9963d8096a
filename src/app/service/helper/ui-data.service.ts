import { Injectable, computed, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { channelName, givenNames, ownChannel } from '../device/channels';
import { SecurityDeviceID, isThermostatMultiDevice } from '../device/type-lists';
import { EngmodeService } from '../engmode.service';
import { HomeService } from '../home.service';
import { DEVICES, HomeKnowledge, type Part } from '../home/home-knowledge';
import { getIRDevices, withRemote } from '../home/infrared';
import { type RoomGroup, groupAllByRoom } from '../home/room-groups';
import type { RoomName } from '../home/rooms';
import { IntelligentService } from '../intelligent.service';
import { isDeviceTimer, isSecurityAutomation, isSecurityTimer } from '../intelligent/editing-form';
import type {
  ChannelIcon,
  DevicePayload,
  DeviceRecord,
  Equipment,
  MainGateway,
} from '../model/device';
import type { Floor, RoomRecord } from '../model/home';
import type { EditingScene, LinkageRecord, SceneStep } from '../model/scene';
import { NavigatorService } from '../navigator/navigator.service';
import { TextService } from '../text.service';
import { HomeSource, type Source, TemplateSource, TrialSource } from './ui-data/sources';
import { bearsName } from './ui-data/taken-name';

/** What a key of a switch does: it switches a channel of another device, or runs a scene. */
export type BoundChannel = Equipment & { roomName: string };
export interface BoundScene {
  id: number;
  name: string;
  icon: string;
  type: 'scene';
}

/** An infrared hub takes part with its remotes. */
const involves =
  (deviceId: string) =>
  ({ conditions, actions }: EditingScene): boolean =>
    [...conditions, ...actions].some(
      ({ id, device }) => id === deviceId || device?.irDeviceId === deviceId,
    );

/**
 * The devices, rooms and scenes of the mode that the app is in: those of the home, or those of an
 * installer, who builds a template (engineering mode) or tries out what was installed (trial mode).
 *
 * Lists are yours, but the records in them are shared: copy one before you change it. `getDeviceById`
 * gives a copy.
 */
@Injectable({ providedIn: 'root' })
export class UIDataService {
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly engmode = inject(EngmodeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);

  private readonly sources = {
    home: new HomeSource(this.home, this.intelligent),
    trial: new TrialSource(this.engmode),
    template: new TemplateSource(this.engmode),
  };
  /** At the gateway's page and the tree of signals both modes are on: the trial's data counts. */
  private readonly source = computed<Source>(() => {
    if (this.engmode.getIsTrial()) return this.sources.trial;
    return this.engmode.checkIfInEngMode() ? this.sources.template : this.sources.home;
  });

  /** Who keeps what the pages show, and is told what they change. */
  keeper(): Source['keeper'] {
    return this.source().keeper;
  }

  /** At home, and in none of an installer's modes. */
  isNormalMode(): boolean {
    return this.keeper() === 'cloud';
  }

  /** An installer works on a template or on its gateway, and doesn't just try the home out. */
  isInstaller(): boolean {
    return this.engmode.checkIfInEngMode();
  }

  // Devices.

  getDevices(): Readonly<DeviceRecord>[] {
    return this.source().getDevices();
  }

  /** The same for who needs only ids, types, names and icons: in a home it follows no report. */
  getRoster(): readonly Readonly<DeviceRecord>[] {
    return this.source().getRoster();
  }

  /** An installer gets only what a gateway has reported, not the devices of the template. */
  getDeviceById(deviceId?: string | null): DeviceRecord | undefined {
    return this.source().getDeviceById(deviceId);
  }

  /** All records with this id: one, or the parts of a thermostat, or a touch panel and its lights. */
  getDeviceParts(deviceId: string): Readonly<DeviceRecord>[] {
    return this.source().getDeviceParts(deviceId);
  }

  hasSensorDevice(): boolean {
    return this.source().hasSensorDevice();
  }

  /** The gateway through which the commands go. */
  getGatewayInfo(): Partial<MainGateway> | undefined {
    return this.source().getGatewayInfo();
  }

  /** Empty without a gateway. */
  getGatewaySerialNO(): string {
    const gateway = this.getGatewayInfo();
    return gateway?.sn || gateway?.id || '';
  }

  /** Those that are no touch panels. */
  getHubIds(): string[] {
    return this.source().getHubIds();
  }

  getSubGateway(): Readonly<Record<string, DeviceRecord>> | undefined {
    return this.source().getSubGateway();
  }

  /** The devices that are bound to a gateway, as they count towards its limit. */
  getGatewayEquipments(gateway: Pick<DeviceRecord, 'id'>): Readonly<DeviceRecord>[] {
    return this.getDevices().filter(
      ({ id, type, name, gatewayId, payload }) =>
        gatewayId === gateway.id &&
        name &&
        id !== SecurityDeviceID &&
        type !== 'Gateway_COO' &&
        type !== 'SubGateway_COO' &&
        // A touch panel's own lights.
        !(type === 'VeltaSwitch_2gang' && payload?.mainParams),
    );
  }

  // Rooms.

  getRooms(): Readonly<RoomRecord>[] {
    return this.source().getRooms();
  }

  /** With the ids of devices that are gone, or not there yet. */
  getRoomsWithoutDevicefilter(): Readonly<RoomRecord>[] {
    return this.source().getRoomsWithoutDevicefilter();
  }

  /** The rooms by floor. */
  getConstructedRooms(): Floor[] {
    return this.source().getConstructedRooms();
  }

  getRoomById(roomId?: string | null): Readonly<RoomRecord> | undefined {
    return this.getRooms().find(({ id }) => id === roomId);
  }

  /** Where something new belongs, as far as the home leaves no choice. */
  getOnlyRoom(): Readonly<RoomRecord> | undefined {
    const rooms = this.getRooms();
    return rooms.length === 1 ? rooms[0] : undefined;
  }

  getRoomNameById(roomId?: string | null): RoomName | undefined {
    const name = this.getRoomById(roomId)?.name;
    return name ? this.getFormatRoomName(name) : undefined;
  }

  /** @param rooms where to look, if not in all rooms */
  getDeviceRoomId(
    deviceId: string,
    rooms?: readonly Pick<RoomRecord, 'id' | 'devlists'>[],
  ): string | undefined {
    return rooms
      ? this.home.getDeviceRoomId(deviceId, rooms)
      : this.source().getDeviceRoomId(deviceId);
  }

  /** Two empty texts for a device in no room. */
  getDeviceRoomName(deviceId: string): RoomName {
    return this.getRoomNameById(this.getDeviceRoomId(deviceId)) ?? { floorName: '', roomName: '' };
  }

  /** Devices or channels under the titles of their rooms, "1F·Kitchen"; those without one come last. */
  inRooms<Entry extends { id: string }>(entries: readonly Entry[]): RoomGroup<Entry>[] {
    const titleOf = (name: string) => {
      const { floorName, roomName } = this.getFormatRoomName(name);
      return `${floorName}·${roomName}`;
    };
    return groupAllByRoom(entries, this.getRooms(), titleOf, this.texts.get('manage.default_room'));
  }

  isDeviceInRoom(deviceId: string, roomId: string): boolean {
    return this.getRoomById(roomId)?.devlists.includes(deviceId) ?? false;
  }

  hasIRControlDevice(roomId: string): boolean {
    const ids = this.getRoomById(roomId)?.devlists ?? [];
    return ids.some((id) => this.getDeviceById(id)?.type === 'IRControl');
  }

  getFloorList = (): readonly string[] => this.home.getFloorList();
  getFormatRoomName = (name: string, floor?: string): RoomName =>
    this.home.getFormatRoomName(name, floor);

  /** As a group of devices bears it: "1F-Kitchen", in a template "1F·Kitchen". */
  getRoomTitle(name: string): string {
    const { floorName, roomName } = this.getFormatRoomName(name);
    return [floorName, roomName].join(this.keeper() === 'template' ? '·' : '-');
  }

  /** "1F-Kitchen" for "2-Kitchen". */
  getNameWithFloor(name: string): string {
    const { floorName, roomName } = this.getFormatRoomName(name);
    return name && `${floorName}-${roomName}`;
  }

  // Scenes, automations and what gateways do by themselves.

  getScenes(): EditingScene[] {
    return this.source().getScenes();
  }

  /** @param isAll false leaves out the timers */
  getAutomations(isAll = true, includeSecurity = false): EditingScene[] {
    return this.source().getAutomations(isAll, includeSecurity);
  }

  getLinkages(): LinkageRecord[] {
    return this.source().getLinkages();
  }

  getLightGroups = (): LinkageRecord[] => this.intelligent.getLightGroupList();
  getLinkageById = (id: string): LinkageRecord | undefined =>
    this.getLinkages().find((linkage) => linkage.id === id);
  getLightGroupById = (id: string): LinkageRecord | undefined =>
    this.getLightGroups().find((group) => group.id === id);

  /** The timers on a device's own panel. */
  getDeviceTimerList(deviceId: string, deviceType: string): EditingScene[] {
    return this.getAutomations(true, true).filter(
      (automation) =>
        this.isDeviceTimer(automation) &&
        automation.actions.some(({ id, device }) => id === deviceId && device?.type === deviceType),
    );
  }

  /** The automation that arms the home. */
  getSecurityAutomation(): EditingScene | undefined {
    return this.getAutomations(true, true).find(isSecurityAutomation);
  }

  getSecurityTimerList(): EditingScene[] {
    return this.getAutomations().filter((automation) => this.isSecurityTimer(automation));
  }

  /** The scenes and working automations that a device takes part in. */
  getDeviceScenes(deviceId: string): EditingScene[] {
    const automations = this.getAutomations().filter(({ enable }) => enable);
    return [...this.getScenes(), ...automations].filter(involves(deviceId));
  }

  /** Those that send a key which an infrared hub has learned. */
  getKeyScenes(remoteId: string, keyId: string): EditingScene[] {
    const sendsIt = ({ id, device }: SceneStep) => id === remoteId && device?.commandId === keyId;
    return [...this.getScenes(), ...this.getAutomations()].filter(({ actions }) =>
      actions.some(sendsIt),
    );
  }

  /** All that would change if the device were gone: scenes, automations and linkages. */
  getDeviceSettings(deviceId: string): (EditingScene | LinkageRecord)[] {
    return [
      ...[...this.getScenes(), ...this.getAutomations()].filter(involves(deviceId)),
      ...this.getLinkages().filter(({ devlists }) => devlists?.[deviceId]),
    ];
  }

  /** Another scene or automation that bears the name. */
  checkDuplicateScenesName(name: string, id?: string | number): EditingScene | undefined {
    return [...this.getScenes(), ...this.getAutomations()].find(
      (other) => other.name === name && String(other.id) !== String(id) && !other.is_template,
    );
  }

  isDeviceTimer = isDeviceTimer;
  isSecurityTimer = isSecurityTimer;

  // Names of devices and their channels.

  /**
   * Whether a device or channel of the room already bears the name.
   * @param deviceId the device that is being named
   * @param deviceIndex the channel that is being named, from 1
   * @param deviceIconInfo that device's channels as they are on the screen, not yet saved
   */
  duplicateDeviceName(
    deviceName: string,
    roomId: string,
    deviceId = '',
    deviceIndex = 0,
    deviceIconInfo?: readonly Partial<ChannelIcon>[],
  ): boolean {
    if (!deviceName) return false;
    const named = { deviceId, channel: deviceIndex, channels: deviceIconInfo };
    return (this.getRoomById(roomId)?.devlists ?? []).some((id) => {
      const device = this.getDeviceById(id);
      return device && bearsName(device, deviceName, named);
    });
  }

  /** Names the devices of your list after all their channels. */
  updateEquipmentsName(devices: Readonly<DeviceRecord>[]): void {
    this.home.updateEquipmentsName(devices);
    devices.forEach((device, place) => {
      if (!isThermostatMultiDevice(device)) return;
      devices[place] = { ...device, name: givenNames(device) || device.name };
    });
  }

  /** Names the lights of touch panels in your list as the panels do. */
  updateTouchPanelLightsName(devices: Readonly<Equipment>[]): void {
    const panels = this.home.getGateways();
    devices.forEach((device, place) => {
      const panel = panels.find(({ id }) => id === device.id);
      if (device.type !== 'VeltaSwitch_2gang' || !panel || !device.switchIndex) return;
      const { name = device.name, icon = device.icon } =
        ownChannel(panel, device.switchIndex) ?? {};
      devices[place] = { ...device, name, icon };
    });
  }

  // What the keys of auxiliary and free-location switches do. Nothing for a free key, and for one whose target
  // is gone. What another phone has just added is known by its kind, until the home was read anew.

  /** @param index the key, from 0 */
  getAuxSwithDeviceInfo(
    payload: DevicePayload | undefined,
    bindId: string,
    index: number,
  ): BoundChannel | undefined {
    const channel = payload?.[index + 1]?.bindDstEp;
    return channel ? this.getBleDeviceInfo(bindId, channel) : undefined;
  }

  /** A channel of the bound device, with its room. */
  getBleDeviceInfo(bindId: string, element: number): BoundChannel | undefined {
    const device = this.getDeviceById(bindId);
    if (!device) {
      if (this.isGone(bindId, ...DEVICES)) return undefined;
      const type = 'Switch_1gang';
      const name = this.texts.get('device.title');
      return { id: bindId, type, icon: type, name, roomName: '', switchIndex: element };
    }
    const { floorName, roomName } = this.getDeviceRoomName(bindId);
    return {
      ...device,
      name: channelName(device, element),
      icon: ownChannel(device, element)?.icon || device.type,
      roomName: `${floorName}·${roomName}`,
      switchIndex: element,
    };
  }

  /** @param bindId the number by which the gateway knows the scene */
  getAuxSceneDeviceInfo(
    bindId: number | string,
    scenes: readonly EditingScene[] = this.getScenes(),
  ): BoundScene | undefined {
    const scene = scenes.find(({ reportId }) => reportId && Number(reportId) === Number(bindId));
    if (!scene && (!Number(bindId) || this.isGone(bindId, 'scenes'))) return undefined;
    const { name, icon } = scene ?? { name: this.texts.get('scene.manual'), icon: '' };
    return { id: Number(bindId), name, icon: icon || 'at-home', type: 'scene' };
  }

  /** Whether these lists have been told, so that "none" is true. Live. */
  isKnown(...parts: readonly Part[]): boolean {
    return !this.isNormalMode() || this.knowledge.has(...parts);
  }

  /** What isn't in the lists of these parts may only be unknown here. An installer's are all that there is. Live. */
  isGone(id: number | string, ...parts: Part[]): boolean {
    return !this.isNormalMode() || this.knowledge.isGone(id, ...parts);
  }

  // Infrared remotes.

  getIRDevices = getIRDevices;
  getIRIcon = ({ icon, type }: Pick<DeviceRecord, 'icon' | 'type'>): string => icon || type;

  /** The icon text of an infrared hub after a change to one of its remotes; empty without such a hub. */
  getIRControlIcon(irControlId: string, device?: DeviceRecord, isDelete = false): string {
    const hub = this.getDeviceById(irControlId);
    return hub ? withRemote(hub, device, isDelete) : '';
  }

  parseJSON = parseJson;

  // Two panes.

  /** Pages open beside the home page. */
  isSideModePage(): boolean {
    return this.navigator.hasPane();
  }
}
