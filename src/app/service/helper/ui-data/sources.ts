/*
 * Answers the pages' questions about devices, rooms and scenes from one of three places behind a
 * single set of calls. A user's home is read from the home and intelligent services; a trial and a
 * template both read the engineering service. Answers are fetched or derived at each call, so no
 * list is kept here that could grow stale. The template inherits from the trial and replaces just
 * its devices, parts and rooms; inherited members that go through those methods follow the
 * replacement, while the rest still ask the service directly.
 */
import type { EngmodeService } from '../../engmode.service';
import type { HomeService } from '../../home.service';
import { heldParts } from '../../home/devices';
import { roomsByFloor } from '../../home/rooms';
import type { IntelligentService } from '../../intelligent.service';
import type { DeviceRecord, MainGateway } from '../../model/device';
import { DEFAULT_ROOM_IMAGE, type Floor, type RoomRecord } from '../../model/home';
import type { EditingScene, LinkageRecord } from '../../model/scene';

/** Where the pages' data comes from in one of the app's modes, and who is told of their changes. */
export interface Source {
  readonly keeper: 'cloud' | 'gateway' | 'template';
  getDevices(): Readonly<DeviceRecord>[];
  getRoster(): readonly Readonly<DeviceRecord>[];
  getDeviceById(deviceId?: string | null): DeviceRecord | undefined;
  getDeviceParts(deviceId: string): Readonly<DeviceRecord>[];
  hasSensorDevice(): boolean;
  getGatewayInfo(): Partial<MainGateway> | undefined;
  /** The ids of the hubs, which are no touch panels. */
  getHubIds(): string[];
  getSubGateway(): Readonly<Record<string, DeviceRecord>> | undefined;
  getRooms(): Readonly<RoomRecord>[];
  getRoomsWithoutDevicefilter(): Readonly<RoomRecord>[];
  getConstructedRooms(): Floor[];
  getDeviceRoomId(deviceId: string): string | undefined;
  getScenes(): EditingScene[];
  getAutomations(isAll: boolean, includeSecurity: boolean): EditingScene[];
  getLinkages(): LinkageRecord[];
}

/** The user's home. */
export class HomeSource implements Source {
  readonly keeper = 'cloud';

  constructor(
    private readonly home: HomeService,
    private readonly intelligent: IntelligentService,
  ) {}

  getDevices = () => this.home.getDevices();
  getRoster = () => this.home.getRoster();
  getDeviceById = (deviceId?: string | null) => this.home.getDeviceById(deviceId);
  getDeviceParts = (deviceId: string) => this.home.getDeviceParts(deviceId);
  hasSensorDevice = () => this.home.hasSensorDevice();
  getGatewayInfo = () => this.home.getGatewayInfo();
  /**
   * Filters and maps in one pass: an id adds one entry, an empty array adds none. A roster of h1
   * (Gateway_COO) and p1 (TouchPanelGateway) gives ['h1'].
   */
  getHubIds = () =>
    this.home.getRoster().flatMap(({ id, type }) => (type === 'Gateway_COO' ? id : []));
  getSubGateway = () => this.home.getSubGateway();
  getRooms = () => this.home.getRooms();
  getRoomsWithoutDevicefilter = () => this.home.getRoomsWithoutDevicefilter();
  getConstructedRooms = () => this.home.getConstructedRooms();
  getDeviceRoomId = (deviceId: string) => this.home.getDeviceRoomId(deviceId);
  getScenes = () => this.intelligent.getSceneList();
  getAutomations = (isAll: boolean, includeSecurity: boolean) =>
    this.intelligent.getAutoList(isAll, includeSecurity);
  getLinkages = () => this.intelligent.getLinkageList();
}

/** An installed home that is tried out: what its gateway has reported. */
export class TrialSource implements Source {
  /**
   * The wide type is needed for the subclass: without it the field would have the literal type
   * 'gateway', and overriding it with 'template' would not compile.
   */
  readonly keeper: Source['keeper'] = 'gateway';

  constructor(protected readonly engmode: EngmodeService) {}

  /**
   * This, getDeviceParts and getRooms must stay methods. As arrow fields they would sit on the
   * instance and hide the subclass's methods of the same name.
   */
  getDevices(): DeviceRecord[] {
    return this.engmode.getDevices();
  }

  /**
   * An unknown id gives an empty list, not an error.
   */
  getDeviceParts(deviceId: string): DeviceRecord[] {
    return this.getDevices()
      .filter(({ id }) => id === deviceId)
      .flatMap(heldParts);
  }

  getRooms(): RoomRecord[] {
    return this.engmode.getRooms();
  }

  getRoster = () => this.getDevices();
  /**
   * A null, undefined or empty id ends here, without a call to the service.
   */
  getDeviceById = (deviceId?: string | null) =>
    deviceId ? this.engmode.getDeviceById(deviceId) : undefined;
  hasSensorDevice = () => this.engmode.hasSensorDevice();
  getGatewayInfo = () => this.engmode.getGatewayInfo();
  /**
   * The serial number wins over the id. With neither, [[]].flat() gives an empty list; with sn
   * 'S1', ['S1'].flat() stays ['S1'].
   */
  getHubIds = () => {
    const { sn, id } = this.engmode.getGatewayInfo();
    return [sn || id || []].flat();
  };
  getSubGateway = () => undefined;
  getRoomsWithoutDevicefilter = () => this.engmode.getRoomsWithoutDevicefilter();
  /**
   * The floors come from the service in both modes, but the rooms come through this.getRooms(), so
   * a template's own rooms are put on them.
   */
  getConstructedRooms = () => roomsByFloor(this.engmode.getFloorList(), this.getRooms());
  /**
   * The first room that lists the device wins; a device in no room gives undefined.
   */
  getDeviceRoomId = (deviceId: string) =>
    this.getRooms().find(({ devlists }) => devlists.includes(deviceId))?.id;
  getScenes = () => this.engmode.getScenes();
  getAutomations = (isAll: boolean, includeSecurity: boolean) =>
    this.engmode.getAutomations(isAll, includeSecurity);
  getLinkages = () => this.engmode.getLinkages();
}

/** The template that is being made. A single device, the scenes and the gateway are still those of a trial. */
export class TemplateSource extends TrialSource {
  override readonly keeper = 'template';

  override getDevices(): DeviceRecord[] {
    return this.engmode.getToInstallDevices();
  }

  /**
   * Yields the matching device record itself, where the trial yields what heldParts makes of it.
   */
  override getDeviceParts(deviceId: string): DeviceRecord[] {
    return this.getDevices().filter(({ id }) => id === deviceId);
  }

  /**
   * Each room is copied, so the service's records keep their own name. The two fields after the
   * spread win over the room's: a room with name 'Bed' and fullName 'Upper Bed' is shown as 'Upper
   * Bed'.
   */
  override getRooms(): RoomRecord[] {
    return this.engmode
      .getToInstallRooms()
      .map((room) => ({ ...room, name: room.fullName, image: DEFAULT_ROOM_IMAGE }));
  }
}
