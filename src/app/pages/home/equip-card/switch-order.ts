import { getDeviceType } from '../../../service/device/type-lists';
import type { Equipment } from '../../../service/model/device';
import { getSwitchIndex } from '../../../utils/switch-index';
import { thermostatPart } from '../open-status';

/** How a device is told to switch what its card stands for. */
export function statusPayload(card: Readonly<Equipment>, status: 0 | 1): object {
  if (card.payload?.support) return { [thermostatPart(card.type)]: { status } };
  const hasChannels = !['device', 'sps'].includes(getDeviceType(card));
  return { status: hasChannels ? { [getSwitchIndex(card)]: status } : status };
}
