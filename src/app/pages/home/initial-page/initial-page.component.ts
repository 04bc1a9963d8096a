/*
 * Offers the first steps to a user whose home is missing or empty, and makes way for the home page
 * as soon as there is something to show. It looks for content at two moments: when news of things
 * or rooms arrives during a visit, and when the page has been entered. Both lead through
 * `openHome`, which ends the visit before it navigates.
 */
import { Component, computed, inject } from '@angular/core';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { HomeMenuComponent } from '../../../components/home-menu/home-menu.component';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { ScanCodeWidgetComponent } from '../../../components/scan-code-widget/scan-code-widget.component';
import { setStatusBarText } from '../../../platform/status-bar';
import { AddingService } from '../../../service/adding/adding.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { MessageService } from '../../../service/helper/message.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { RoomFirstService } from '../../../service/room-first.service';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';

/** What a user sees who has no home yet, or nothing in it. */
@Component({
  selector: 'app-initial-page',
  templateUrl: './initial-page.component.html',
  styleUrl: './initial-page.component.scss',
  imports: [ShareModule, HomeMenuComponent, RoomPictureComponent, ScanCodeWidgetComponent],
})
export class InitialPageComponent implements ViewWillEnter, ViewDidEnter, ViewWillLeave {
  private readonly adding = inject(AddingService);
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly messages = inject(MessageService);
  private readonly navigator = inject(NavigatorService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly toast = inject(CustomToastService);
  private visit = new Visit();

  readonly homeId = computed(() => this.home.getHomeId());
  readonly homeList = computed(() => this.home.getHomeListFromStorage());

  ionViewWillEnter(): void {
    this.visit = new Visit();
    setStatusBarText('light');
    this.visit.add(
      this.messages.getMessage().subscribe(({ source, action }) => {
        // Other messages are passed over, and even these lead on only if the home now holds
        // something: news of an empty home changes nothing.
        const isNews = source === 'app' && ['things_update', 'update_room'].includes(action);
        if (isNews && this.hasContent()) this.openHome();
      }),
    );
    this.messages.sendMessage({ source: 'home', action: 'check_ota' });
  }

  /** The user may have made a room in the settings. If not, he has given up what he needed it for. */
  ionViewDidEnter(): void {
    if (this.hasContent()) this.openHome();
    else this.adding.goOn('/myHome/init');
  }

  ionViewWillLeave(): void {
    // May come after `openHome` has already closed the same visit.
    this.visit.unsubscribe();
    setStatusBarText('dark');
  }

  onViewUserCenter(): void {
    this.navigator.navigateForward('/userCenter');
  }

  onChangeHome(homeId: string): void {
    this.choice.choose(homeId, {
      // The choice itself is left to the service; the page adds only the words for a home that
      // could not be made the default.
      onNotDefault: () => this.toast.showErrorToast('set_default_home_failed'),
    });
  }

  onAddHome(): void {
    this.navigator.navigateForward('/manage/create_home', { from: 'init' });
  }

  onAddDevice(): void {
    // The home is opened from the callback, not right after the call.
    this.roomFirst.ask('device-select', () => this.openHome());
  }

  private openHome(): void {
    // Ended first, because "things_update" and "update_room" can follow closely and the second
    // would navigate again before the page is left.
    this.visit.unsubscribe();
    this.navigator.navigateRoot('/myHome');
  }

  private hasContent(): boolean {
    const { home } = this;
    // Without a home id nothing counts. With one, a gateway, a room or a device is enough: an
    // empty room made in the settings already opens the home, and so does a device without a room.
    return (
      !!this.homeId() &&
      (!!home.getGatewayInfo() || home.getRooms().length > 0 || home.getDevices().length > 0)
    );
  }
}
