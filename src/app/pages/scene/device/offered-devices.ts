/*
 * Works out what the picker lists for a scene that is being edited. Records are first narrowed by
 * radio and by how full their infrared hub is, then split into the entries a user can pick, and
 * these are narrowed by type, by the kind of search and by what other steps already use. The step
 * being edited doesn't count as used, so its own entry stays on offer. Nothing is kept between
 * calls: the result follows from the devices and the search alone.
 */
import {
  channelEntry,
  keyCount,
  ownChannel,
  splitChannels,
} from '../../../service/device/channels';
import type { DeviceGroup } from '../../../service/device/device-types';
import { getThermostatMultiEquipmentName } from '../../../service/device/show-type';
import {
  getDeviceType,
  isCurtainMotor,
  isCurtainMotorAuxSwitch,
  isFreeLocationDevice,
  isGateway,
  isPanelGateway,
  isSmartSocket,
  isSpsDevice,
  isTuyaLock,
  isZigbeeDevice,
} from '../../../service/device/type-lists';
import { hasChannels, stepChannel } from '../../../service/intelligent/device-states';
import type { DeviceRecord, Equipment } from '../../../service/model/device';
import type { EditMotion, EditingScene, SceneStep } from '../../../service/model/scene';
import { parseJson } from '../../../utils/parse-json';

export interface Search {
  /** "sensor" and "switch" for triggers, "device" for actions. */
  type: string;
  /**
   * Matters only while adding: the triggers already present then decide which radio is still
   * allowed.
   */
  isCondition: boolean;
  scene: Pick<EditingScene, 'conditions' | 'actions'>;
  /**
   * Type "edit" together with target and index names the step to be replaced; anything else counts
   * as adding.
   */
  motion: EditMotion;
  /** The only types that are wanted; none means all. */
  filter?: readonly string[];
  /** Also the keys of switches that stick anywhere. */
  withFreeKeys?: boolean;
  /**
   * Leaves the siren out of a search for actions.
   */
  isManual?: boolean;
  /**
   * Set for templates: panels and one kind of socket are split differently, and entries show their
   * type as icon.
   */
  isEngMode?: boolean;
}

const SIREN = 'AudibleAndVisualAlarm';
const CODES_PER_HUB = 5;

/**
 * Says which device groups a search covers and which types it leaves out all the same. A search
 * type without a row here finds nothing, because the group test then has no groups to match.
 */
const SEARCHES: Partial<
  Record<string, { groups: DeviceGroup[]; except: (type: string, search: Search) => unknown }>
> = {
  device: {
    groups: ['switch', 'socket', 'light', 'curtain', 'device', 'infrared', 'sps'],
    except: (type, { isManual }) => isCurtainMotorAuxSwitch(type) || (type === SIREN && isManual),
  },
  sensor: { groups: ['sensor', 'lock'], except: isTuyaLock },
  switch: {
    groups: ['switch', 'socket', 'device', 'sps', 'light'],
    except: (type) => type === SIREN || isCurtainMotor(type),
  },
};

/** What can be picked, and the infrared hubs whose remotes can't because they have enough to send. */
export function offeredDevices(devices: readonly Readonly<DeviceRecord>[], search: Search) {
  const { scene, motion, filter = [] } = search;
  const wanted = SEARCHES[search.type];
  const isAdding = motion.type !== 'edit';
  // An action may use either radio, so an empty list is passed for it and nothing is shut out.
  const isOnOtherRadio = otherRadio(isAdding && search.isCondition ? scene.conditions : []);
  // Only adding can raise the number of codes, so an edit reports no hub as full and keeps the
  // remotes on offer.
  const fullHubs = isAdding ? devices.filter(isFullHub(scene.actions)) : [];
  // The index is that of the unfiltered list, as motion.index is. Filtering either list before
  // this would spare the wrong step.
  const others = [
    ...scene.conditions.filter((_, index) => !isEdited(motion, 'condition', index)),
    ...scene.actions.filter((_, index) => !isEdited(motion, 'action', index)),
  ];
  // Radio and hub are judged on whole records, the rest on entries, since splitting can change the
  // type: a planned light carries its own. The wanted types are therefore compared after flatMap.
  const entries = devices
    .filter(({ type }) => !isOnOtherRadio(type))
    .filter(({ irDeviceId }) => !fullHubs.some(({ id }) => id === irDeviceId))
    .flatMap((device) => entriesOf(device, search))
    .filter(({ type }) => !filter.length || filter.includes(type))
    .filter((entry) => wanted?.groups.some((group) => group === getDeviceType(entry)))
    .filter((entry) => !wanted?.except(entry.type, search))
    .filter((entry) => !others.some((step) => isAbout(step, entry)));
  return { entries, fullHubs };
}

