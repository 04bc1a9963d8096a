import { channelIcons } from '../../utils/device-icon-util';
import { parseJson } from '../../utils/parse-json';
import { isRecord, text } from '../../utils/shape';
import { channelEntry, channelName, ownChannel } from '../device/channels';
import { recoverDeviceType } from '../device/show-type';
import {
  SecurityDeviceID,
  getDeviceType,
  isPanelGateway,
  isThermostatMultiDevice,
} from '../device/type-lists';
import type { DeviceRecord } from '../model/device';
import type { SceneStep, StepDevice, StepPayload } from '../model/scene';
import { WHOLE_HOUSE } from '../model/security';
import type { SecurityService } from '../security.service';
import { formatLocalTimer } from './clock-time';
import { channelOf, hasChannels, partOf } from './device-states';
import { storedActions } from './stored-actions';

// Stored triggers and actions, read with the names that their devices bear now. What has left the home
// since keeps the name that it had, and is marked.

type Device = Readonly<DeviceRecord>;
/** What a step can be about. */
export type Meant = 'device' | 'scene' | 'range';

/** What triggers and actions can be about. Make one for a whole list of records. */
export class Surroundings {
  private readonly byId = new Map<string | undefined, Device[]>();

  /**
   * @param isEngMode the devices are those of a template, whose panels know nothing of their lights
   * @param isGone whether what isn't among these has left the home, and isn't only unknown here
   */
  constructor(
    readonly devices: readonly Device[],
    readonly ranges: Pick<SecurityService, 'getRangeText' | 'isValidRange'>,
    readonly scenes: readonly { id: string; reportId?: number; name?: string }[] = [],
    readonly isEngMode = false,
    readonly isGone: (id: string, kind: Meant) => boolean = () => true,
  ) {
    for (const device of devices) this.byId.set(device.id, [...this.withId(device.id), device]);
  }

  /** The parts of a split thermostat share an id, and so do a panel and its lights. */
  withId(id?: string): readonly Device[] {
    return this.byId.get(id) ?? [];
  }
}

export const getSceneActions = (stored: unknown, around: Surroundings): SceneStep[] =>
  read(stored, around, (action) => {
    if (action.id === SecurityDeviceID) return armingAction(action, around);
    const own = around.withId(action.id);
    const device = isPanelGateway(action.device?.realType)
      ? own.find(({ type }) => isPanelGateway(type))
      : (sameType(action, around) ?? own.find((other) => !isThermostatMultiDevice(other)));
    if (action.device?.type === 'customize') return learnedKey(action, around);
    if (device?.type === 'IRControl' || action.device?.irDeviceId) {
      const { device: chosen, ...sent } = action.payload ?? {};
      return remoteKey(action, (chosen as Pick<SceneStep, 'payload'>)?.payload, sent, around);
    }
    const keepsStored = around.isEngMode && getDeviceType(device) === 'gateway';
    return withDevice(action, keepsStored ? (action.device as Device) : device);
  });

export const getAutomationActions = (stored: unknown, around: Surroundings): SceneStep[] =>
  read(stored, around, (action) => {
    if (action.type === 'notification') return action;
    if (action.type === 'scene') return sceneAction(action, around);
    if (action.type !== 'device') return undefined;
    const state = action.device?.payload as StepPayload | undefined;
    const isRemote = around.withId(action.id)[0]?.type === 'IRControl' || action.device?.irDeviceId;
    if (isRemote && !state) return undefined;
    if (action.device?.type === 'customize') return learnedKey(action, around);
    if (isRemote) return remoteKey(action, state, action.payload, around);
    return withDevice(action, sameType(action, around));
  });

export const getAutomationConditions = (stored: unknown, around: Surroundings): SceneStep[] =>
  read(stored, around, (trigger) => {
    if (trigger.type === 'timer') {
      return { ...trigger, payload: formatLocalTimer(trigger.payload ?? {}) };
    }
    if (trigger.type !== 'device' && trigger.type !== 'lock') return undefined;
    const condition = withDevice(trigger, sameType(trigger, around));
    if (getDeviceType(condition.device) !== 'sensor') return condition;
    const { delay, payload, ...sensor } = condition;
    return {
      ...sensor,
      type: 'sensor',
      payload: { ...payload, ...(delay && { delay: delay / 60 }) },
    };
  });

/**
 * What isn't found keeps its stored form, in which it is saved: it may only be unknown here.
 * @param readOne marks what it doesn't find; nothing for what this version doesn't know
 */
function read(
  stored: unknown,
  around: Surroundings,
  readOne: (step: SceneStep) => SceneStep | undefined,
): SceneStep[] {
  const entries = storedActions(stored);
  return steps(entries).map((step, place) => {
    const told = readOne(step);
    if (told && !told.isDelete) return told;
    const isDelete = !!told && around.isGone(...meantBy(step));
    return { ...(told ?? step), stored: entries[place], isDelete };
  });
}

function meantBy({ type, id = '', device, payload }: SceneStep): [id: string, kind: Meant] {
  if (id === SecurityDeviceID) return [String(payload?.rangeID), 'range'];
  if (type === 'scene') return [id, 'scene'];
  return [[id, device?.rid, payload?.['selfcode']].join(), 'device'];
}

