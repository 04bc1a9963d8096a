/** What the phone keeps of a home, the one that is missed least first. The cloud can tell all of it again. */
const COPIES = ['shadow', 'rooms', 'homeGateway', 'guard'] as const;
const COPY_KEY = new RegExp(`^(.+)_(?:${COPIES.join('|')})$`);

export const copyKey = (homeId: string | null, copy: (typeof COPIES)[number]): string =>
  `${homeId}_${copy}`;

export const copyKeys = (homeId: string): string[] => COPIES.map((copy) => copyKey(homeId, copy));

/** The home that a key belongs to: that of a copy, or of a kept reply to a question about it. */
export const homeOf = (key: string): string | undefined =>
  (COPY_KEY.exec(key) ?? /"homeId":"([^"]+)"/.exec(key))?.[1];

/** The gateway or other device that a kept reply is about. */
export const deviceOf = (key: string): string | undefined => /"serialNo":"([^"]+)"/.exec(key)?.[1];

/**
 * Which keys must go, one after the other, when there is no room for `wanted`: those of the home that was
 * opened longest ago first, and of the open one only what matters less than `wanted`.
 * @param opened the homes in the order in which they were last opened
 */
export function dispensable(keys: string[], opened: readonly string[], wanted: string): string[] {
  const open = opened.at(-1);
  const age = (key: string) => opened.indexOf(homeOf(key)!);
  const others = keys.filter((key) => key !== wanted && homeOf(key) && homeOf(key) !== open);
  const own = open ? copyKeys(open) : [];
  const lesser = homeOf(wanted) ? own.slice(0, Math.max(0, own.indexOf(wanted))) : own;
  return [
    ...others.sort((one, other) => age(one) - age(other)),
    ...lesser.filter((key) => keys.includes(key)),
  ];
}
