import {
  getDeviceType,
  isCurtainMotor,
  isFreeLocationDevice,
} from '../../service/device/type-lists';
import type { Equipment } from '../../service/model/device';

/** Off, on, or neither: 2 is for devices that have no such state, and can't be switched from their card. */
export type OpenStatus = 0 | 1 | 2;

const isOn = (status: unknown): OpenStatus => (status ? 1 : 0);

/** Of the channel for which the card stands, else of the first. */
function channelStatus({ payload, switchIndex }: Readonly<Equipment>): number | undefined {
  const status = payload?.status;
  return typeof status === 'object' ? status[switchIndex ?? 1] : undefined;
}

export function openStatus(card: Readonly<Equipment>): OpenStatus {
  const { type, payload, switchIndex } = card;
  switch (type) {
    case 'Dimmer_Switch_1gang':
    case 'Dimmer_Switch_2gang':
    case 'group':
      // They know more states than these two.
      return channelStatus(card) === 1 ? 1 : 0;
    case 'TouchPanelGateway':
    case 'SwitchGateway':
      return switchIndex ? isOn(channelStatus(card)) : 2;
  }
  switch (getDeviceType(card)) {
    case 'switch':
    case 'socket':
    case 'light':
      return isFreeLocationDevice(type) ? 2 : isOn(channelStatus(card));
    case 'sps':
      return isOn(payload?.status);
    case 'device':
      // These are used rather than switched.
      if (isCurtainMotor(type) || type === 'AudibleAndVisualAlarm') return 2;
      return isOn(payload?.support ? payload[thermostatPart(type)]?.status : payload?.status);
    default:
      return 2;
  }
}

/** Where a split thermostat keeps the state of the part that has this type. */
export const thermostatPart = (type: string) =>
  type.replace('Velta', '') as 'AirCondition' | 'FloorHeating' | 'FreshAir';

/** The page of favourites beside the home page switches fewer lights, and more of the other switches. */
export function favouritesPageStatus(card: Readonly<Equipment>): OpenStatus {
  if (card.type === 'group' || getDeviceType(card) === 'light') return 2;
  if (isFreeLocationDevice(card.type)) return isOn(channelStatus(card));
  return card.payload?.support ? isOn(card.payload.status) : openStatus(card);
}
