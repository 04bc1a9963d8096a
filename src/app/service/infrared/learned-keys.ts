import type { DeviceRecord } from '../model/device';

export type IrKeyCommand = NonNullable<DeviceRecord['command']>[number];
/** Makes a remote's new keys of those that it has when it is stored; nothing when that can't be done. */
export type KeysChange = (keys: readonly IrKeyCommand[]) => IrKeyCommand[] | undefined;

/** Hubs have told their ids as numbers, too. */
export const hasId = (key: IrKeyCommand, id: string | undefined) => String(key.id) === id;

export const withoutKeys =
  (ids: readonly string[]) =>
  (keys: readonly IrKeyCommand[]): IrKeyCommand[] =>
    keys.filter((key) => !ids.some((id) => hasId(key, id)));

/** It comes last, also when it was learned in the place of others. */
export const withKey =
  (id: string, name: string, replaced: readonly string[] = []): KeysChange =>
  (keys) => [...withoutKeys(replaced)(keys), { id, name, replace_key: '' }];

export const withKeyName =
  (id: string, name: string): KeysChange =>
  (keys) =>
    keys.some((key) => hasId(key, id))
      ? keys.map((key) => (hasId(key, id) ? { ...key, name } : key))
      : undefined;

/** The learned code stands in for the library's key from now on. */
export const withRepairedKey =
  (id: string, replace_key: string): KeysChange =>
  (keys) => {
    const standsIn = (key: IrKeyCommand) => String(key.replace_key) === replace_key;
    return keys.some(standsIn)
      ? keys.map((key) => (standsIn(key) ? { ...key, id } : key))
      : [...keys, { id, name: replace_key, replace_key }];
  };
