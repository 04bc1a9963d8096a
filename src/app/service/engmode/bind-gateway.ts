import type { EngmodeService } from '../engmode.service';
import type { SetupGatewayState } from '../model/installation';
import { type Result, isFresh } from '../model/result';

/** Another gateway stands for this one of the template already. */
export const PLACE_TAKEN = 2021;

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
  const inPlace = (gateway: SetupGatewayState) => gateway.gatewayId === gatewayId;
  const isIt = ({ serialNo }: SetupGatewayState) =>
    'serialNo' in identity && identity.serialNo === serialNo;
  const before = await readBound();
  if (!before) return null;
  const there = before.find(inPlace);
  if (there) return isIt(there) ? done : { code: PLACE_TAKEN, body: null };
  const isMaster = before.some((gateway) => gateway.isMaster === 1) ? 0 : 1;
  const reply = await engmode.installGateway({ setupId, gatewayId, isMaster, ...identity });
  if (reply?.code === 200) return reply;
  const bound = (await readBound())?.find(inPlace);
  // A code names no serial number, but its panel is the one that has just come.
  return bound && ('qrCode' in identity || isIt(bound)) ? done : reply;
}
