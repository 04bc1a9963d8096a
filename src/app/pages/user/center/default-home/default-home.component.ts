/*
 * Lets the user choose the start view and saves it as the setting `defaultRoom`. A choice is
 * marked at once through `saving`, then the stored value takes over when the reply has come. The
 * wait toast belongs to the visit, while the request does not: leaving the page hides the toast
 * but lets the saving go on.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { RoomPictureComponent } from '../../../../components/room-picture/room-picture.component';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HomeService } from '../../../../service/home.service';
import { HomeKnowledge } from '../../../../service/home/home-knowledge';
import { UserService } from '../../../../service/user.service';
import { FAVOURITES } from '../../../home/dashboard/room-entries';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { START_VIEWS } from '../shared/choices';

/** What the home page opens on: the favourites, the overview, or one room. */
@Component({
  selector: 'app-default-home',
  templateUrl: './default-home.component.html',
  styleUrl: './default-home.component.scss',
  imports: [ShareModule, RoomPictureComponent],
})
export class DefaultHomeComponent extends VisitedPage {
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  /** The choice that is on its way to the cloud. */
  private readonly saving = signal('');

  protected readonly views = START_VIEWS;
  /**
   * Rooms come grouped; the groups are flattened into one list in their order.
   */
  readonly rooms = computed(() => this.home.getConstructedRooms().flatMap(({ rooms }) => rooms));
  protected readonly areKnown = computed(() => this.knowledge.has('rooms'));
  /**
   * The choice under way wins over the stored one, and `dashboard` stands in when there is
   * neither. With `common_device` stored, a tap on `dashboard` marks that; if saving fails, the
   * mark falls back to `common_device`.
   */
  readonly marked = computed(
    () => this.saving() || this.user.userInfo.getDefaultRoom() || 'dashboard',
  );

  onSelectItem(value: string): void {
    if (this.discover.showOfflineMessage()) return;
    this.toast.showWaitToast();
    // Kept in a constant because `remove` needs the very function that was added.
    const waiting = () => this.toast.hideToast();
    this.visit.add(waiting);
    this.saving.set(value);
    // The favourites have an id of their own as a room, so the setting's value is translated. Any
    // other value but `dashboard` is a room's id, and `dashboard` leaves the current room as it
    // is.
    if (value === 'common_device') this.home.currentRoomId = FAVOURITES.id;
    else if (value !== 'dashboard') this.home.currentRoomId = value;
    this.user.setUserSettingByType('defaultRoom', [], value).subscribe((reply) => {
      // From here on, leaving the page must not hide the toast that tells the result.
      this.visit.remove(waiting);
      this.saving.set('');
      if (reply?.code === 200) this.toast.showSuccessMessageToast('set');
      else this.toast.showErrorToast(2009);
    });
  }
}
