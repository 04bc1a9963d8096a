import { Injectable, type Signal, computed, inject } from '@angular/core';
import { splitChannels } from '../../service/device/channels';
import { DEVICE_TYPES, type DeviceType } from '../../service/device/device-types';
import { getDeviceType } from '../../service/device/type-lists';
import { HomeService } from '../../service/home.service';
import { hasChannels } from '../../service/home/channel-view';
import type { DeviceRecord, Equipment } from '../../service/model/device';
import type { RoomRecord } from '../../service/model/home';
import type { FavouriteDevice } from '../../service/model/user-settings';
import { TextService } from '../../service/text.service';
import { UserInfoService } from '../../service/user/user-info.service';
import { getDeviceDisplayName } from '../../utils/device-icon-util';
import { type OpenStatus, favouritesPageStatus, openStatus } from './open-status';

/** A card of the dashboard: a device, or one of its channels. */
export interface Card extends Equipment {
  openStatus: OpenStatus;
}

/** A card's place in a list. Called, it gives the card as it is now: a report changes the card, never the list. */
export type LiveCard = Signal<Card> & { readonly deviceId: string; readonly key: string };

type Device = Readonly<DeviceRecord>;

/** Devices that the user hasn't ordered come after the first hundred that he has. */
const UNORDERED = 100;

const KNOWN_TYPES: ReadonlySet<string> = new Set(DEVICE_TYPES);

/** The cards of a room, or the favourites. A list follows the home's make-up and the user's settings. */
@Injectable({ providedIn: 'root' })
export class CardList {
  private readonly home = inject(HomeService);
  private readonly userInfo = inject(UserInfoService);
  private readonly text = inject(TextService);

  /** The cards of a room, or of all devices that such an entry of the dashboard lists. */
  getEquipments({ id, devlists }: Pick<RoomRecord, 'id' | 'devlists'>): readonly LiveCard[] {
    const ids = new Set(devlists);
    // Remotes are where their hub is.
    return this.build(id, (device) =>
      ids.has(device.irDeviceId ?? device.id) ? this.roomCards(device) : [],
    );
  }

  /** The favourites as the dashboard shows them, in the user's order. */
  getCommonEquipments(): readonly LiveCard[] {
    const favourites = this.userInfo.getCommonDevice();
    return this.build('-2', (device) =>
      favouritesIn(favourites, device, true).map((card) => asCard(card)),
    );
  }

  /** The favourites as the page beside the home page shows them. */
  getFavouritesPage(): readonly LiveCard[] {
    const favourites = this.userInfo.getCommonDevice();
    return this.build(undefined, (device) =>
      favouritesIn(favourites, device, false).map((card) =>
        asCard(card, 'Switch_1gang', favouritesPageStatus),
      ),
    );
  }

  /** The named devices with these ids, in their order, of a home that an installer tries out. */
  followTrial(
    ids: () => readonly string[],
    devices: Signal<readonly Device[]>,
  ): Signal<readonly LiveCard[]> {
    const partsOf = (id: string) => devices().filter((device) => device.id === id);
    const cardsOf = (device: Device) => this.roomCards(device);
    const makeUp = (list: Device[]) => list.map(({ id, type }) => `${id} ${type}`).join();
    const roster = computed(
      () =>
        ids()
          .flatMap(partsOf)
          .filter(({ name }) => name),
      {
        equal: (one, other) => makeUp(one) === makeUp(other),
      },
    );
    return computed(() =>
      roster().flatMap((device) => this.follow(device, cardsOf(device), cardsOf, partsOf)),
    );
  }

  private roomCards(device: Device): Card[] {
    const { type } = device;
    if (getDeviceType(device) === 'light') return [asCard({ ...device, switchIndex: 1 })];
    if (!hasChannels(device)) return [asCard(device)];
    const cards = splitChannels(device).map((channel) => asCard(channel));
    return type === 'Dimmer_Switch_1gang' ? [...cards, this.scenePanel(device)] : cards;
  }

  /** A dimmer of one channel has keys for its light scenes. */
  private scenePanel(dimmer: Device): Card {
    const type = 'Dimmer_Switch_Scene_1gang';
    const name = `${getDeviceDisplayName(dimmer)} ${this.text.get('device_default_name.Dimmer_Scene_Panel')}`;
    return asCard({ ...dimmer, type, icon: type, name });
  }

  /** @param entryId whose saved order holds; without one, the home's own */
  private build(
    entryId: string | undefined,
    cardsOf: (device: Device) => Card[],
  ): readonly LiveCard[] {
    const order = entryId ? this.userInfo.getDeviceOrder(entryId) : [];
    // Of an id that is there twice, the first place holds, so it is set last.
    const ranks = new Map(order.map((id, rank) => [id, rank] as const).reverse());
    return this.home
      .getRoster()
      .map((device) => ({
        device,
        cards: cardsOf(device),
        rank: ranks.get(device.id) ?? UNORDERED,
      }))
      .filter(({ cards }) => cards.length)
      .sort((one, other) => one.rank - other.rank || isSplit(one.cards) - isSplit(other.cards))
      .flatMap(({ device, cards }) => this.follow(device, cards, cardsOf));
  }

  /** The cards of a device that is gone stay as they were until their list has heard of it. */
  private follow(
    { id, type }: Device,
    first: Card[],
    cardsOf: (device: Device) => Card[],
    partsOf: (id: string) => readonly Device[] = (id) => this.home.getDeviceParts(id),
  ): LiveCard[] {
    return first.map((card, place) => {
      const live = computed(() => {
        const device = partsOf(id).find((part) => part.type === type);
        return (device && cardsOf(device)[place]) ?? card;
      });
      return Object.assign(live, { deviceId: id, key: `${id} ${card.type} ${place}` });
    });
  }
}

/** Devices that are shown channel by channel come after the others. */
const isSplit = ([card]: Card[]): number => (card.switchIndex ? 1 : 0);

function asCard(
  card: Readonly<Equipment>,
  unknownType: DeviceType = 'ThirdPartyDevice',
  statusOf = openStatus,
): Card {
  const known = KNOWN_TYPES.has(card.type) ? card : { ...card, type: unknownType };
  return { ...known, openStatus: statusOf(known) };
}

/**
 * The channels of the device that are favourites, or the device itself.
 * @param isLoose a favourite channel also stands for a device that is shown as a whole
 */
function favouritesIn(
  favourites: readonly FavouriteDevice[],
  device: Device,
  isLoose: boolean,
): Readonly<Equipment>[] {
  const own = favourites.filter(({ deviceId }) => deviceId === device.id);
  if (!own.length) return [];
  return (hasChannels(device) ? splitChannels(device) : [device]).filter(
    ({ name, switchIndex }: Equipment) =>
      name &&
      own.some(
        (favourite) =>
          !favourite.switchIndex ||
          favourite.switchIndex === switchIndex ||
          (isLoose && !switchIndex),
      ),
  );
}
