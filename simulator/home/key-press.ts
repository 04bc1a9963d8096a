import { isRecord } from './merge.ts';
import type { BoundChannel, DeviceRecord, Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';

/** What a key without a state tells of itself. */
const PRESSED = 5;

/** A key that is pressed on the wall runs its scene, or else switches its channels over. */
export function pressKey(home: SimHome, device: DeviceRecord & { id: string }, key: string): void {
  const { id, type = '', payload = {} } = device;
  const own = (payload.sceneBind as Record<string, Payload> | undefined)?.[key]?.sceneId;
  const sceneId = own ?? home.sceneKeys[id]?.[key]?.autoId;
  if (sceneId) {
    // Only the main gateway knows the scenes by their numbers.
    if (!own || home.things[home.mainGateway!].devices?.[id]) home.runScene(String(sceneId));
    return;
  }
  const { bindDstAddr, bindDstEp } = (payload[key] ?? {}) as Payload;
  const bound = { deviceId: String(bindDstAddr), deviceElement: Number(bindDstEp) };
  for (const channel of home.channelKeys[id]?.[key] ?? [bound]) switchOver(home, channel);
  if (/FreeLocation|^auxSwitch/.test(type)) {
    home.change(id, { payload: { status: { [key]: PRESSED } } });
  }
}

function switchOver(home: SimHome, { deviceId, deviceElement }: BoundChannel): void {
  const status = home.device(deviceId)?.payload?.status;
  if (!isRecord(status)) return;
  home.operate(deviceId, { status: { [deviceElement]: Number(status[deviceElement]) ? 0 : 1 } });
}
