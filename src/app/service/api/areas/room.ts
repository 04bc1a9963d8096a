import { dictionary, flag, list, number, record, text } from '../../../utils/shape';
import { contactAlarm } from '../../model/alarm';
import { cloudRooms } from '../../model/home';
import type { Cloud } from './cloud';

const describeDevice =
  (cloud: Cloud) =>
  (
    homeId: string,
    roomId: string,
    deviceId: string,
    type: string,
    icon: string,
    deviceName: string,
  ) =>
    cloud.put('room-management/room-device-service', {
      homeId,
      roomId,
      deviceId,
      type,
      icon,
      deviceName,
    });

/** Rooms, what devices are called in them, and the devices' settings that the cloud keeps. */
export const room = (cloud: Cloud) => ({
  getRooms: (homeId: string) =>
    cloud.get('room-management/room-service', { homeId }, cloudRooms(cloud.log)),

  /** `roomName` with its floor, "2-Kitchen". 1301: name taken; 1303: no such home; 1308: no more rooms. */
  addRoom: (roomName: string, homeId: string) =>
    cloud.post('room-management/room-service', { roomName, homeId }),

  /** 1301: name taken. */
  modifyRoom: (homeId: string, roomId: string, roomName: string) =>
    cloud.put('room-management/room-service', { homeId, roomId, roomName }),

  deleteRoom: (roomId: string, homeId: string) =>
    cloud.delete('room-management/room-service', { roomId, homeId }),

  getDeviceList: (homeId: string) =>
    cloud.get('room-management/get-home-devices-service', { homeId }),

  getDevicesFromRoom: (homeId: string) =>
    cloud.get('room-management/room-device-service', { homeId }),

  /** `type` is "gateway", "ble" or "lock". 1303: no such home; 1305: name taken. */
  createDeviceInRoom: (device: {
    homeId: string;
    roomId: string;
    deviceId: string;
    type: string;
    icon: string;
    deviceName: string;
  }) => cloud.post('room-management/room-device-service', device),

  renameDeviceInRoom: describeDevice(cloud),

  /** `icon` also carries the names and icons of channels, and the remotes of an infrared hub, as JSON text. */
  setDeviceIconInRoom: describeDevice(cloud),

  moveDeviceToAnotherRoom: (
    homeId: string,
    source: string,
    target: string,
    type: string,
    deviceId: string,
  ) =>
    cloud.delete('room-management/room-device-service', { homeId, source, target, type, deviceId }),

  /** 1204: alarms are switched off until next month. */
  getDeviceConfig: (deviceId: string, homeId: string) =>
    cloud.get(
      'room-management/device-config-service',
      { deviceId, homeId },
      record({
        waterDetectorAppNotify: flag,
        fallDetectorDelayTime: number,
        fallDetectorNotify: flag,
      }),
    ),

  postDeviceConfig: (config: {
    homeId: string;
    deviceId: string;
    waterDetectorAppNotify: boolean;
  }) => cloud.post('room-management/device-config-service', config),

  /** The delay in seconds. 1204: alarms are switched off until next month. */
  postFallDetectorTime: (
    fallDetectorDelayTime: number | undefined,
    fallDetectorNotify: boolean | undefined,
    deviceId: string,
    homeId: string,
  ) =>
    cloud.post(
      'room-management/device-config-service',
      { fallDetectorDelayTime, fallDetectorNotify, deviceId, homeId },
      contactAlarm,
    ),

  getDimmerSwitchSceneList: (homeId: string, deviceId: string) =>
    cloud.get(
      'room-management/device-config-service',
      { homeId, deviceId },
      record({ sceneBindConfigs: list(record({ element: number, sceneId: text })) }),
    ),

  bindDimmerSwitchScene: (key: {
    homeId: string;
    deviceId: string;
    element: number;
    sceneId: string;
  }) => cloud.post('room-management/device-config-service', key),

  unbindDimmerSwitchScene: (homeId: string, deviceId: string, element: number) =>
    cloud.post('room-management/device-config-service', { homeId, deviceId, element }),

  /** 1204: alarms are switched off until next month. */
  getSOSButtonAlertStatus: (homeId: string, deviceId: string) =>
    cloud.get('room-management/sos-button-service', { homeId, deviceId }, contactAlarm),

  /** 1204: alarms are switched off until next month. */
  changeSOSButtonAlertStatus: (homeId: string, deviceId: string, enable: boolean) =>
    cloud.put('room-management/sos-button-service', { homeId, deviceId, enable }, contactAlarm),

  /** An empty `deviceId` stands for the home's security alarm. */
  addSOSEmergencyContact: (
    homeId: string,
    deviceId: string,
    phone: string,
    name: string,
    address: string,
  ) => cloud.post('room-management/sos-button-service', { homeId, deviceId, phone, name, address }),

  /** An empty `deviceId` stands for the home's security alarm. */
  deleteSOSEmergencyContact: (homeId: string, deviceId: string, name: string) =>
    cloud.delete('room-management/sos-button-service', { homeId, deviceId, name }),

  /** The bound channels by key number. */
  getBleFreeLocationBindDevices: (homeId: string, macId: string) =>
    cloud.get(
      'room-management/ble-free-location-device-service',
      { homeId, macId },
      dictionary(list(record({ deviceId: text, deviceElement: number }))),
    ),

  /** Binds key `element` of the switch `deviceId` to channel `targetElement` of `targetId`. */
  bindDevicesForBleFreeLocation: (
    homeId: string,
    element: number,
    deviceId: string,
    targetId: string,
    targetElement: number,
  ) =>
    cloud.post('room-management/ble-free-location-device-service', {
      homeId,
      element,
      deviceId,
      targetId,
      targetElement,
    }),

  unbindDevicesForBleFreeLocation: (homeId: string, deviceId: string, element: number) =>
    cloud.delete('room-management/ble-free-location-device-service', { homeId, deviceId, element }),
});
