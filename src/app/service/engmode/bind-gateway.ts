import { BOUND_ELSEWHERE } from '../api/bind-in-cloud';
import type { EngmodeService } from '../engmode.service';
import { type Result, isFresh } from '../model/result';

type Ports = Pick<
  EngmodeService,
  'currSetupId' | 'installingGateway' | 'getGatewaysProcess' | 'installGateway'
>;
/** What a touch panel's code says, or what a switch gateway has told on its hotspot. */
type Identity = { qrCode: string } | { serialNo: string; randomNo: string };

/**
 * Binds a real gateway in the place of the template's `installingGateway`. The list is read right before,
 * since another phone may have bound the master meanwhile, and after anything but a yes, which may have been
 * lost. Null: nobody could say.
 */
export async function bindGateway(engmode: Ports, identity: Identity): Promise<Result | null> {
  const { currSetupId: setupId, installingGateway } = engmode;
  const gatewayId = installingGateway?.id ?? '';
  const readBound = async () => {
    const states = await engmode.getGatewaysProcess({ setupId });
    return isFresh(states) ? states.body.filter(({ status }) => status === 1) : undefined;
  };
  const done = { code: 200, body: null };
  const before = await readBound();
  if (!before) return null;
  const there = before.find((gateway) => gateway.gatewayId === gatewayId);
  if (there) {
    const isIt = 'serialNo' in identity && identity.serialNo === there.serialNo;
    return isIt ? done : { code: BOUND_ELSEWHERE, body: null };
  }
  const isMaster = before.some((gateway) => gateway.isMaster === 1) ? 0 : 1;
  const reply = await engmode.installGateway({ setupId, gatewayId, isMaster, ...identity });
  if (reply?.code === 200) return reply;
  const after = await readBound();
  return after?.some((gateway) => gateway.gatewayId === gatewayId) ? done : reply;
}
