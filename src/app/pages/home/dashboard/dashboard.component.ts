import { Component, input, output } from '@angular/core';
import type { RoomRecord } from '../../../service/model/home';

/** The rooms of the home with their cards. */
@Component({ selector: 'app-dashboard', template: `` })
export class DashboardComponent {
  readonly showRooms = input(true);
  readonly currentRoom = input<RoomRecord>();
  readonly roomChange = output<string>();
}
