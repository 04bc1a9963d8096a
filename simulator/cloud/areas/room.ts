/*
 * Serves the calls about rooms, the devices placed in them, device settings, alarm contacts and
 * the bindings of keys to scenes or channels. Rooms and bindings live in the simulated home, while
 * alarms and settings are kept here per household, by device id. Handlers look things up through
 * roomOf and alarmOf and change the returned objects in place. A room's name and device list are
 * checked before a change, and a broken rule throws a Refusal. The device config is put together
 * on each request from defaults, key bindings and saved settings.
 */
import { lengthRules, textLength } from '../../../src/app/utils/input-rules.ts';
import type { RoomRecord } from '../../home/records.ts';
import type { SimHome } from '../../home/sim-home.ts';
import type { Call, Routes } from '../call.ts';
import { kept } from '../kept.ts';
import { Refusal } from '../refusal.ts';

export interface AlarmContact {
  name: string;
  phone: string;
  address: string;
}

/** Whom the cloud calls when a device raises an alarm. The home's own alarm has the empty device id. */
const alarms = kept(
  () => ({}) as Record<string, { duressAlarmEnable: boolean; duressAlarmTargets: AlarmContact[] }>,
);

/**
 * What the app has saved for each device, laid over the defaults in configOf.
 */
const deviceSettings = kept(() => ({}) as Record<string, object>);

const MOST_ROOMS = 50;

export const roomRoutes: Routes = {
  'GET room-management/room-service': (call) => call.household.home.rooms,

  'POST room-management/room-service': (call) => {
    const { home } = call.household;
    // The 50th room is still accepted; the next is refused with 1308.
    if (home.rooms.length >= MOST_ROOMS) throw new Refusal(1308);
    checkRoomName(home, call.text('roomName'));
    return home.addRoom(call.text('roomName'));
  },

  'PUT room-management/room-service': (call) => {
    const { home } = call.household;
    const room = roomOf(home, call.text('roomId'));
    // An unchanged name skips the check, which would otherwise find this very room and refuse the
    // name as taken.
    if (room.roomName !== call.text('roomName')) checkRoomName(home, call.text('roomName'));
    room.roomName = call.text('roomName');
  },

  'DELETE room-management/room-service': (call) => {
    const { home } = call.household;
    // An unknown id is refused in roomOf, so indexOf finds the room. With -1, splice would remove
    // the last room instead.
    home.rooms.splice(home.rooms.indexOf(roomOf(home, call.text('roomId'))), 1);
  },

  'GET room-management/get-home-devices-service': (call) => placedDevices(call.household.home),

  'GET room-management/room-device-service': (call) => placedDevices(call.household.home),

  'POST room-management/room-device-service': (call) => {
    const { home } = call.household;
    const name = call.text('deviceName');
    const room = roomOf(home, call.text('roomId'));
    // A device with channels goes by their names, which stand in its icon text.
    const isNamed = (icon = '') => !icon.startsWith('[');
    // Names need to differ only within a room. The device itself is left out, so it can be placed
    // again under its own name.
    const isTaken = Object.entries(room.deviceNames).some(
      ([id, other]) => other === name && id !== call.text('deviceId') && isNamed(room.icons[id]),
    );
    // An empty name or an icon text starting with "[" is accepted even if the name occurs twice.
    if (name && isTaken && isNamed(call.text('icon'))) throw new Refusal(1305);
    home.placeDevice(room, call.text('deviceId'), name, call.text('icon'));
  },

  'PUT room-management/room-device-service': (call) => {
    const room = roomOf(call.household.home, call.text('roomId'));
    const deviceId = call.text('deviceId');
    // This route only renames; a device that isn't in the room is refused, not placed.
    if (!room.deviceIds.includes(deviceId)) throw new Refusal(400);
    room.deviceNames[deviceId] = call.text('deviceName');
    room.icons[deviceId] = call.text('icon');
  },

  // A DELETE that moves: out of one room and into another.
  'DELETE room-management/room-device-service': (call) => {
    const { home } = call.household;
    const { deviceNames, icons } = roomOf(home, call.text('source'));
    const target = roomOf(home, call.text('target'));
    const id = call.text('deviceId');
    // Name and icon move along with the device, and are empty if the source room has none for it.
    home.placeDevice(target, id, deviceNames[id] ?? '', icons[id] ?? '');
  },

  'GET room-management/device-config-service': (call) => configOf(call),

  'POST room-management/device-config-service': (call) => {
    const id = call.text('deviceId');
    // The call does one of two things: with an element it binds that key to a scene, or frees it
    // if no scene is given; without one it saves settings.
    if (call.has('element')) {
      const keys = (call.household.home.sceneKeys[id] ??= {});
      if (call.has('sceneId')) keys[call.text('element')] = { autoId: call.text('sceneId') };
      else delete keys[call.text('element')];
    } else {
      const settings = (deviceSettings(call.household)[id] ??= {});
      // Later settings are merged into earlier ones. The contacts come last, so those of the alarm
      // win over any that the call sends.
      Object.assign(settings, call.without('homeId', 'deviceId'), {
        duressAlarmTargets: alarmOf(call).duressAlarmTargets,
      });
    }
    return configOf(call);
  },

  'GET room-management/sos-button-service': (call) => unlockedAlarmOf(call),

  'PUT room-management/sos-button-service': (call) =>
    Object.assign(unlockedAlarmOf(call), { duressAlarmEnable: call.flag('enable') }),

  'POST room-management/sos-button-service': (call) => {
    const contact = {
      name: call.text('name'),
      phone: call.text('phone'),
      address: call.text('address'),
    };
    // Contacts are added and removed through alarmOf, so they can be edited even while the alarm
    // is locked.
    alarmOf(call).duressAlarmTargets.push(contact);
  },

  'DELETE room-management/sos-button-service': (call) => {
    const alarm = alarmOf(call);
    // Removes every contact of that name; an unknown name changes nothing.
    alarm.duressAlarmTargets = alarm.duressAlarmTargets.filter(
      ({ name }) => name !== call.text('name'),
    );
  },

  'GET room-management/ble-free-location-device-service': (call) =>
    call.household.home.channelKeys[call.text('macId')] ?? {},

  'POST room-management/ble-free-location-device-service': (call) => {
    const keys = (call.household.home.channelKeys[call.text('deviceId')] ??= {});
    const channels = (keys[call.text('element')] ??= []);
    // One element can drive several channels: each call adds one, while the DELETE drops the
    // element's whole list.
    channels.push({ deviceId: call.text('targetId'), deviceElement: call.number('targetElement') });
  },

  'DELETE room-management/ble-free-location-device-service': (call) => {
    delete call.household.home.channelKeys[call.text('deviceId')]?.[call.text('element')];
  },
};

