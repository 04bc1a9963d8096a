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
  /** For each card, the place of its device in the home's list, and its own among that device's cards. */
  private sources: readonly { device: number; card: number }[] = [];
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
    const { devices: before, cards, sources } = this;
    const devices = (this.devices = this.home.getDevices());
    sources.forEach(({ device, card }, place) => {
      if (devices[device] === before[device]) return;
      // The list that was handed out stays as it is.
      if (this.cards === cards) this.cards = [...cards];
      (this.cards as Card[])[place] = this.cardsOf(devices[device])[card];
    });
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
    const built = this.devices.flatMap((device, place) => {
      const cards = cardsOf(device);
      const rank = ranks.get(device.id) ?? UNORDERED;
      const isSplit = cards[0]?.switchIndex ? 1 : 0;
      return cards.map((card, own) => ({ card, device: place, own, rank, isSplit }));
    });
    // Devices that are shown as a whole come first.
    built.sort((one, other) => one.rank - other.rank || one.isSplit - other.isSplit);
    this.sources = built.map(({ device, own }) => ({ device, card: own }));
    this.cards = built.map(({ card }) => card);
    return this.cards;
  }
}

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
