import { type AnyType, rowOf } from './device-types';

/** Types that came after this app are taken for what their names say. */
const BY_NAME: readonly (readonly [type: RegExp, panel: string])[] = [
  [/Scene/, 'remote-controller'],
  [/^(non|Blemesh|Velta)?Switch/, 'switch-1gang'],
  [/^Auxiliary/, 'auxiliary-switch'],
];

/** The name of the panel that a card of this type opens; some types have none. */
export function panelOfCard(type: AnyType): string | undefined {
  const row = rowOf(type);
  return row ? row.card : BY_NAME.find(([name]) => name.test(type ?? ''))?.[1];
}

/** The address of the panel that a link with this device type opens; other texts have none. */
export function typeToRoute(type: AnyType): string | undefined {
  const { card, link = card } = rowOf(type) ?? {};
  return link ? `device/${link}` : undefined;
}
