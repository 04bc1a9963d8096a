/*
 * Supplies the shared picker with devices sorted by room. The rooms and their offers are worked
 * out once, when the page is created, and the active room then selects from them; the base class
 * takes out what is already on the card and does the saving.
 */
import { Component, computed } from '@angular/core';
import { roomEntries } from '../../../../home/dashboard/room-entries';
import { ShareModule } from '../../../../share/share.module';
import { NameStripComponent } from '../../shared/name-strip.component';
import { ItemTileComponent } from '../item-tile.component';
import { deviceItem, deviceOffers } from '../widget-items';
import { WidgetPicker } from '../widget-picker';

/** Puts devices, channels and remotes on a widget, room by room. */
@Component({
  selector: 'app-widget-detail',
  templateUrl: '../widget-picker.html',
  styleUrl: '../widget-picker.scss',
  imports: [ShareModule, ItemTileComponent, NameStripComponent],
})
export class DetailComponent extends WidgetPicker {
  private readonly rooms = roomEntries({
    rooms: this.home.getRooms(),
    order: this.user.userInfo.getRoomOrder(),
    hidden: [],
  });
  /**
   * Needs `rooms`, so it must stay below it: fields are initialised in order.
   */
  private readonly all = deviceOffers(this.home.getDevices(), this.rooms);

  protected readonly words = {
    title: 'device_ctl',
    noItems: 'no_device_in_widget',
    all: 'all_device',
    noMore: 'no_data_in_room',
  };
  /**
   * Keeps the order of `rooms`, because `activeIndex` points into both lists.
   */
  protected override readonly roomNames = this.rooms.map(({ name }) => name.slice(2));
  protected readonly offers = computed(() =>
    this.all.filter(({ roomId }) => roomId === this.rooms[this.activeIndex()].id),
  );
  protected readonly asItem = deviceItem;
}
