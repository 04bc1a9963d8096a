import { Injectable, inject } from '@angular/core';
import { AddingService, type Wish } from './adding/adding.service';
import { CustomToastService } from './custom-toast.service';
import { HomeService } from './home.service';
import { NavigatorService } from './navigator/navigator.service';

/** Devices live in rooms: a home without any is offered its first one. */
@Injectable({ providedIn: 'root' })
export class RoomFirstService {
  private readonly adding = inject(AddingService);
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);

  /**
   * @param from tells the rooms' page where to go on: "home", or "device-select" for an empty home
   * @param wish with what the user goes on once he has the room
   */
  ask(from: 'home' | 'device-select', wish: Wish = {}): void {
    const handler = () => {
      this.adding.remember(wish, () => this.home.getRooms().length > 0);
      this.navigator.navigateForward('/manage/room', { from });
    };
    this.toast.showAlertDialog(
      'scan.no_room',
      'scan.no_room_tip',
      { text: from === 'home' ? 'scan.add_room' : 'confirm', handler },
      { text: 'scan.cancel' },
    );
  }
}
