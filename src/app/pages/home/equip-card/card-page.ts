import { infraredType } from '../../../service/device/type-lists';
import type { Equipment } from '../../../service/model/device';
import type { PageParams } from '../../../service/navigator/navigator.service';

/** Devices that have no panel open their settings. */
const SETTINGS = 'equip/detail';

/** What a card opens, by the type of its device: the first line that matches holds. */
const PAGES: readonly (readonly [types: RegExp, page: string])[] = [
  [/^(Velta)?AirCondition$/, 'air-conditioner'],
  [/^(Velta)?FreshAir$/, 'fresh-air'],
  [/^(Velta)?FloorHeating$/, 'floor-heating'],
  [/^(PIR|Door|HumanPresence)Sensor$/, 'pir-sensor'],
  [/^(Water|Smoke|CombustibleGas|InfraredCurtain|Fall)Detector$/, 'pir-sensor'],
  [/^(Socket_[13]|VeltaSocket_[12])gang$/, 'socket'],
  [/^(Velta)?Curtain_|^[Cc]urtainMotor/, 'curtain'],
  [/^(Light_1gang|group|Dimmer_Switch_[12]gang)$/, 'light'],
  [/^IRControl$/, 'ir-controller'],
  [/^tv$/, 'television'],
  [/^setbox$/, 'setbox'],
  [/^a_c$/, 'air-conditioner-infrared'],
  [/^fan$/, 'midea-fan'],
  [/^internet_box$/, 'internet-box'],
  [/^customize$/, 'infrared/customize'],
  [/^TrackSocket$/, 'track-socket'],
  [/^SmartRCBO$/, 'smart-rcbo'],
  [/^MODBUS$/, 'circuit-breaker'],
  [/^Lock(?!_K251H_K251P)/, 'lock'],
  [/^Gateway_COO$/, 'gateway-panel'],
  [/^BlemeshGateway$/, 'sps'],
  [/^BlemeshFreeLocationSwitch_/, 'blefree-switch'],
  [/^AirQualitySensor$/, 'air-quality-sensor'],
  [/^(TouchPanelGateway|HalvoGateway_KQ4|SwitchGateway)$/, SETTINGS],
  [/^(SosSensor|AudibleAndVisualAlarm|ThirdPartyDevice|auxSwitch_.*)$/, SETTINGS],
  [/Scene/, 'remote-controller'],
  [/^(non|Blemesh|Velta)?Switch/, 'switch-1gang'],
  [/^Auxiliary/, 'auxiliary-switch'],
];

/** What some pages are told besides what the card knows. */
const EXTRAS: readonly (readonly [types: RegExp, params: PageParams])[] = [
  [/^[Cc]urtainMotor(_|$)/, { switchIndex: 1 }],
  [/^Dimmer_Switch_Scene_1gang$/, { virtual_type: 'Dimmer_Switch_Scene_1gang' }],
  [
    new RegExp(`^(${infraredType.filter((type) => type !== 'customize').join('|')})$`),
    { isRepairKey: false, isTestRC: false },
  ],
];

export interface CardPage {
  url: string;
  params: PageParams;
}

interface Caller {
  /** The address at which the card is shown, and the room of its device. */
  from: string;
  roomId?: string;
  /** `getNavRouteHeader`: pages open beside the home page if there is room. */
  header(route: string, isSub?: boolean): string;
}

/** The page that a tap on the card opens; a few kinds of device have none. */
export function cardPage(
  card: Readonly<Equipment>,
  { from, roomId, header }: Caller,
): CardPage | undefined {
  const { id, type, irDeviceId, brandName } = card;
  const find = <T>(table: readonly (readonly [RegExp, T])[]) =>
    table.find(([types]) => types.test(type))?.[1];
  // The lights of a switch gateway are switches.
  const isLight = type === 'SwitchGateway' && !!card.switchIndex;
  const page = isLight ? 'switch-1gang' : find(PAGES);

  if (page === SETTINGS) {
    const isTouchPanelScreen = type.includes('Gateway') || undefined;
    const coversScreen = isTouchPanelScreen && type !== 'SwitchGateway';
    const url = (coversScreen ? '/manage/' : header('/manage/', true)) + page;
    return { url, params: { id, from, isTouchPanelScreen } };
  }
  const switchIndex = card.switchIndex ?? (page === 'light' ? 1 : undefined);
  const params = { deviceId: id, switchIndex, irDeviceId, brandName, roomId, from };
  return page
    ? { url: header('/device/') + page, params: { ...params, ...find(EXTRAS) } }
    : undefined;
}
