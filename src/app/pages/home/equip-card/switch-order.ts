import { getDeviceType } from '../../../service/device/type-lists';
import type { Equipment } from '../../../service/model/device';
import { getSwitchIndex } from '../../../utils/switch-index';
import { thermostatPart } from '../open-status';

export type Status = 0 | 1;

/** What a tap on the card's switch asks for; a device that hasn't told its state is switched on. */
export function nextStatus(card: Readonly<Equipment>): Status {
  const { payload, type } = card;
  const held = (payload?.support ? payload[thermostatPart(type)] : payload)?.status;
  return (typeof held === 'object' ? held[getSwitchIndex(card)] : held) === 1 ? 0 : 1;
}

/** How the device is told so. */
export function statusPayload(card: Readonly<Equipment>, status: Status): object {
  if (card.payload?.support) return { [thermostatPart(card.type)]: { status } };
  const hasChannels = !['device', 'sps'].includes(getDeviceType(card));
  return { status: hasChannels ? { [getSwitchIndex(card)]: status } : status };
}
