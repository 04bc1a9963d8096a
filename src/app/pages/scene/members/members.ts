/*
 * Turns stored linkage records into lists of members and back, and decides which devices may take
 * part. A channel is known by its device id and switch index; `keyOf` joins the two, and all
 * matching and comparing rests on that key. `membersOf` reads the two fields that `storedMembers`
 * writes: `devlists` and the JSON text in `payload`.
 */
import { splitChannels } from '../../../service/device/channels';
import { getDeviceType, isZigbeeDevice } from '../../../service/device/type-lists';
import type { DeviceRecord, Equipment } from '../../../service/model/device';
import type { LinkageRecord } from '../../../service/model/scene';
import { type KeyOf, ownKey } from '../../../utils/lay-over';
import { parseJson } from '../../../utils/parse-json';
import { isRecord, list, number, record, type Shaped, text } from '../../../utils/shape';

const member = record({ id: text, name: text, switchIndex: number, icon: text, type: text });

/** A channel that takes part in a linkage or a light group. */
export type Member = Shaped<typeof member>;

type Channel = Pick<Equipment, 'id' | 'switchIndex'>;

/**
 * Channel 2 of device "ab" gives "ab 2".
 */
export const keyOf = ({ id, switchIndex }: Channel): string => `${id} ${switchIndex}`;

/** The same for `layOver`. */
export const memberKey: KeyOf = (entry) =>
  isRecord(entry) && 'switchIndex' in entry ? keyOf(member(entry)) : ownKey(entry);

/**
 * Copies just the five fields, so a whole device can be passed in without the rest being stored.
 * An empty icon falls back to the type.
 */
export const asMember = (entry: Partial<Member>): Member => {
  const { id, name, switchIndex, icon, type } = member(entry);
  return { id, name, switchIndex, icon: icon || type, type };
};

/**
 * A light isn't split: it counts as one channel with index 1.
 */
export const channelsOf = (device: Readonly<DeviceRecord>): Equipment[] =>
  getDeviceType(device) === 'light' ? [{ ...device, switchIndex: 1 }] : splitChannels(device);

/** Only what the gateway itself switches. */
export const canBeLinked = (device: Readonly<DeviceRecord>): boolean =>
  getDeviceType(device) === 'switch' && isZigbeeDevice(device.type);

/** All that a group's panel can dim. */
export const canBeGrouped = (device: Readonly<DeviceRecord>): boolean =>
  getDeviceType(device) === 'light' || (canBeLinked(device) && device.type.startsWith('Dimmer'));

/** The gateway's list says who takes part; the app's own text, in which order and under which name. */
export function membersOf({ devlists = {}, payload }: Partial<LinkageRecord>): Member[] {
  const channels = Object.entries(devlists).flatMap(([id, numbers]) =>
    list(number)(numbers).map((switchIndex) => asMember({ id, switchIndex })),
  );
  // `delete` is true only the first time a key is met, so a described member that is not in
  // `devlists`, or comes twice, is dropped. With `devlists` {a: [1, 2]} and a text that describes
  // a 2 and b 1, the result is a 2, then a 1.
  const left = new Map(channels.map((channel) => [keyOf(channel), channel]));
  const described = list(member)(parseJson(payload)).filter((each) => left.delete(keyOf(each)));
  return [...described.map(asMember), ...left.values()];
}

export function storedMembers(members: readonly Member[]) {
  const devlists: Record<string, number[]> = {};
  // Members a 2, b 1, a 1 become {a: [2, 1], b: [1]}. That loses the order across devices, which
  // the payload keeps.
  for (const { id, switchIndex } of members) (devlists[id] ??= []).push(switchIndex);
  return { devlists, payload: JSON.stringify(members.map(asMember)) };
}

export const areSame = (some: readonly Member[], others: readonly Member[]): boolean =>
  some.map(keyOf).sort().join() === others.map(keyOf).sort().join();
