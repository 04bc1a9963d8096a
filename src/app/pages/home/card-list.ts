import { Injectable, inject } from '@angular/core';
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

type Device = Readonly<DeviceRecord>;

/** Devices that the user hasn't ordered come after the first hundred that he has. */
const UNORDERED = 100;

const KNOWN_TYPES: ReadonlySet<string> = new Set(DEVICE_TYPES);

/**
 * The cards of a room, or the favourites; each view has a list of its own. After a report, only the
 * cards of the devices that have changed are made anew. All others stay the same records.
 */
@Injectable()
export class CardList {
  private readonly home = inject(HomeService);
  private readonly userInfo = inject(UserInfoService);
  private readonly text = inject(TextService);

  private cards: readonly Card[] = [];
  /** The devices that have cards: their place in the home's list, and that of their first card. */
  private shown: readonly { place: number; first: number }[] = [];
  private cardsOf: (device: Device) => Card[] = () => [];
  private devices: readonly Device[] = [];
  private makeUp?: object;

  /** The cards of a room, or of all devices that such an entry of the dashboard lists. */
  getEquipments({ id, devlists }: Pick<RoomRecord, 'id' | 'devlists'>): readonly Card[] {
    const ids = new Set(devlists);
    // Remotes are where their hub is.
    return this.build(id, (device) =>
      ids.has(device.irDeviceId ?? device.id) ? this.roomCards(device) : [],
    );
  }

  /** The favourites as the dashboard shows them, in the user's order. */
  getCommonEquipments(): readonly Card[] {
    const favourites = this.userInfo.getCommonDevice();
    return this.build('-2', (device) =>
      favouritesIn(favourites, device, true).map((card) => asCard(card)),
    );
  }

  /** The favourites as the page beside the home page shows them. */
  getFavouritesPage(): readonly Card[] {
    const favourites = this.userInfo.getCommonDevice();
    return this.build(undefined, (device) =>
      favouritesIn(favourites, device, false).map((card) =>
        asCard(card, 'Switch_1gang', favouritesPageStatus),
      ),
    );
  }

  /** The cards after a report; undefined when more than states has changed, and all must be built anew. */
  refresh(): readonly Card[] | undefined {
    if (this.makeUp !== this.home.getMakeUp()) return undefined;
    const before = this.devices;
    const devices = (this.devices = this.home.getDevices());
    const changed = this.shown.filter(({ place }) => devices[place] !== before[place]);
    if (changed.length) {
      // The list that was handed out stays as it is.
      const cards = [...this.cards];
      for (const { place, first } of changed) {
        this.cardsOf(devices[place]).forEach((card, own) => (cards[first + own] = card));
      }
      this.cards = cards;
    }
    return this.cards;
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
  private build(entryId: string | undefined, cardsOf: (device: Device) => Card[]): readonly Card[] {
    this.makeUp = this.home.getMakeUp();
    this.devices = this.home.getDevices();
    this.cardsOf = cardsOf;
    const order = entryId ? this.userInfo.getDeviceOrder(entryId) : [];
    // Of an id that is there twice, the first place holds, so it is set last.
    const ranks = new Map(order.map((id, rank) => [id, rank] as const).reverse());
    const built = this.devices
      .map((device, place) => ({
        place,
        cards: cardsOf(device),
        rank: ranks.get(device.id) ?? UNORDERED,
      }))
      .filter(({ cards }) => cards.length)
      .sort((one, other) => one.rank - other.rank || isSplit(one.cards) - isSplit(other.cards));
    let next = 0;
    this.shown = built.map(({ place, cards }) => {
      const first = next;
      next += cards.length;
      return { place, first };
    });
    this.cards = built.flatMap(({ cards }) => cards);
    return this.cards;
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
