import { Injectable, inject } from '@angular/core';
import { CustomToastService } from './custom-toast.service';
import { NavigatorService } from './navigator/navigator.service';

/** Devices live in rooms: a home without any is offered its first one. */
@Injectable({ providedIn: 'root' })
export class RoomFirstService {
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);

  /** @param from tells the rooms' page where to go on: "home", or "device-select" for an empty home */
  ask(from: 'home' | 'device-select'): void {
    const handler = () => this.navigator.navigateForward('/manage/room', { from });
    this.toast.showAlertDialog(
      'scan.no_room',
      'scan.no_room_tip',
      { text: from === 'home' ? 'scan.add_room' : 'confirm', handler },
      { text: 'scan.cancel' },
    );
  }
}
