import { Injectable, inject } from '@angular/core';
import type { Visit } from '../utils/visit';
import { AddingService, type Wish } from './adding/adding.service';
import { CustomToastService } from './custom-toast.service';
import { UIDataService } from './helper/ui-data.service';
import { HomeService } from './home.service';
import { DEVICES, HomeKnowledge, type Part } from './home/home-knowledge';
import { NavigatorService } from './navigator/navigator.service';

/** Devices live in rooms, and scenes need devices: what must be there first. */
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

  /** Does one or the other, by whether there is a room. */
  check(visit: Visit, go: () => void, refuse: () => void): Promise<void> {
    return this.look(visit, 'getRooms', ['rooms'], go, refuse);
  }

  /** A scene needs a device. */
  askForDevice(go: () => void): void {
    const refuse = () => this.toast.showAlertErrorToast('has_no_device');
    void this.look(this.navigator.here, 'getDevices', DEVICES, go, refuse);
  }

  /** The phone may not have heard of the first one yet. */
  private async look(
    visit: Visit,
    list: 'getRooms' | 'getDevices',
    parts: readonly Part[],
    go: () => void,
    refuse: () => void,
  ): Promise<void> {
    const hasAny = () => this.uiData[list]().length > 0;
    if (hasAny()) return go();
    // An installer's home has what its template or gateway holds.
    if (this.uiData.isNormalMode() && !(await this.knowledge.ensure(visit, ...parts))) return;
    (hasAny() ? go : refuse)();
  }
}
