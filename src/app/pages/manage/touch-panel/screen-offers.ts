import { Injectable, inject, untracked } from '@angular/core';
import type { ScreenTile } from '../../../components/panel-screen/panel-screen.component';
import {
  getDeviceShowType,
  getThermostatMultiEquipmentName,
} from '../../../service/device/show-type';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { type RoomGroup, groupByRoom } from '../../../service/home/room-groups';
import { mainParamOf, payloadKeysOf, readingOf } from '../../../service/touch-panel/readings';
import {
  SCREEN_PARTS,
  type ScreenItem,
  type ScreenPart,
  canBeFavourite,
  keyOf,
  sortDeviceItem,
  storedKeys,
} from '../../../service/touch-panel/screen';
import { channelIcons } from '../../../utils/device-icon-util';
import { toneOf } from '../../home/equip-card/card-face';
import { sceneTone } from '../../scene/scene-tone';

/** A reading, a scene or a channel that a panel can show. */
export interface Offer extends ScreenTile {
  /** Of its device or scene. */
  id: string;
  /** As it is saved. */
  item: ScreenItem;
}

/** In the order of the keys; what is no longer offered is left out. */
export const withKeys = (offers: readonly Offer[], keys: readonly string[]): Offer[] =>
  keys.flatMap((key) => offers.find((offer) => offer.key === key) ?? []);

/** What the home, or an installer's template, has for each part of a touch panel's screen. */
@Injectable({ providedIn: 'root' })
export class ScreenOffers {
  private readonly home = inject(HomeService);
  private readonly uiData = inject(UIDataService);

  all(part: ScreenPart): Offer[] {
    const offers = { param: this.readings, scene: this.scenes, device: this.devices }[part].call(
      this,
    );
    return offers.map((offer) => ({ ...offer, key: keyOf(part, offer.item) }));
  }

  /** Scenes lie in no room: they are one group without a title. */
  byRoom(part: ScreenPart): RoomGroup<Offer>[] {
    const entries = this.all(part);
    if (part === 'scene') return entries.length ? [{ id: '', title: '', entries }] : [];
    return groupByRoom(entries, this.uiData.getRooms(), (name) => this.uiData.getRoomTitle(name));
  }

  /** The keys of what the panel shows now. */
  shownOn(panelId: string, part: ScreenPart): string[] {
    const [panel] = this.uiData.getDeviceParts(panelId);
    return storedKeys(part, panel?.payload?.[SCREEN_PARTS[part].field]);
  }

  private readings(): Omit<Offer, 'key'>[] {
    const isTemplate = this.uiData.keeper() === 'template';
    return this.uiData.getRoster().flatMap((listed) =>
      payloadKeysOf(listed).map((payloadKey) => {
        const [device = listed] = this.uiData.getDeviceParts(listed.id);
        const channels = channelIcons(device.icon);
        return {
          id: device.id,
          name: channels?.[0]?.name || device.name || '',
          icon: (channels ? channels[0]?.icon : device.icon) || device.type,
          reading: readingOf(device, payloadKey),
          item: mainParamOf(device, payloadKey, isTemplate),
        };
      }),
    );
  }

  private scenes(): Omit<Offer, 'key'>[] {
    return this.uiData.getScenes().map(({ id = '', name, icon }) => ({
      id: String(id),
      name,
      icon: icon || 'at-home',
      tone: sceneTone(icon),
      item: { sceneId: id },
    }));
  }

  /** Follows what the home has, but not each of its reports. */
  private devices(): Omit<Offer, 'key'>[] {
    this.home.getMakeUp();
    const entries = untracked(this.home.getAllEquipments).filter(canBeFavourite);
    untracked(() => this.uiData.updateTouchPanelLightsName(entries));
    return entries.map((entry) => ({
      id: entry.id,
      name: getThermostatMultiEquipmentName(entry) || entry.name || '',
      icon: (!channelIcons(entry.icon) && entry.icon) || getDeviceShowType(entry),
      tone: toneOf(entry),
      isOffline: !entry.alive,
      item: sortDeviceItem(entry),
    }));
  }
}
