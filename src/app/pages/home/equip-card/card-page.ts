import { panelOfCard } from '../../../service/device/panel-routes';
import { isCurtainMotor, isGateway, isInfraredRemote } from '../../../service/device/type-lists';
import type { Equipment } from '../../../service/model/device';
import type { PageParams } from '../../../service/navigator/navigator.service';

/** What some panels are told besides what the card knows. */
function extras(type: string): PageParams {
  if (isCurtainMotor(type)) return { switchIndex: 1 };
  if (type === 'Dimmer_Switch_Scene_1gang') return { virtual_type: type };
  const hasCodes = isInfraredRemote(type) && type !== 'customize';
  return hasCodes ? { isRepairKey: false, isTestRC: false } : {};
}

export interface CardPage {
  url: string;
  params: PageParams;
  /** Also where there is room beside the home page. */
  coversScreen?: boolean;
}

interface Caller {
  /** The address at which the card is shown, and the room of its device. */
  from: string;
  roomId?: string;
}

/** The page that a tap on the card opens: the device's panel, or without one its detail page. */
export function cardPage(card: Readonly<Equipment>, { from, roomId }: Caller): CardPage {
  const { id, type, irDeviceId, brandName } = card;
  // The lights of a switch gateway are switches.
  const isLight = type === 'SwitchGateway' && !!card.switchIndex;
  const panel = isLight ? 'switch-1gang' : panelOfCard(type);

  if (!panel) {
    const isTouchPanelScreen = isGateway(type) || undefined;
    const coversScreen = isTouchPanelScreen && type !== 'SwitchGateway';
    return { url: '/manage/equip/detail', params: { id, from, isTouchPanelScreen }, coversScreen };
  }
  const switchIndex = card.switchIndex ?? (panel === 'light' ? 1 : undefined);
  const params = { deviceId: id, switchIndex, irDeviceId, brandName, roomId, from };
  return { url: `/device/${panel}`, params: { ...params, ...extras(type) } };
}