const isEdited = (motion: EditMotion, target: EditMotion['target'], index: number) =>
  motion.type === 'edit' && motion.target === target && motion.index === index;

const isBluetooth = (type?: string) => isSpsDevice(type) || isSmartSocket(type);
/**
 * Bluetooth is asked first, so a type that both lists know counts as Bluetooth. A type that
 * neither knows, like the lock in the tests, passes beside either radio.
 */
const isZigbee = (type?: string) => !isBluetooth(type) && (isZigbeeDevice(type) || isGateway(type));

/** No gateway hears both radios, so the triggers of one automation keep to one. */
function otherRadio(conditions: readonly SceneStep[]): (type: string) => boolean {
  // Steps without a device or a type are skipped and so don't decide the radio.
  const types = conditions.flatMap(({ device }) => device?.type ?? []);
  // What is returned tests for the radio to shut out, not for the one to keep: a Zigbee trigger
  // gives isBluetooth.
  if (types.some(isZigbee)) return isBluetooth;
  return types.some(isBluetooth) ? isZigbee : () => false;
}

/**
 * Counts the actions whose remote belongs to this hub. Four leave room for one more; five or more
 * make it full.
 */
const isFullHub =
  (actions: readonly SceneStep[]) =>
  ({ id }: DeviceRecord) =>
    actions.filter(({ device }) => device?.irDeviceId === id).length >= CODES_PER_HUB;

/** A device's channels, its learned keys, or itself. */
function entriesOf(device: Readonly<DeviceRecord>, search: Search): Equipment[] {
  const { type, name, realType } = device;
  const group = getDeviceType(device);
  if (isFreeLocationDevice(type)) {
    // Without withFreeKeys the length is 0, so the switch yields no entry at all instead of one
    // for the whole device. The "auxSwitch" types yield none in either case.
    const keys = search.withFreeKeys && !type.startsWith('auxSwitch') ? keyCount(type) : 0;
    return Array.from({ length: keys }, (_, index) => ({
      ...channelEntry(device, index + 1),
      name: ownChannel(device, index + 1)?.name || `${name}${index + 1}`,
    }));
  }
  if (search.isEngMode && isPanelGateway(type)) return plannedLights(device);
  // Only the first channel is offered in a template, so this has to come before the general split.
  if (search.isEngMode && realType === 'VeltaSocket_2gang') return [channelEntry(device, 1)];
  if (hasChannels(device)) return splitChannels(device);
  // A light without channels is addressed as channel 1, which makes both its payload and the
  // comparison in isAbout go by channel.
  if (group === 'light') return [{ ...device, switchIndex: 1 }];
  // One entry for each learned key, such as "Beamer-On" for key "On". A remote that has learned
  // nothing yields none.
  if (type === 'customize') {
    return (device.command ?? []).map((key) => ({
      ...device,
      name: `${name}-${key.name}`,
      icon: type,
      commandId: key.id,
    }));
  }
  // The icon field of a thermostat may hold the list of its parts.
  const showsType = search.isEngMode || group === 'infrared' || device.icon?.startsWith('[');
  // Outside templates a thermostat part shows its own name; where there is none, the device's name
  // stays.
  const ownName = (!search.isEngMode && getThermostatMultiEquipmentName(device)) || name;
  return [{ ...device, name: ownName, icon: showsType ? type : device.icon }];
}

/** In a template, only the panel's list tells of its two lights, which come last in it. */
function plannedLights(panel: Readonly<DeviceRecord>): Equipment[] {
  const list = parseJson(panel.icon);
  // With four items in the list, those at 2 and 3 become channels 1 and 2. Anything but a list
  // gives no lights, and an empty item falls back to the panel's type.
  const lights = Array.isArray(list) ? (list.slice(-2) as (Partial<Equipment> | null)[]) : [];
  return lights.map((light, index) => ({
    ...channelEntry(panel, index + 1),
    type: light?.type ?? panel.type,
  }));
}

/**
 * Tells whether a step already uses an entry. The id alone isn't enough, as channels, learned keys
 * and thermostat parts share the id of their device.
 */
function isAbout(step: SceneStep, entry: Equipment): boolean {
  const { device } = step;
  // One air sensor may watch several limits.
  if (!device || (device.id ?? step.id) !== entry.id || entry.type === 'AirQualitySensor')
    return false;
  // Channels start at 1, so a missing index is falsy and the entry is compared by other means.
  if (entry.switchIndex) return stepChannel(step) === entry.switchIndex;
  if (entry.type === 'customize') return device.commandId === entry.commandId;
  // Other devices are matched by id already. "Velta" entries need the type as well, or choosing
  // the air conditioning would hide the floor heating.
  return !entry.type.startsWith('Velta') || device.type === entry.type;
}
