import { Injectable, inject } from '@angular/core';
import type { Visit } from '../utils/visit';
import { AddingService, type Wish } from './adding/adding.service';
import { CustomToastService } from './custom-toast.service';
import { UIDataService } from './helper/ui-data.service';
import { HomeService } from './home.service';
import { HomeKnowledge } from './home/home-knowledge';
import { NavigatorService } from './navigator/navigator.service';

/** Devices live in rooms: a home without any is offered its first one. */
@Injectable({ providedIn: 'root' })
export class RoomFirstService {
  private readonly adding = inject(AddingService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /**
   * @param from tells the rooms' page where to go on: "home", or "device-select" for an empty home
   * @param go what the user wants to do in a home that has a room
   * @param wish with what he goes on once he has made one
   */
  ask(from: 'home' | 'device-select', go: () => void, wish: Wish = {}): void {
    const handler = () => {
      this.adding.remember(wish, () => this.home.getRooms().length > 0);
      this.navigator.navigateForward('/manage/room', { from });
    };
    const offer = () =>
      this.toast.showAlertDialog(
        'scan.no_room',
        'scan.no_room_tip',
        { text: from === 'home' ? 'scan.add_room' : 'confirm', handler },
        { text: 'scan.cancel' },
      );
    void this.check(this.navigator.here, go, offer);
  }

  /** Does one or the other, by whether there is a room. The phone may not have heard of it yet. */
  async check(visit: Visit, go: () => void, refuse: () => void): Promise<void> {
    const hasRoom = () => this.uiData.getRooms().length > 0;
    if (hasRoom()) return go();
    // An installer's home has the rooms of its template or gateway.
    if (this.uiData.isNormalMode() && !(await this.knowledge.ensure(visit, 'rooms'))) return;
    (hasRoom() ? go : refuse)();
  }
}
