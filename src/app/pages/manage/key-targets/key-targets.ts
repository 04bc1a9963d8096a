import type { CmdApiService } from '../../../service/cmd/cmd-api.service';
import {
  SUPPROT_CUTAINSWITCH_BIND_MOTOR_NUM,
  SUPPROT_DEVICE_BIND_AUX_NUM,
  SUPPROT_LIGHTGROUP_BIND_NUM,
} from '../../../service/device/capabilities';
import { keysOf } from '../../../service/device/channels';
import type { DeviceRecord } from '../../../service/model/device';
import type { LinkageRecord } from '../../../service/model/scene';

/** What a key can be bound to. */
export interface Target {
  id: string;
  name: string;
  icon: string;
  isGroup?: boolean;
}

export interface KeyChange {
  device: Pick<DeviceRecord, 'id' | 'type'>;
  channel: number;
  action: 'Bind' | 'Unbind';
  /** To bind: all that the key is to drive. To unbind: the one that goes. */
  targets: readonly Pick<Target, 'id' | 'isGroup'>[];
  /** What the key has now. */
  binding: Binding;
}

/** How keys are bound to one kind of thing. */
export interface TargetKind {
  texts: Record<'title' | 'add' | 'note' | 'none', string>;
  icon: string;
  bindPage: string;
  /** How many one key drives, and by how many keys one of them is driven. */
  perKey: number;
  perTarget: number;
  targetsIn(devices: readonly DeviceRecord[], groups: readonly LinkageRecord[]): Target[];
  send(api: CmdApiService, change: KeyChange): boolean;
}

export interface Binding {
  ids: string[];
  isGroup: boolean;
}

// `bindDstMode`: what the address of a binding names.
const GROUP = 1;
const DEVICE = 3;

const ofType = (devices: readonly DeviceRecord[], wanted: string): Target[] =>
  devices
    .filter(({ type }) => type === wanted)
    .map(({ id, name = '', icon, type }) => ({ id, name, icon: icon || type }));

export const MOTORS: TargetKind = {
  texts: {
    title: 'device.curtain_motor_bind',
    add: 'device_setting.bind_motor',
    note: 'device_setting.motors_tip',
    none: 'device_setting.no_motor',
  },
  icon: 'CurtainMotor',
  bindPage: '/manage/curtain-motor-bind',
  perKey: SUPPROT_CUTAINSWITCH_BIND_MOTOR_NUM,
  perTarget: SUPPROT_DEVICE_BIND_AUX_NUM,
  // A key reaches only the motors of its own radio.
  targetsIn: (devices) => ofType(devices, 'CurtainMotor'),
  send(api, { device: { id, type }, channel, action, targets, binding }) {
    const isGroup = (action === 'Bind' ? targets : binding.ids).length > 1;
    return api.configCurtainMotorAuxSwithPayload(id, type, isGroup ? 'Group' : 'Device', {
      [channel]: {
        bindDstEp: 1,
        bindFunc: 102,
        action,
        bindDstMode: isGroup ? GROUP : DEVICE,
        bindDstAddr: targets.map((motor) => motor.id),
      },
    });
  },
};

export const LIGHTS: TargetKind = {
  texts: {
    title: 'device.smart_lighting_bind',
    add: 'device_setting.bind_light',
    note: 'device_setting.lights_tip',
    none: 'device_setting.no_light',
  },
  icon: 'group',
  bindPage: '/manage/light-group-bind',
  perKey: SUPPROT_LIGHTGROUP_BIND_NUM,
  perTarget: Infinity,
  targetsIn: (devices, groups) => [
    ...groups.map(({ id, name = '' }) => ({ id, name, icon: 'group', isGroup: true })),
    ...ofType(devices, 'Light_1gang'),
  ],
  send: (api, { device: { id, type }, channel, action, targets: [target] }) =>
    api.configLightGroupPayload(id, type, action, {
      [channel]: {
        bindDstEp: 1,
        bindFunc: type.startsWith('Dimmer_Switch') ? 8 : 6,
        action,
        bindDstMode: target.isGroup ? GROUP : DEVICE,
        bindDstAddr: target.id,
      },
    }),
};

/** What a record or a report tells of a key; nothing when it doesn't mention the key. */
export function bindingOf(
  { payload }: Partial<DeviceRecord>,
  channel: number,
): Binding | undefined {
  const key = payload?.[channel];
  if (key === undefined) return undefined;
  const ids = [key?.bindDstAddr ?? []].flat().filter(Boolean).map(String);
  return { ids, isGroup: key?.bindDstMode === GROUP };
}

/** How many keys of the home drive it. */
export const keysBoundTo = (id: string, devices: readonly DeviceRecord[]): number =>
  devices.flatMap((device) =>
    keysOf(device).filter(({ channel }) => bindingOf(device, channel)?.ids.includes(id)),
  ).length;
