import { keyCount } from '../../../service/device/channels';
import { getDeviceType } from '../../../service/device/type-lists';
import type { DeviceRecord, Equipment } from '../../../service/model/device';
import type { EditingScene } from '../../../service/model/scene';

/** What a key can be bound to: a channel of a device, or a scene by the gateway's number for it. */
export interface KeyTarget {
  /** As `bindingOf` tells it. */
  id: string;
  name: string;
  icon: string;
  deviceId?: string;
  channel?: number;
  sceneId?: number;
}

/** Zigbee's number for switching on and off. */
const ON_OFF = 6;

export function channelTarget({
  id,
  type,
  name = '',
  icon,
  switchIndex = 1,
}: Equipment): KeyTarget {
  return {
    id: `${id}/${switchIndex}`,
    name,
    icon: icon || type,
    deviceId: id,
    channel: switchIndex,
  };
}

export function sceneTarget({ reportId, name, icon }: EditingScene): KeyTarget {
  const sceneId = Number(reportId);
  return { id: `scene/${sceneId}`, name, icon: icon || 'at-home', sceneId };
}

/** What the key of an auxiliary switch does; a scene goes before a channel. */
export function bindingOf({ payload }: Readonly<DeviceRecord>, key: number): string | undefined {
  const sceneId = payload?.sceneBind?.[key]?.sceneId;
  if (sceneId) return `scene/${sceneId}`;
  const { bindDstAddr, bindDstEp } = payload?.[key] ?? {};
  return bindDstAddr ? `${bindDstAddr}/${bindDstEp}` : undefined;
}

export const keysBoundTo = (
  target: KeyTarget,
  devices: readonly Readonly<DeviceRecord>[],
): number =>
  devices
    .filter((device) => getDeviceType(device) === 'auxiliary')
    .flatMap((it) => Array.from({ length: keyCount(it.type) }, (_, at) => bindingOf(it, at + 1)))
    .filter((binding) => binding === target.id).length;

/** What the switch is told, in this order. A key that looks free may still hold a scene that was deleted. */
export function bindCommands(
  { payload }: Readonly<DeviceRecord>,
  key: number,
  { sceneId, deviceId, channel }: KeyTarget,
): object[] {
  if (sceneId) return [{ sceneBind: { [key]: { sceneId, action: 'Bind' } } }];
  const scene = payload?.sceneBind?.[key];
  return [
    ...(scene?.sceneId ? [{ sceneBind: { [key]: { ...scene, action: 'Unbind' } } }] : []),
    { [key]: { bindDstAddr: deviceId, bindDstEp: channel, bindFunc: ON_OFF, action: 'Bind' } },
  ];
}
