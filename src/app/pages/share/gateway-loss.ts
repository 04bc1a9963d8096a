import { SecurityDeviceID, isZigbeeDevice } from '../../service/device/type-lists';
import type { HomeService } from '../../service/home.service';
import { serialOf } from '../../service/model/device';
import type { Texts } from '../../service/text.service';

type Home = Pick<HomeService, 'getRoster' | 'getGatewayInfo'>;

const NOT_COUNTED = ['Gateway_COO', 'SubGateway_COO', 'group'];

/** What a home loses together with this gateway, line by line; nothing for one that stands alone. */
export function gatewayLoss(serialNo: string, home: Home, texts: Texts): string[] {
  const served = home
    .getRoster()
    .filter(({ type, gateway }) => gateway === serialNo && isZigbeeDevice(type))
    .filter(({ id, type }) => !NOT_COUNTED.includes(type) && id !== SecurityDeviceID)
    .map(({ id }) => id);
  // The parts of a thermostat share an id, and the lights of a panel bear its own.
  const count = new Set(served.filter((id) => id !== serialNo)).size;
  const isLeader = serialNo === serialOf(home.getGatewayInfo());
  return [
    ...(count ? [`${texts.get('room_detail.del_devices')}${count}`] : []),
    ...(isLeader ? [texts.get('room_detail.del_leader')] : []),
  ];
}