/** Takes a list or its JSON text. The kind of an action may stand beside its type, which is then the device's. */
export const steps = (stored: unknown): SceneStep[] =>
  storedActions(stored).map(
    ({ classify, type, id, payload, device, ...rest }) =>
      ({
        ...rest,
        type:
          type === 'scene' || type === 'notification'
            ? type
            : text(classify) || text(type) || 'device',
        ...(id !== undefined && { id }),
        ...(isRecord(payload) && { payload: withoutOddDays(payload) }),
        ...(id === SecurityDeviceID &&
          typeof payload === 'string' && { payload: parseJson(payload) || {} }),
        ...(isRecord(device) && { device: withTexts(device) }),
      }) as SceneStep,
  );

function withoutOddDays({ repeat, ...payload }: Record<string, unknown>) {
  return { ...payload, ...(Array.isArray(repeat) && { repeat }) };
}

/** The fields by which rules ask what a device is. */
function withTexts(device: Record<string, unknown>) {
  const read = { ...device };
  for (const field of ['type', 'realType', 'name', 'icon']) {
    if (read[field] !== undefined && typeof read[field] !== 'string')
      read[field] = text(read[field]);
  }
  return read;
}

function sameType({ id, device, payload }: SceneStep, around: Surroundings): Device | undefined {
  const isSplit = device?.type === 'ThermostatMulti' || device?.type === 'ThermostatDual';
  const type = recoverDeviceType(isSplit ? partOf(payload) : device?.type);
  const own = around.withId(id);
  // In a template, no record but the panel's own stands for its lights.
  if (around.isEngMode && type === 'Switch_2gang' && isPanelGateway(own[0]?.type)) {
    return { ...channelEntry(own[0], channelOf(payload) ?? 1), type: 'VeltaSwitch_2gang' };
  }
  return own.find((other) => recoverDeviceType(other.type) === type);
}

function withDevice(step: SceneStep, device: Device | undefined): SceneStep {
  if (!device) {
    const name = step.device?.name ?? step.name ?? '';
    return { ...step, name, device: step.device ?? {}, isDelete: true };
  }
  const own = { ...device, ...partMeant(device, step.payload) };
  return { ...step, name: own.name ?? '', device: own, isDelete: false };
}

/** The name of the channel or the part that is meant, where the device has any. */
function partMeant(device: Device, payload?: StepPayload) {
  if (isThermostatMultiDevice(device)) {
    const part = channelIcons(device.icon)?.find((entry) => entry?.icon === device.type);
    return { name: part?.name || device.name };
  }
  const switchIndex = channelOf(payload);
  if (!switchIndex || !hasChannels(device)) return {};
  if (isPanelGateway(device.realType)) return { switchIndex };
  const icon = ownChannel(device, switchIndex)?.icon || device.type;
  return { name: channelName(device, switchIndex), icon, switchIndex };
}

function sceneAction(action: SceneStep, { scenes }: Surroundings): SceneStep {
  const meant = String(action.id);
  const scene = scenes.find(({ id, reportId }) => id === meant || String(reportId) === meant);
  return { ...action, name: scene?.name ?? '', isDelete: !scene };
}

function armingAction({ id, payload = {} }: SceneStep, around: Surroundings): SceneStep {
  const { ranges, devices } = around;
  const arming = { id, type: 'security', name: 'Security' };
  if (!Number(payload.enable)) {
    return { ...arming, payload, isDelete: !ranges.isValidRange(WHOLE_HOUSE, devices) };
  }
  const { rangeID } = payload;
  const rangeText = ranges.getRangeText(rangeID);
  return {
    ...arming,
    payload: { ...payload, rangeText },
    isDelete: !rangeText || (!!rangeID && !ranges.isValidRange(rangeID, devices)),
  };
}

/** A stored action names the hub. Of its remote it may hold no more than the number in the code library. */
function remoteOf({ id: hub, device = {} }: SceneStep, around: Surroundings): Device | undefined {
  // After a move of its hub, another hub's remote may have the id that it had.
  const isOwn = ({ irDeviceId = hub }: Device) => irDeviceId === hub;
  const named = around.withId(device.id ?? device.rid).find(isOwn);
  if (named || !device.rid) return named;
  return around.devices.find(({ rid, irDeviceId }) => rid === device.rid && irDeviceId === hub);
}

function remoteKey(
  action: SceneStep,
  state: StepPayload | undefined,
  sent: StepPayload | undefined,
  around: Surroundings,
): SceneStep {
  const remote = remoteOf(action, around);
  const device: StepDevice = { ...(remote ?? action.device) };
  const hasCode = sent?.['code'] || sent?.['selfcode'];
  return {
    ...action,
    id: device.id ?? action.id,
    name: device.name,
    device,
    payload: state,
    isDelete: !remote,
    ...(!!hasCode && { infraredCode: { state, sent: sent as object } }),
  };
}

function learnedKey(action: SceneStep, around: Surroundings): SceneStep {
  const remote = remoteOf(action, around);
  const key = remote?.command?.find(({ id }) => id === action.payload?.['selfcode']);
  if (!remote || !key) return withDevice({ ...action, id: '' }, undefined);
  const name = `${remote.name}-${key.name}`;
  const device = { ...remote, name, commandId: key.id };
  return { ...action, id: remote.id, name, device, isDelete: false };
}
