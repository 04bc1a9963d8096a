export type NameFault = 'empty' | 'repeated';

/** Why one of these names can't stay. Names are compared as they were typed. */
export function nameFault(names: readonly string[], place: number): NameFault | undefined {
  const name = names[place];
  if (!name.trim()) return 'empty';
  return names.indexOf(name) === names.lastIndexOf(name) ? undefined : 'repeated';
}