const ALARMS_A_MONTH = 3;

/** After more calls for help than a month allows, the device's alarm is locked until the next. */
function unlockedAlarmOf(call: Call): ReturnType<typeof alarmOf> {
  const { home } = call.household;
  const id = call.text('deviceId');
  // Which firstAlarm value counts as a call for help depends on the type of device.
  const help = home.device(id)?.type === 'FallDetector' ? 2 : 1;
  // Midnight on the first of the current month in local time, in milliseconds. It follows the real
  // date, not the home's clock.
  const since = new Date(new Date().setDate(1)).setHours(0, 0, 0, 0);
  const raised = home.sensorRecords[id]?.filter((it) => it.firstAlarm === help && it.time >= since);
  if ((raised?.length ?? 0) > ALARMS_A_MONTH) throw new Refusal(1204);
  return alarmOf(call);
}

/**
 * The first request for a device creates its alarm, switched off and without contacts. The result
 * is the stored object itself, so changes to it last.
 */
export function alarmOf(call: Call): {
  duressAlarmEnable: boolean;
  duressAlarmTargets: AlarmContact[];
} {
  return (alarms(call.household)[call.text('deviceId')] ??= {
    duressAlarmEnable: false,
    duressAlarmTargets: [],
  });
}

/**
 * Saved settings are spread last and so override the defaults. Element numbers are keys of an
 * object, hence text, and are turned back into numbers.
 */
function configOf(call: Call): object {
  const { household } = call;
  const id = call.text('deviceId');
  const keys = Object.entries(household.home.sceneKeys[id] ?? {});
  return {
    waterDetectorAppNotify: true,
    fallDetectorDelayTime: 0,
    fallDetectorNotify: false,
    sceneBindConfigs: keys.map(([key, { autoId }]) => ({ element: Number(key), sceneId: autoId })),
    ...deviceSettings(household)[id],
  };
}

/**
 * Flattens the rooms into one list with the room id on each entry. A device that is in no room
 * doesn't appear.
 */
function placedDevices({ rooms }: SimHome): object[] {
  return rooms.flatMap(({ roomId, deviceIds, deviceNames, icons }) =>
    deviceIds.map((id) => ({ deviceId: id, deviceName: deviceNames[id], icon: icons[id], roomId })),
  );
}

/**
 * A name is a digit from 0 to 7, a dash and at least one character. The prefix doesn't count
 * towards the length but does when looking for duplicates, so "1-Kitchen" and "2-Kitchen" can both
 * exist.
 */
function checkRoomName(home: SimHome, roomName: string): void {
  if (!/^[0-7]-./.test(roomName)) throw new Refusal(400);
  if (textLength(roomName.slice(2)) > lengthRules.room_name) throw new Refusal(1309);
  if (home.rooms.some((room) => room.roomName === roomName)) throw new Refusal(1301);
}

function roomOf(home: SimHome, roomId: string): RoomRecord {
  const room = home.rooms.find((known) => known.roomId === roomId);
  if (!room) throw new Refusal(400);
  return room;
}
