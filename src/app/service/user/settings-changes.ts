/*
 * Builds changes as functions, so that one change can be made on more than one copy of the
 * settings. SettingsMirror runs a change on the document just fetched, then again on the stored
 * one, and also uses it to find out whether a save has arrived. A change must therefore depend on
 * its input alone and give the same result when repeated. Identity carries meaning, too:
 * UserInfoService stores nothing when it gets back the very object it passed in.
 */
import type { NewIds } from '../model/device';
import type { FavouriteDevice, HomeSettings, UserSettings } from '../model/user-settings';

/** Makes the changed document of the one given, which stays as it is. */
export type SettingsChange = (settings: UserSettings) => UserSettings;

export const settingsOf = (settings: UserSettings, homeId: string | null): HomeSettings => {
  // Homes share the top level with the text defaultLocation, so a value counts as a home only if
  // it is an object.
  const home = homeId ? settings[homeId] : undefined;
  return home && typeof home === 'object' ? home : {};
};

/** The document is written by other phones, too. */
export const listOf = <T>(value: T[] | undefined): T[] =>
  Array.isArray(value) ? value.filter((entry) => entry !== null) : [];

/** A change that gives back the home that it got changes nothing. */
const inHome =
  (homeId: string | null, change: (home: HomeSettings) => HomeSettings): SettingsChange =>
  (settings) => {
    // For a home without settings, settingsOf makes a new empty object on each call. The
    // comparison below needs the one that was handed to the change, so it is fetched once.
    const home = settingsOf(settings, homeId);
    const changed = change(home);
    return homeId && changed !== home ? { ...settings, [homeId]: changed } : settings;
  };

const unchanged: SettingsChange = (settings) => settings;

export const defaultLocation =
  (location: string): SettingsChange =>
  (settings) => ({ ...settings, defaultLocation: location });

/**
 * An undefined value removes the field as soon as the document is written as JSON.
 */
export const homeField = <K extends keyof HomeSettings>(
  homeId: string | null,
  field: K,
  value: HomeSettings[K],
): SettingsChange => inHome(homeId, (home) => ({ ...home, [field]: value }));

export const defaultRoom = (homeId: string | null, roomId: string): SettingsChange =>
  roomId ? homeField(homeId, 'defaultRoomId', roomId) : unchanged;

/**
 * Replaces one room's order and keeps the others: with { r1: [a, b], r2: [c] }, the order [b, a]
 * for r1 gives { r1: [b, a], r2: [c] }. Without a room no order changes, yet the result is a new
 * object and counts as a change.
 */
export const deviceOrder = (
  homeId: string | null,
  order: string[],
  roomId?: string,
): SettingsChange =>
  inHome(homeId, (home) => ({
    ...home,
    deviceOrder: { ...home.deviceOrder, ...(roomId ? { [roomId]: order } : {}) },
  }));

export const addFavourite = (
  homeId: string | null,
  deviceId: string,
  switchIndex: number,
): SettingsChange =>
  deviceId
    ? inHome(homeId, (home) => {
        const favourites = listOf(home.commonDevice);
        // The stored channel may be text, so "2" matches 2.
        const isThere = favourites.some(
          (other) => other.deviceId === deviceId && Number(other.switchIndex) === switchIndex,
        );
        return isThere
          ? home
          : { ...home, commonDevice: [...favourites, { deviceId, switchIndex }] };
      })
    : unchanged;

/**
 * An existing list gives a new home even if every favourite stays, since null entries go as well.
 */
const keepFavourites = (
  homeId: string | null,
  keep: (favourite: FavouriteDevice) => boolean,
): SettingsChange =>
  inHome(homeId, (home) =>
    Array.isArray(home.commonDevice)
      ? { ...home, commonDevice: listOf(home.commonDevice).filter(keep) }
      : home,
  );

/** Without a channel (0), all favourites of the device go. */
export const removeFavourite = (
  homeId: string | null,
  deviceId: string,
  switchIndex: number,
): SettingsChange =>
  deviceId
    ? keepFavourites(
        homeId,
        (favourite) =>
          !!favourite.deviceId &&
          (favourite.deviceId !== deviceId ||
            (!!switchIndex && Number(favourite.switchIndex) !== Number(switchIndex))),
      )
    : unchanged;

/**
 * Removes all channels of these devices. Unlike removeFavourite, it keeps entries without a device
 * id.
 */
export const forgetDevice = (homeId: string | null, ...deviceIds: string[]): SettingsChange =>
  keepFavourites(homeId, ({ deviceId }) => !deviceIds.includes(deviceId));

/** Devices keep their places under other ids. */
export const renumberDevices = (homeId: string | null, ids: NewIds): SettingsChange => {
  const follow = (id: string) => ids.get(id) ?? id;
  return inHome(homeId, (home) => {
    const { commonDevice, deviceOrder } = home;
    // Each id is looked up once, so two devices can swap: with a→b and b→a, [a, b] becomes [b, a].
    const favourites = listOf(commonDevice).map((it) => ({ ...it, deviceId: follow(it.deviceId) }));
    const orders = Object.entries(deviceOrder ?? {}).map(([id, ids]) => [
      id,
      listOf(ids).map(follow),
    ]);
    return {
      ...home,
      ...(commonDevice && { commonDevice: favourites }),
      ...(deviceOrder && { deviceOrder: Object.fromEntries(orders) }),
    };
  });
};

export const hideRoom = (homeId: string | null, roomId: string): SettingsChange =>
  roomId
    ? inHome(homeId, (home) => ({
        ...home,
        hiddenRoom: [...new Set([...listOf(home.hiddenRoom), roomId])],
      }))
    : unchanged;

export const showRoom = (homeId: string | null, roomId: string): SettingsChange =>
  inHome(homeId, (home) =>
    Array.isArray(home.hiddenRoom)
      ? { ...home, hiddenRoom: home.hiddenRoom.filter((id) => id !== roomId) }
      : home,
  );

/** The change behind a sorter or picker that only knows what kind of thing it has sorted. */
export function byType(
  homeId: string | null,
  type: string,
  value?: unknown,
  id = '',
): SettingsChange {
  // The casts check nothing at run time, so the caller must pass a value that fits the type.
  switch (type) {
    case 'room':
      return homeField(homeId, 'roomOrder', value as HomeSettings['roomOrder']);
    case 'scene':
      return homeField(homeId, 'sceneOrder', value as HomeSettings['sceneOrder']);
    case 'device':
      return deviceOrder(homeId, value as string[], id);
    case 'defaultRoom':
      return defaultRoom(homeId, id);
    default:
      return unchanged;
  }
}
