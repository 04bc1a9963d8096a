/*
 * Shows the page of a room, starting with the one whose id comes in as input. While the page is in
 * view it switches the status bar's text to light, and it puts dark back on leaving.
 */
import { Component, inject, input } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { setStatusBarText } from '../../../platform/status-bar';
import { HomeService } from '../../../service/home.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';
import { DashboardComponent } from '../dashboard/dashboard.component';

/** One room, also one that the home page doesn't show; a swipe leads to the next. */
@Component({
  selector: 'app-room-detail',
  templateUrl: './room-detail.component.html',
  styleUrl: './room-detail.component.scss',
  imports: [ShareModule, DashboardComponent, RoomPictureComponent],
})
export class RoomDetailComponent implements ViewWillEnter, ViewWillLeave {
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);

  /** The room that is shown first. */
  readonly roomId = input('');

  /**
   * Tied to Ionic's view events rather than to creation and destruction, since Ionic keeps a page
   * alive under the one opened on top of it.
   */
  ionViewWillEnter(): void {
    setStatusBarText('light');
  }

  ionViewWillLeave(): void {
    setStatusBarText('dark');
  }

  onBack(): void {
    this.navigator.pop();
  }

  /**
   * For example, floorName "1F" and roomName "Hall" give "1F·Hall".
   */
  protected titleOf(name: string): string {
    const { floorName, roomName } = this.home.getFormatRoomName(name);
    return `${floorName}·${roomName}`;
  }
}
