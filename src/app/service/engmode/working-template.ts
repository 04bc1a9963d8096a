import { makeLive } from '../../utils/live';
import { isGateway } from '../device/type-lists';
import { roomsByFloor } from '../home/rooms';
import { DEFAULT_ROOM_IMAGE } from '../model/home';
import { steps } from '../intelligent/stored-steps';
import type {
  TemplateAutomation,
  TemplateDevice,
  TemplateFloor,
  TemplateRoom,
  TemplateScene,
} from '../model/template';
import { isCombinedThermostat, withThermostatParts } from './template-devices';

const FIELDS = [
  'newTemplateName',
  'toInstallRooms',
  'toInstallDevices',
  'toInstallGateWays',
  'toInstallScenes',
  'toInstallAutoList',
  'constructedRooms',
] as const;

const copied = <T>(list: readonly T[] | undefined): T[] =>
  Array.isArray(list) ? structuredClone(list) : [];

/**
 * The template that an installer builds, edits or installs. Getters and setters copy; the fields are
 * live, and never changed in place.
 */
export abstract class WorkingTemplate {
  newTemplateName = '';
  toInstallRooms: TemplateRoom[] = [];
  /** With the gateways, and with one entry for each function of a combined thermostat. */
  toInstallDevices: TemplateDevice[] = [];
  toInstallGateWays: TemplateDevice[] = [];
  toInstallScenes: TemplateScene[] = [];
  toInstallAutoList: TemplateAutomation[] = [];
  constructedRooms: TemplateFloor[] = [];

  constructor() {
    makeLive<WorkingTemplate>(this, FIELDS);
  }

  /** The labels of the floors, lowest first. */
  abstract getFloorList(): readonly string[];

  getToInstallRooms = () => copied(this.toInstallRooms);
  getToInstallDevices = () => copied(this.toInstallDevices);
  getToInstallGateWays = () => copied(this.toInstallGateWays);
  getToInstallScenes = () => copied(this.toInstallScenes);
  getToInstallAutoList = () => copied(this.toInstallAutoList);
  /** The floors as `setConstructedRooms` last found them. */
  getConstructRooms = () => this.constructedRooms;

  setNewTemplateName(name: string): void {
    this.newTemplateName = name;
  }

  setToInstallRooms(rooms?: readonly TemplateRoom[]): void {
    this.toInstallRooms = copied(rooms);
  }

  setToInstallDevices(devices?: readonly TemplateDevice[]): void {
    this.toInstallDevices = withThermostatParts(copied(devices));
  }

  /** Keeps the gateways among these devices. */
  setToInstallGateway(devices?: readonly TemplateDevice[]): void {
    this.toInstallGateWays = copied(devices?.filter(({ realType }) => isGateway(realType)));
  }

  setToInstallScenes(scenes?: readonly TemplateScene[]): void {
    this.toInstallScenes = copied(scenes);
  }

  setToInstallAutoList(automations?: readonly TemplateAutomation[]): void {
    this.toInstallAutoList = copied(automations);
  }

  /** Without arguments it empties the template. The floors always follow from the rooms. */
  setToInstallAllData(
    rooms?: readonly TemplateRoom[],
    devices?: readonly TemplateDevice[],
    scenes?: readonly TemplateScene[],
    automations?: readonly TemplateAutomation[],
  ): void {
    this.setToInstallRooms(rooms);
    this.setToInstallDevices(devices);
    this.setToInstallGateway(devices);
    this.setToInstallScenes(scenes);
    this.setToInstallAutoList(automations);
    this.setConstructedRooms();
  }

  setConstructedRooms(): void {
    this.constructedRooms = this.getConstructedRooms();
  }

  /** The rooms by floor, in the order in which the rooms name them. */
  getConstructedRooms(): TemplateFloor[] {
    return templateFloors(this.getFloorList(), this.getToInstallRooms());
  }

  delToInstallScene(id: string): void {
    this.toInstallScenes = this.toInstallScenes.filter((scene) => scene.id !== id);
  }

  delToInstallAuto(id: string): void {
    this.toInstallAutoList = this.toInstallAutoList.filter((automation) => automation.id !== id);
  }

  /** Scenes and automations are numbered together. */
  generateSceneId(): string {
    const taken = [...this.toInstallScenes, ...this.toInstallAutoList].map(({ id }) => Number(id));
    let next = taken.length + 1;
    // An automation that runs a deleted scene must not come to run the new one.
    const actions = this.toInstallAutoList.flatMap(({ action }) => steps(action));
    taken.push(...actions.flatMap(({ type, id }) => (type === 'scene' ? Number(id) : [])));
    while (taken.includes(next)) next++;
    return String(next);
  }

  /** The devices of this name have joined under that id; a combined thermostat with all its functions. */
  updateDeviceId(deviceId: string, name: string): void {
    const inRooms = this.toInstallRooms.flatMap(({ devices = [] }) => devices);
    const ids = inRooms.flatMap((device) =>
      device.name === name && isCombinedThermostat(device.type) ? device.id : [],
    );
    this.changeDevices((device) =>
      device.name === name || ids.includes(device.id) ? { ...device, deviceId } : device,
    );
  }

  /** Changes the devices alike in the list and in the rooms. */
  changeDevices(change: (device: TemplateDevice) => TemplateDevice): void {
    this.toInstallDevices = this.toInstallDevices.map(change);
    this.toInstallRooms = this.toInstallRooms.map((room) =>
      room.devices ? { ...room, devices: room.devices.map(change) } : room,
    );
  }
}

/** @param labels of the floors in the user's language: a room's own `floor` may be in another */
export function templateFloors(
  labels: readonly string[],
  rooms: readonly TemplateRoom[],
): TemplateFloor[] {
  const byId = new Map(rooms.map((room) => [room.id, room]));
  const asInHomes = rooms.map(({ id, fullName, devlists = [] }) => ({
    id,
    name: fullName,
    devlists,
    image: DEFAULT_ROOM_IMAGE,
  }));
  return roomsByFloor(labels, asInHomes).map((floor) => ({
    name: floor.name,
    rooms: floor.rooms.map(({ id, name, devices: devlists, number }) => {
      const { devices = [], type } = byId.get(id)!;
      return { id, name, floor: floor.name, type: type || 'living', devlists, devices, number };
    }),
  }));
}
