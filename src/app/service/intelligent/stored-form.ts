import { isEqual } from '../../utils/is-equal';
import { type KeyOf, ownKey } from '../../utils/lay-over';
import { isRecord } from '../../utils/shape';
import { without } from '../../utils/without';
import { recoverDeviceType } from '../device/show-type';
import {
  SecurityDeviceID,
  isCurtainMotor,
  isGateway,
  isInfraredRemote,
  isPanelGateway,
  isSpsDevice,
  isThermostatMultiDevice,
  isZigbeeDevice,
} from '../device/type-lists';
import type {
  AutomationSaveForm,
  EditingScene,
  InfraredPayload,
  SceneAction,
  SceneSaveForm,
  SceneStep,
  SceneTrigger,
  StepDevice,
  StepPayload,
} from '../model/scene';
import type { Texts } from '../text.service';
import { ALWAYS, formatUTCTimer, formatUTCValidTime } from './clock-time';
import { channelOf, hasChannels, partOf } from './device-states';

// What is built here is read by gateways, field for field.

/** What is undefined is no part of a stored record. */
const asStored = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T;

const isRemote = (device?: StepDevice) => isInfraredRemote(device?.type) || !!device?.irDeviceId;

/** What a remote's hub sends for the action; undefined while the code of the chosen state isn't known. */
export function infraredPayload(action: SceneStep): InfraredPayload | undefined {
  const { device, payload, infraredCode } = action;
  if (device?.type === 'customize') {
    return { selfcode: device.commandId ?? (payload?.['selfcode'] as string | undefined) };
  }
  return infraredCode && isEqual(infraredCode.state, payload) ? infraredCode.sent : undefined;
}

export const lacksInfraredCode = (action: SceneStep): boolean =>
  isRemote(action.device) && !action.isDelete && !action.stored && !infraredPayload(action);

// Manual scenes.

/**
 * @param gateway the id of the home's main gateway; none for an installer's template
 * @param addresseeOf the gateway of a device that hangs on another one
 */
export const formatSceneLists = (
  actions: readonly SceneStep[],
  gateway?: string,
  addresseeOf?: (deviceId: string) => string | undefined,
): SceneAction[] =>
  asStored(
    actions
      .filter(({ is_template }) => !is_template)
      .map((action) => {
        const { stored, isDelete } = action;
        if (stored) return { ...stored, isDelete };
        return sceneEntry(action, (action.id && addresseeOf?.(action.id)) || gateway);
      }),
  );

const sceneEntry = (action: SceneStep, gateway?: string) => ({
  ...action,
  ...(action.type === 'device' && deviceEntry(action, gateway)),
  ...(action.type === 'security' && {
    id: SecurityDeviceID,
    classify: 'security',
    gateway: gateway ?? '',
    payload: { ...action.payload, rangeText: undefined },
  }),
  timestamp: undefined,
  infraredCode: undefined,
});

function deviceEntry(action: SceneStep, gateway?: string): Partial<SceneAction> {
  const { device = {}, payload } = action;
  const isTemplate = gateway === undefined;
  const type = (isTemplate ? device.type : recoverDeviceType(device.type)) ?? '';
  const entry = {
    type: isTemplate ? 'device' : type,
    classify: 'device',
    gateway: gateway ?? '',
    device: { name: device.name, type, icon: device.icon } satisfies StepDevice,
  };
  if (isRemote(device)) {
    const { irDeviceId, rid } = device;
    return {
      ...entry,
      type: 'IRControl',
      id: irDeviceId,
      payload: { ...infraredPayload(action), ...(type !== 'customize' && { device: { payload } }) },
      device: { ...entry.device, gateway: device.gateway, irDeviceId, rid },
    };
  }
  if (hasChannels(device) || isSpsDevice(type)) {
    const { realType, iconDevice } = device;
    const isGatewayLight = isGateway(realType);
    return {
      ...entry,
      ...(isSpsDevice(type) && { gateway: device.gateway, lpn: 1 }),
      device: { ...entry.device, realType, ...(isGatewayLight && { iconDevice }) },
    };
  }
  if (type === 'BlemeshGateway') return { ...entry, type, gateway: action.id };
  if (partOf(payload) && !isTemplate) return { ...entry, type: device.realType ?? type };
  return entry;
}

// Automations.

/** Neither a template's empty place, nor about something that is gone. */
export const isReal = ({ is_template, isDelete }: SceneStep) => !is_template && !isDelete;

/** As a gateway takes it; the cloud wants `getAutoActions` and `getValidTimeScope` on top. */
export const formatSceneData = (scene: EditingScene, texts: Texts): AutomationSaveForm =>
  asStored({
    id: scene.id,
    name: scene.name,
    trigger: scene.conditions.filter(isReal).map((condition) => storedTrigger(condition, texts)),
    action: scene.actions
      .filter(isReal)
      .map((action) => storedAction(action, noticeOf(scene.name, texts))),
    logic: scene.logic === 'or' ? 'or' : 'and',
    validTime: formatUTCValidTime(scene.validTime ?? ALWAYS),
    icon: scene.icon,
  });

