import { Injectable, inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import { isPhone } from '../platform/phone';
import { makeLive } from '../utils/live';
import { parseJson } from '../utils/parse-json';
import { HttpApiService } from './api/http-api.service';
import { EventBusService } from './event/event-bus.service';
import { FileService } from './file.service';
import * as channels from './home/channel-view';
import { DeviceIntake } from './home/device-intake';
import * as devices from './home/devices';
import { HomeList, type OnHomes, getCurrentHome } from './home/home-list';
import { HOME_MODEL } from './home/home-model.token';
import { HomeStore, type Owner, type StoredHome } from './home/home-store';
import { getIRDevices } from './home/infrared';
import { LaunchTarget } from './home/launch-target';
import { LiveMerge } from './home/live-merge';
import { LockCaches } from './home/lock-caches';
import { RoomBackgrounds } from './home/room-backgrounds';
import { RoomLoader } from './home/room-loader';
import * as rooms from './home/rooms';
import * as sockets from './home/smart-sockets';
import type { DeviceRecord, MainGateway } from './model/device';
import type { HomeRecord, RoomImage, RoomRecord } from './model/home';
import type { IotToken } from './model/iot-token';
import type { LockKeyKind } from './model/lock';
import type { ReplyEvent } from './model/reply-event';
import type { WidgetSensor } from './model/widgets';
import { UserInfoService } from './user/user-info.service';

type Callback = () => void;

/**
 * The home that the app is showing. Each name below leads to the file that does the work, in the
 * folder beside this one.
 *
 * Lists are yours, but the records in them are shared with every other reader: copy one before you
 * change it. `getDeviceById` gives a copy.
 *
 * What is read here is live: `computed(() => home.getDeviceById(id))` follows that device, and no other.
 */
@Injectable({ providedIn: 'root' })
export class HomeService {
  private readonly model = inject(HOME_MODEL);
  private readonly store = inject(HomeStore);
  private readonly list = inject(HomeList);
  private readonly roomLoader = inject(RoomLoader);
  private readonly backgrounds = inject(RoomBackgrounds);
  private readonly intake = inject(DeviceIntake);
  private readonly merge = inject(LiveMerge);
  private readonly locks = inject(LockCaches);
  private readonly launch = inject(LaunchTarget);
  private readonly api = inject(HttpApiService);
  private readonly userInfo = inject(UserInfoService);
  private readonly files = inject(FileService);
  private iotToken?: IotToken;

  /** The page to which the adding of a device returns. */
  addDeviceFromPage = '/myHome';
  /** What the dashboard shows: a room, "0" no room, "-1" all devices, "-2" the favourites. */
  currentRoomId?: string;

  constructor() {
    makeLive(this, ['currentRoomId']);
    inject(EventBusService).subscribe('signed_out', () => {
      this.model.clear();
      this.iotToken = undefined;
    });
  }

  // The current home, and the user's homes.

  getHomeId = () => this.store.getHomeId();
  getHomeName = () => this.store.getHomeName();
  getHomeAddress = () => this.store.getHomeAddress();
  isHomeOwner = () => this.store.isHomeOwner();
  isEngmodeHome = () => this.store.isEngmodeHome();
  setHomeInfo = (home?: StoredHome) => this.store.setHomeInfo(home);
  setHomeName = (homeName: string) => this.store.setHomeName(homeName);
  setHomeAddress = (address: string) => this.store.setHomeAddress(address);
  toBeOrdinaryMember = () => this.store.toBeOrdinaryMember();
  updateHomeOwner = (homeId: string, owner: Owner) => this.store.updateHomeOwner(homeId, owner);
  getHomeListFromStorage = () => this.store.getHomeListFromStorage();
  /** The current home may be none of the user's any more. */
  isOwnHome = (homeId: string | null) => this.store.isOwnHome(homeId);
  setHomeList = (list: readonly HomeRecord[]) => this.store.setHomeList(list);
  addHomeToHomeList = (home: HomeRecord) => this.store.addHomeToHomeList(home);
  delHomeFromHomeList = (homeId: string) => this.store.delHomeFromHomeList(homeId);
  getCurrentHome = getCurrentHome;
  initHomeListFromCache = (onDone: Callback, onFail: Callback) =>
    this.list.initHomeListFromCache(onDone, onFail);
  initCurrentHome = (onDone?: OnHomes, onFail?: Callback, waiting?: Subscription) =>
    this.list.initCurrentHome(onDone, onFail, waiting);

  setHomeGateway = (homeId: string, serialNo: string) =>
    this.store.setHomeGateway(homeId, serialNo);
  getHomeGateway = () => this.store.getHomeGateway();
  cleanHomeGateway = () => this.store.cleanHomeGateway();

  getTuyaCountryCode = () => this.store.getTuyaCountryCode();
  setTuyaCountryCode = (code: string) => this.store.setTuyaCountryCode(code);
  getTuyaUid = () => this.store.getTuyaUid();
  setTuyaUid = (uid: string) => this.store.setTuyaUid(uid);
  getTuyaPwd = () => this.store.getTuyaPwd();
  setTuyaPwd = (pwd: string) => this.store.setTuyaPwd(pwd);
  getTuyaHomeId = () => this.store.getTuyaHomeId();
  signInToTuya = () => this.store.signInToTuya();
  setTuyaHomeInfo = (tuyaHomeId: string) => this.store.setTuyaHomeInfo(tuyaHomeId);
  getTuyaAccountHasLogin = () => this.store.getTuyaAccountHasLogin();
  setTuyaAccountHasLogin = (signedIn: boolean) => this.store.setTuyaAccountHasLogin(signedIn);

  /** The home's locks may belong to the lock platform, which has an account of its own for each home. */
  signInToLockPlatform(): void {
    const homeId = this.getHomeId();
    if (!homeId || !isPhone() || this.getTuyaAccountHasLogin()) return;
    this.api.getTuyaAccountWithCorvantAccount(homeId, 'TuyaCloud').subscribe((reply) => {
      if (reply?.code !== 200 || !reply.body.tuyaUid || homeId !== this.getHomeId()) return;
      const { countryCode, tuyaUid, tuyaPwd } = reply.body;
      this.setTuyaCountryCode(countryCode);
      this.setTuyaUid(tuyaUid);
      this.setTuyaPwd(tuyaPwd);
      this.signInToTuya();
    });
  }

  /** The credentials of the cloud's message broker, which the video lock uses, too. */
  getIotToken = () => this.iotToken;
  setIotToken = (token: IotToken) => void (this.iotToken = token);

  // What the cloud does with homes, members and gateways.

  createHome = this.api.createHome;
  createTplHome = this.api.createTplHome;
  renameHome = this.api.renameHome;
  deleteHome = this.api.deleteHome;
  setDefaultHome = this.api.setDefaultHome;
  setHomeOwner = this.api.setHomeOwner;
  exitHome = this.api.exitHome;
  getHomeList = this.api.getHomeList;
  getHomeQrcode = this.api.getHomeQrcode;
  scanCodeJoinHome = this.api.scanCodeJoinHome;
  getMemberList = this.api.getMemberList;
  deleteMember = this.api.deleteMember;
  replaceGateway = this.api.replaceGateway;
  getGatewayBackUp = this.api.getGatewayBackUp;

  // Rooms and floors.

  updateRoomsFromCloud = (homeId: string, onDone?: Callback, onFail?: Callback) =>
    this.roomLoader.updateRoomsFromCloud(homeId, onDone, onFail);
  getRoomsFromCache = (homeId: string, onDone?: Callback, onFail?: Callback) =>
    this.roomLoader.getRoomsFromCache(homeId, onDone, onFail);
  setRooms = (list: readonly RoomRecord[] = []) => void (this.model.rooms = list);
  /** With the devices that the home really has. */
  getRooms = () => [...this.model.view.rooms];
  getRoomsWithoutDevicefilter = () => [...this.model.rooms];
  getRoomById = (roomId?: string | null) => rooms.getRoomById(this.model, roomId);
  getRoomByName = (roomName: string) => rooms.getRoomByName(this.model, roomName);
  isDeviceInRoom = (deviceId: string, roomId: string) =>
    rooms.isDeviceInRoom(this.model, deviceId, roomId);
  getRoomDevices = (roomId: string) => rooms.getRoomDevices(this.model, roomId);
  getRoomNameById = (roomId: string) => rooms.getRoomNameById(this.model, roomId);
  getFormatRoomName = (name: string, floor?: string) =>
    rooms.getFormatRoomName(this.model, name, floor);
  getConstructedRooms = () => rooms.getConstructedRooms(this.model);
  getInfraredRoom = () => rooms.getInfraredRoom(this.model);
  getFloorList = () => rooms.getFloorList(this.model);
  duplicateRoomName = rooms.duplicateRoomName;

  getRoomBgImage = (roomId: string) => this.backgrounds.getRoomBgImage(roomId);
  setRoomBgImage = (roomId: string, image: RoomImage) =>
    this.backgrounds.setRoomBgImage(roomId, image);
  getRoomLook = (roomId: string) => this.backgrounds.looks()[roomId];
  deleteRoomBg = (roomId: string) => this.backgrounds.deleteRoomBg(roomId);
  syncRoomBg = () => this.backgrounds.syncRoomBg();
  getRoomBgCache = () => this.backgrounds.getRoomBgCache();
  setRoomBgCache = (fileName: string) => this.backgrounds.setRoomBgCache(fileName);
  delRoomBgCache = (fileName: string) => this.backgrounds.delRoomBgCache(fileName);

  // Devices and gateways.

  /** The same until devices, rooms or names come, go or change: a device's new state leaves it. */
  getMakeUp = (): object => this.model.view;
  /** Before, rooms only look empty. */
  hasThings = () => this.model.hasThings;
  /** All that the home has: gateways first, and the remotes of each infrared hub after it. Follows every report. */
  getDevices = () => [...this.model.view.devices];
  /** The same list for who needs only ids, types, names and icons: it follows no report. */
  getRoster = () => this.model.view.roster;
  getDevicesOfType = (type: string) => this.model.view.ofType(type);
  /** The shared records with this id: one, or the parts of a thermostat, or a touch panel and its lights. */
  getDeviceParts = (deviceId: string) => this.model.view.parts(deviceId);
  getDeviceById = (deviceId?: string | null) => devices.getDeviceById(this.model, deviceId);
  /** For whoever drops what is gone: also one that can't be shown. */
  hasDevice = (deviceId: string) => devices.hasDevice(this.model, deviceId);
  isUnclear = (deviceId: string) => devices.isUnclear(this.model, deviceId);
  /** What to say in the place of a device that can't be found. */
  wordsForMissing = (deviceId: string) =>
    this.isUnclear(deviceId) ? 'device.not_shown' : 'device.not_in_home';
  getGatewayInfo = () => this.model.mainGateway;
  isLed = () => devices.isLed(this.model);
  getGateways = () => this.model.view.gateways;
  /** The gateway that a device's commands go to, unless that is the main one. */
  getOwnGateway = (device: Pick<DeviceRecord, 'id' | 'type' | 'gateway'>) =>
    this.model.view.ownGateway(device);
  /** Whom a command to the device must name; nobody when the main gateway takes it. */
  getAddressee = (deviceId: string): string | undefined => {
    const [device = this.model.subGateways?.[deviceId]] = this.model.view.parts(deviceId);
    return device && this.getOwnGateway(device)?.id;
  };
  /** A key reaches only what hangs on its own gateway. */
  reaches = (keyId: string, targetId: string): boolean =>
    this.getAddressee(keyId) === this.getAddressee(targetId);
  getSubGateway = () => this.model.subGateways;
  /** The ids of the Zigbee sub-gateways of one hub. */
  getSubGatewaysOf = (hubId?: string) => devices.subGatewaysOf(this.model, hubId);
  getMasterTouchPanelGateway = () => this.model.view.masterGateway;
  isHomeGatewayMulti = () => devices.isHomeGatewayMulti(this.model);
  getDeviceDefaultName = (type: string): string | undefined => this.model.defaultName(type);
  duplicateDeviceNameInDevices = (deviceName: string) =>
    devices.duplicateDeviceNameInDevices(this.model, deviceName);
  hasSensorDevice = () => devices.hasSensorDevice(this.model);
  getAudibleInAlarm = () => devices.getAudibleInAlarm(this.model);
  multiBlegatewayControl = (bindGateway: string) =>
    devices.multiBlegatewayControl(this.model, bindGateway);
  getIRDevices = getIRDevices;
  getIRControlIcon = (irControlId: string, device?: DeviceRecord, isDelete?: boolean) =>
    devices.getIRControlIcon(this.model, irControlId, device, isDelete);
  parseJSON = parseJson;

  /** Touch panels, switch gateways and wired gateways. */
  get gateways(): Readonly<DeviceRecord>[] {
    return this.getGateways();
  }

  addDevice = (device: DeviceRecord) => this.intake.addDevice(device);
  addGateways = (gateway: DeviceRecord) => devices.addGateways(this.model, gateway);
  delDevice = (id: string) => devices.delDevice(this.model, id);
  setGatewayInfo = (gateway?: MainGateway) => devices.setGatewayInfo(this.model, gateway);

  // Channels, and where devices are.

  getAllEquipments = (roomId?: string) => channels.getAllEquipments(this.model, roomId);
  updateEquipmentsName = channels.updateEquipmentsName;
  getDeviceRoomId = (deviceId: string, list?: readonly Pick<RoomRecord, 'id' | 'devlists'>[]) =>
    channels.getDeviceRoomId(this.model, deviceId, list);
  getDeviceRoomName = (deviceId: string) => channels.getDeviceRoomName(this.model, deviceId);
  getWidgetSensorDevice = (stored?: readonly WidgetSensor[]) =>
    channels.getWidgetSensorDevice(this.model, stored);
  getNoRoomDeviceRoom = () => channels.getNoRoomDeviceRoom(this.model);
  getNoRoomDeviceRoom2 = () => channels.getNoRoomDeviceRoom2(this.model);
  getNoRoomDeviceFloorRoom = () => channels.getNoRoomDeviceFloorRoom(this.model);
  getSPSChilds = (device?: DeviceRecord) => sockets.getSPSChilds(this.model, device);
  isBleDeviceOverLimited = () => sockets.isBleDeviceOverLimited(this.model);

  // Live reports.

  saveShadowUpdateDevice = (event: ReplyEvent, netType?: 'mqtt' | 'wss', engmode?: boolean) =>
    this.merge.saveShadowUpdateDevice(event, netType, engmode);
  updateDevice = (entry: Partial<DeviceRecord> | null, deviceId: string) =>
    this.merge.updateDevice(entry, deviceId);

  // Users, keys and temporary passwords of the locks.

  syncLockUsersFromCloud = this.locks.syncLockUsersFromCloud.bind(this.locks);
  syncTuyaLockUsers = this.locks.syncTuyaLockUsers.bind(this.locks);
  syncLockKeysFromCloud = this.locks.syncLockKeysFromCloud.bind(this.locks);
  syncTuyaLockKeys = this.locks.syncTuyaLockKeys.bind(this.locks);
  syncTempLockKeysFromCloud = this.locks.syncTempLockKeysFromCloud.bind(this.locks);
  getLockUsers = (serialNo: string) => this.locks.getLockUsers(serialNo);
  getLockKeys = (serialNo: string) => this.locks.getLockKeys(serialNo);
  getLockKeysByType = (serialNo: string, kind: LockKeyKind) =>
    this.locks.getLockKeysByType(serialNo, kind);
  getLockTempKeys = (serialNo: string) => this.locks.getLockTempKeys(serialNo);
  forgetLockTempKey = (serialNo: string, id: string) => this.locks.forgetLockTempKey(serialNo, id);
  isExpired = (time: string) => this.locks.isExpired(time);

  // Emptying the model before it is filled anew.

  clearData = () => this.model.clearDevices();
  clearGatewayInfo = () => void (this.model.mainGateway = undefined);

  clearDeviceInfo(): void {
    this.model.clearDevices();
    this.model.clearGateways();
  }

  /** The current home is one that was made just now. */
  changeHomeClean(): void {
    this.model.enter(this.getHomeId());
    this.model.clear();
    this.cleanHomeGateway();
  }

  /** What the home-screen widgets need beside the login, which they may have renewed on their own. */
  saveDataToWidget(homeId = '', gwSerialNo = ''): void {
    this.files.saveDataToWidget({
      homeId,
      gwSerialNo: this.model.mainGateway?.id || gwSerialNo,
      clientToken: `APP-${this.userInfo.getClientId()}`,
    });
    this.userInfo.androidWidgetTrigger();
  }

  // What a link or a notice has asked the app to open.

  clearFromQSInfo = () => this.launch.clearFromQSInfo();

  get formBackground(): boolean {
    return this.launch.formBackground;
  }
  set formBackground(value: boolean) {
    this.launch.formBackground = value;
  }
  get dataExist(): boolean {
    return this.launch.dataExist;
  }
  set dataExist(value: boolean) {
    this.launch.dataExist = value;
  }
}
