/*
 * Builds the first name and icon of each channel, in one list for the usual way of adding and
 * another for an installer. An undefined result means one name for the whole device, which is not
 * the same as an empty list. Both lists number keys through channels(), but only the usual one
 * knows panel gateways and thermostats, and only the installer's reads names stored in the icon
 * text.
 */
import { keyCount } from '../../../service/device/channels';
import { getDeviceDefaultIcon } from '../../../service/device/icons';
import { VELTA_FIVE_PIN_SOCKET } from '../../../service/device/type-derivation';
import { getDeviceType, isPanelGateway } from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import type { Texts } from '../../../service/text.service';
import { channelIcons } from '../../../utils/device-icon-util';
import { languageRow } from '../../../utils/languages';
import type { ChannelTile } from '../../manage/equip-detail/channel-tiles';

// What the channels of a new device are called at first. Nothing for a device with one name.

export type NewThing = Pick<DeviceRecord, 'type' | 'modelId' | 'icon' | 'payload'> & {
  name: string;
};

/** By the bits of a thermostat's `support`. */
const THERMOSTAT_PARTS = ['VeltaAirCondition', 'VeltaFloorHeating', 'VeltaFreshAir'];

const hasKeys = (thing: NewThing) => ['switch', 'socket', 'curtain'].includes(getDeviceType(thing));

const channels = (thing: NewThing, count: number, nameOf: (channel: number) => string) =>
  Array.from({ length: count }, (_, index) => ({
    name: nameOf(index + 1),
    icon: getDeviceDefaultIcon(thing, index + 1),
  }));

export function firstChannels(thing: NewThing, texts: Texts): ChannelTile[] | undefined {
  const { type, name, modelId, payload } = thing;
  if (isPanelGateway(type)) {
    const lights = [1, 2].map((channel) => ({
      name: `${texts.get('device_type.light')}${channel}`,
      icon: 'VeltaSwitch_1gang',
      supportIcon: true,
    }));
    // The gateway itself stands first, so the stored list has three entries;
    // SelectGatewayComponent relies on that to find its name.
    return [{ name, icon: type, supportIcon: false }, ...lights];
  }
  if (type === 'ThermostatMulti' || type === 'ThermostatDual') {
    const support = Number(payload?.support);
    // Support 5 has bits 0 and 2, which gives air conditioning and fresh air. A missing support
    // becomes NaN, fails the comparison and gives an empty list, as does a value above 7.
    return THERMOSTAT_PARTS.filter((_, bit) => support <= 7 && support & (1 << bit)).map(
      (icon) => ({ name: texts.get(`device_type.${icon}`), icon, supportIcon: false }),
    );
  }
  if (!hasKeys(thing)) return undefined;
  const count = modelId === VELTA_FIVE_PIN_SOCKET ? 1 : keyCount(type);
  return channels(thing, count, (channel) => (count === 1 ? name : `${name}${channel}`));
}

/** For an installer: those that the gateway has, or else numbered ones. */
export function trialChannels(thing: NewThing, texts: Texts): ChannelTile[] | undefined {
  if (!hasKeys(thing)) return undefined;
  const { type, name } = thing;
  const blank = languageRow(texts.language).gap;
  const usual = channels(thing, keyCount(type), (channel) => {
    // The first channel keeps the device's name, and channels 2 and 3 become USB 1 and USB 2.
    if (type === 'Socket_3gang' && channel > 1) return `USB${blank}${channel - 1}`;
    return type.includes('Socket_') ? name : `${name}${blank}${channel}`;
  });
  // A stored entry may be null or lack a part; the usual one at the same index fills the gap.
  const stored = channelIcons(thing.icon)?.map((channel, index) => ({
    name: String(channel?.name ?? usual[index]?.name ?? ''),
    icon: channel?.icon || usual[index]?.icon || type,
  }));
  return stored?.length ? stored : usual;
}