/** How a step's device is called and reached, and what only the editor knows. */
const PASSING = ['name', 'gateway', 'lpn', 'category', 'isDelete', 'is_template', 'text'];
const EDITED = ['filterDevices', 'infraredCode', 'timestamp', 'stored'];
/** What is written anew with every save. */
const WRITTEN = ['type', 'id', 'classify', 'payload', 'delay', 'device'];

/** What this app doesn't know of a stored step travels with it. */
const othersOf = (step: SceneStep) => without(step, ...PASSING, ...EDITED, ...WRITTEN);

/** What the family is told when the automation has run. */
const noticeOf = (name: string, texts: Texts) => name + texts.get('scene.executed');

const storedTrigger = (condition: SceneStep, texts: Texts) =>
  (condition.stored as SceneTrigger | undefined) ?? {
    ...othersOf(condition),
    ...triggerFields(condition, texts),
  };

function triggerFields(condition: SceneStep, texts: Texts): SceneTrigger {
  const { type, id, name, payload = {} } = condition;
  const device = { name, type: condition.device?.type };
  switch (type) {
    case 'timer':
      return { type, payload: formatUTCTimer(payload, texts) };
    case 'lock':
      return { type, id, payload: { status: payload.status }, device };
    case 'sensor':
      return {
        type: 'device',
        id,
        payload: device.type === 'AirQualitySensor' ? payload : { firstAlarm: payload.firstAlarm },
        device,
        delay: payload.delay ? payload.delay * 60 : undefined,
      };
    default:
      return { type, id, payload, device };
  }
}

const storedAction = (action: SceneStep, notice: string) =>
  action.stored ?? {
    ...othersOf(action),
    type: action.type,
    delay: action.delay || undefined,
    ...actionFields(action, notice),
  };

function actionFields(action: SceneStep, notice: string): Partial<SceneAction> {
  const { type, id, name, payload, device = {}, delay = 0 } = action;
  if (type === 'notification') return { payload: notice };
  if (type === 'scene') return { id };
  if (type !== 'device') return {};
  if (!isRemote(device)) return { id, payload, device: { ...device, name } };
  const remote = device.type === 'customize' ? device : { ...device, name, type: 'IRControl', id };
  return {
    id: device.irDeviceId,
    delay,
    payload: infraredPayload(action) as StepPayload | undefined,
    device: { ...remote, payload } as StepDevice,
  };
}

/** The actions with what the cloud needs to hand each to whoever carries it out. */
export const getAutoActions = (
  actions: readonly SceneAction[],
  mainSerial: string,
): SceneAction[] =>
  actions.map((action) => {
    const { type, id, device, classify } = action;
    // As the cloud keeps it already.
    if (classify) return action;
    if (type === 'scene' || type === 'notification') {
      return { ...action, gateway: mainSerial, classify: type };
    }
    if (!device) return action;
    const isServed = isZigbeeDevice(device.type) || isSpsDevice(device.type);
    const isLesserPanel = isPanelGateway(device.type) && device.isMaster === 0;
    return asStored({
      ...action,
      gateway: isServed ? device.gateway : isLesserPanel ? mainSerial : id,
      ...(isSpsDevice(device.type) && { lpn: 1, category: device.category }),
      classify: 'device',
      type: (isThermostatMultiDevice(device) && device.realType) || device.type || type,
    });
  });

// Both.

export type SaveForm = SceneSaveForm | AutomationSaveForm;

/** The same record with another name and icon. */
export function withLook<Form extends SaveForm>(
  form: Form,
  { name, icon }: Pick<Form, 'name' | 'icon'>,
  texts: Texts,
): Form {
  if (!('action' in form)) return { ...form, name, icon };
  const action = form.action.map((each) =>
    each.type === 'notification' ? { ...each, payload: noticeOf(name, texts) } : each,
  );
  return { ...form, name, icon, action };
}

/**
 * What tells the steps of a stored record apart: a device can take part with several channels or parts, an air
 * sensor with several limits, and a hub sends for all its remotes.
 */
export const stepKey: KeyOf = (entry) => {
  if (!isRecord(entry) || !isRecord(entry['payload'])) return ownKey(entry);
  const { id, type } = entry;
  const payload = entry['payload'] as StepPayload;
  const device = (entry['device'] ?? {}) as StepDevice;
  const which = () => {
    // A motor is told a level or a status: never both.
    if (isCurtainMotor(device.type)) return '';
    if (device.type === 'AirQualitySensor') return Object.keys(payload)[0];
    return channelOf(payload) ?? partOf(payload) ?? payload['selfcode'] ?? device.rid ?? '';
  };
  return `${id ?? type} ${which()}`;
};

/** How devices are called, drawn and reached, and their readings, are no part of what a record does. */
export const essence = (form: SaveForm) =>
  'lists' in form
    ? { ...form, lists: form.lists.map(essenceOf) }
    : { ...form, trigger: form.trigger.map(essenceOf), action: form.action.map(essenceOf) };

const essenceOf = (step: SceneAction | SceneTrigger) => ({
  ...without(step, ...PASSING),
  device: step.device?.type,
  realType: step.device?.realType,
});

/** Whether a record has changed since. */
export const isSceneChanged = (form: SaveForm, last?: SaveForm): boolean =>
  form.id === last?.id && !isEqual(essence(form), essence(last));
