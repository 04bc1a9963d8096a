/*
 * Shows the home's rooms floor by floor and lets the user open or sort them. The displayed floors
 * are a writable copy of the saved arrangement: moves change the copy until they are confirmed or
 * cancelled. Confirming hands the order to LayoutSaver, and the copy is then set back to what is
 * saved. Closing the overview sends a message instead of changing the route, as the dashboard
 * holds this component in place of its slides.
 */
import { CdkDrag, CdkDropList, moveItemInArray } from '@angular/cdk/drag-drop';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { finalize } from 'rxjs';
import { OpenDialogs } from '../../../components/base-dialog/open-dialogs';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { hasTwoPanes } from '../../../platform/screen';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { MessageService } from '../../../service/helper/message.service';
import { HomeService } from '../../../service/home.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { UserService } from '../../../service/user.service';
import { isEqual } from '../../../utils/is-equal';
import { ShareModule } from '../../share/share.module';
import { FAVOURITES } from '../dashboard/room-entries';
import { keepFocus } from '../../../utils/keep-focus';
import { UnsavedWork } from '../../share/unsaved-work';
import { onBackOnHome } from '../back-on-home';
import { LayoutSaver } from '../layout-saver';
import { type RoomFloor, type RoomTile, arrangeFloors } from './floors';

/** All rooms by floor, also those that the home page leaves out. The dashboard shows it in place of its slides. */
@Component({
  selector: 'app-room',
  templateUrl: './room.component.html',
  styleUrl: './room.component.scss',
  imports: [ShareModule, CdkDrag, CdkDropList, RoomPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomComponent {
  private readonly dialogs = inject(OpenDialogs);
  private readonly discover = inject(DiscoverHelperService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly home = inject(HomeService);
  private readonly injector = inject(Injector);
  private readonly messages = inject(MessageService);
  private readonly navigator = inject(NavigatorService);
  private readonly saver = inject(LayoutSaver);
  private readonly user = inject(UserService);

  private readonly saved = computed(
    () => {
      const { userInfo } = this.user;
      return arrangeFloors(
        this.home.getConstructedRooms(),
        userInfo.getRoomOrder(),
        userInfo.getHiddenRoom(),
      );
    },
    // The moves of a user who is sorting outlast a reload that brings nothing new.
    { equal: isEqual },
  );
  /**
   * Moves write to this copy. It starts anew from the saved arrangement whenever that really
   * changes, which drops moves not yet confirmed.
   */
  readonly floors = linkedSignal<readonly RoomFloor[]>(this.saved);
  readonly isSorting = signal(false);
  /**
   * Compares with the saved arrangement instead of keeping a flag, so a room that is moved and
   * then moved back leaves nothing to save.
   */
  private readonly unsaved = new UnsavedWork({
    isChanged: () => this.isSorting() && !isEqual(this.floors(), this.saved()),
    save: () => this.onConfirmSort(),
  });
  protected readonly isOnline = computed(() => !this.discover.isOffline());
  protected readonly hasTwoPanes = hasTwoPanes();
  /** A finger that moves at once scrolls the page. */
  protected readonly dragDelay = { touch: 180, mouse: 0 };

  constructor() {
    onBackOnHome(
      () => true,
      () => this.onBack(),
    );
    // Must run in the constructor, since inject() and afterNextRender() need its injection
    // context.
    this.takeFocus();
  }

  onSort(): void {
    if (this.discover.canHomeEdit()) this.isSorting.set(true);
  }

  /**
   * Finds the floor by identity, so it has to be an object from the current floors; an older one
   * changes nothing. The rooms are copied first because moveItemInArray works in place: from 0 to
   * 2, hall, kitchen, bath becomes kitchen, bath, hall.
   */
  onMove(floor: RoomFloor, from: number, to: number): void {
    keepFocus(this.injector);
    const rooms = [...floor.rooms];
    moveItemInArray(rooms, from, to);
    this.floors.update((floors) =>
      floors.map((other) => (other === floor ? { ...floor, rooms } : other)),
    );
  }

  onCancelSort(): void {
    this.isSorting.set(false);
    this.floors.set(this.saved());
  }

  /**
   * Asks for the right to edit again, as it may have gone since sorting began; in that case
   * sorting goes on and the moves are kept.
   */
  onConfirmSort(): void {
    if (!this.discover.canHomeEdit()) return;
    this.isSorting.set(false);
    // Pairs of floor name and room ids, such as ["1F", ["study", "hall"]], the form in which
    // arrangeFloors looks them up. Hidden rooms are included.
    const order = this.floors().map(({ name, rooms }) => [name, rooms.map(({ id }) => id)]);
    // finalize runs on success and on failure alike. After a failure the saved arrangement hasn't
    // changed, so the copy wouldn't follow by itself and would go on showing the refused order.
    const change = this.user
      .setUserSettingByType('room', order)
      .pipe(finalize(() => this.floors.set(this.saved())));
    this.saver.save(change, { wait: 'save', saved: 'change' });
  }

  /**
   * A hidden room has no place on the home page to go to, so it opens as a page of its own.
   */
  onViewRoom({ id, floor, active }: RoomTile): void {
    if (active) this.goTo(id);
    else this.navigator.navigateForward('/myHome/room_detail', { floor, roomId: id });
  }

  /** Only the home page has them. */
  onViewCommonEquip(): void {
    this.goTo(FAVOURITES.id);
    if (!this.navigator.isActive('/myHome')) this.navigator.navigateBack('/myHome');
  }

  /** The arrow, and the phone's back button. */
  onBack(): void {
    if (!this.isSorting()) return this.onBackHome();
    this.unsaved.leave(() => this.onCancelSort());
  }

  onBackHome(): void {
    this.dialogs.catchSecondTap();
    this.messages.sendMessage({ source: 'app', action: 'view_room' });
  }

  /** What has the focus lies under the overview from now on, and gets it back. */
  private takeFocus(): void {
    const before = document.activeElement as HTMLElement | null;
    afterNextRender(() => {
      const title = this.element.querySelector('h1')!;
      title.tabIndex = -1;
      title.dataset['noRing'] = '';
      title.focus({ preventScroll: true });
    });
    inject(DestroyRef).onDestroy(() => before?.focus({ preventScroll: true }));
  }

  /**
   * Sets the room before the overview closes, so that it is already chosen when the message goes
   * out.
   */
  private goTo(entryId: string): void {
    this.home.currentRoomId = entryId;
    this.onBackHome();
  }
}
