import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  type OnInit,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type Observable, finalize } from 'rxjs';
import type { DropdownOption } from '../../../components/dropdown-menu/dropdown-menu.component';
import { SlidesDirective } from '../../../directive/slides.directive';
import { hasTwoPanes, onTwoPanesChange } from '../../../platform/screen';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { MessageService } from '../../../service/helper/message.service';
import { HomeService } from '../../../service/home.service';
import { DEFAULT_ROOM_IMAGE, type RoomRecord } from '../../../service/model/home';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { UserService } from '../../../service/user.service';
import { secondTaps } from '../../../utils/second-tap';
import { ShareModule } from '../../share/share.module';
import { CardGridComponent } from '../card-grid/card-grid.component';
import { CardList, type LiveCard } from '../card-list';
import { CardSorterComponent } from '../card-sorter/card-sorter.component';
import { FavouritesHintComponent } from '../favourites-hint/favourites-hint.component';
import { UnsavedWork } from '../../share/unsaved-work';
import { onBackOnHome } from '../back-on-home';
import { LayoutSaver } from '../layout-saver';
import { RoomComponent } from '../room/room.component';
import { keepCurrentCentred } from './centre-current';
import { ALL_DEVICES, FAVOURITES, type RoomEntry, homeEntries, roomEntries } from './room-entries';

/**
 * The rooms of the home with their cards, one slide each. The home page shows those that the user wants
 * there, with tabs; the page of a single room shows all, also the hidden ones.
 */
@Component({
  selector: 'app-dashboard',
  templateUrl: './dashboard.component.html',
  styleUrl: './dashboard.component.scss',
  imports: [
    ShareModule,
    CardGridComponent,
    CardSorterComponent,
    FavouritesHintComponent,
    RoomComponent,
    SlidesDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DashboardComponent implements OnInit {
  /** True on the home page. */
  readonly showRooms = input(true);
  /** The room with which the page of a single room begins. */
  readonly currentRoom = input<Pick<RoomRecord, 'id'>>();
  readonly startsAtFavourites = input(false);

  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly saver = inject(LayoutSaver);
  private readonly texts = inject(TextService);
  private readonly user = inject(UserService);
  private readonly list = inject(CardList);

  readonly rooms = computed(() => this.readRooms());
  /** The one that was chosen; while that isn't among the slides the one before, else the first room. */
  readonly current = linkedSignal<{ slides: readonly RoomEntry[]; wanted?: string }, RoomEntry>({
    source: () => ({ slides: this.slides(), wanted: this.home.currentRoomId }),
    computation: ({ slides, wanted }, before) => {
      const [all, first = all] = this.rooms();
      const slide = (id?: string) => slides.find((other) => other.id === id);
      const chosen = wanted === undefined ? undefined : (slide(wanted) ?? slide(before?.value.id));
      return chosen ?? first ?? FAVOURITES;
    },
  });
  /** The cards of each slide: worked out when it is first seen, and the same all through a swipe. */
  private readonly lists = computed(
    () => new Map(this.slides().map((slide) => [slide.id, computed(() => this.cardsOf(slide))])),
  );
  private readonly cards = computed(() => this.lists().get(this.current().id)?.() ?? []);
  /** Sorting ends by itself only when there is something else to sort. */
  private readonly toSort = computed(() =>
    [
      this.current().id,
      ...this.cards()
        .map(({ key }) => key)
        .sort(),
    ].join(),
  );
  readonly isSorting = linkedSignal({ source: this.toSort, computation: () => false });
  /** The user's new order, until it is saved or dropped. */
  readonly moved = linkedSignal<string, readonly LiveCard[] | undefined>({
    source: this.toSort,
    computation: () => undefined,
  });
  readonly equipments = computed(() => this.moved() ?? this.cards());
  private readonly unsaved = new UnsavedWork({
    isChanged: () => this.isSorting() && !!this.moved(),
    save: () => this.onConfirmSort(),
  });
  /** All rooms by floor lie over the slides. */
  readonly isOverview = signal(false);
  /** Its code may come late. Until then, what was pressed keeps the focus, which the overview gives back to it. */
  protected readonly overview = viewChild('overview');

  protected readonly isOnline = computed(() => !this.discover.isOffline());
  private readonly hasTwoPanes = signal(hasTwoPanes());
  /** With two panes, the favourites have a page of their own beside the home page. */
  protected readonly slides = computed(() => {
    const rooms = this.rooms().map((room) => ({
      ...room,
      label: this.home.getFormatRoomName(room.name).roomName,
    }));
    if (!this.showRooms() || this.hasTwoPanes()) return rooms;
    return [{ ...FAVOURITES, label: this.texts.get('home.common_equip') }, ...rooms];
  });
  protected readonly index = computed(() =>
    this.slides().findIndex(({ id }) => id === this.current().id),
  );
  protected readonly isFavourites = computed(() => this.current().id === FAVOURITES.id);
  protected readonly hasMenu = computed(
    () => this.isOnline() && ![FAVOURITES.id, ALL_DEVICES].includes(this.current().id),
  );
  protected readonly actions = computed(() => this.buildActions());

  protected readonly isSecondTap = secondTaps();
  private readonly track = viewChild(SlidesDirective);
  private readonly tabs = viewChild<ElementRef<HTMLElement>>('tabs');
  /** While a swipe is under way, a second slide can be seen. All others stay empty. */
  private readonly otherId = computed(() => {
    const index = this.track()
      ?.inSight()
      .find((place) => place !== this.index());
    return index === undefined ? undefined : this.slides()[index]?.id;
  });

  constructor() {
    onBackOnHome(this.isSorting, () => this.unsaved.leave(() => this.onCancelSort()));
    keepCurrentCentred(this.tabs, () => this.slides().map(({ label }) => label));
    const followScreen = () => {
      // Favourites that are being sorted stay a slide until that has ended.
      if (!this.isSorting() || !this.isFavourites()) this.hasTwoPanes.set(hasTwoPanes());
    };
    effect(followScreen);
    inject(DestroyRef).onDestroy(onTwoPanesChange(followScreen));
    inject(MessageService)
      .getMessage()
      .pipe(takeUntilDestroyed())
      .subscribe(({ action }) => action === 'view_room' && this.onViewRoom(false));
  }

  ngOnInit(): void {
    const start = this.user.userInfo.getDefaultRoom();
    const isChosen = this.home.currentRoomId !== undefined;
    this.isOverview.set(this.showRooms() && start === 'dashboard' && !isChosen);
    const opensFavourites = start === FAVOURITES.name || this.startsAtFavourites();
    if (!this.showRooms()) this.home.currentRoomId = this.currentRoom()?.id;
    else if (!isChosen && opensFavourites) this.home.currentRoomId = FAVOURITES.id;
    // Rooms that come late bring the one to start with.
    if (this.home.getRooms().length) this.onSelectRoom(this.current());
  }

  onSelectRoom({ id }: RoomEntry = FAVOURITES): void {
    this.home.currentRoomId = id;
  }

  onViewRoom(show = true): void {
    this.isOverview.set(show);
  }

  onSort(): void {
    if (this.discover.canHomeEdit()) this.isSorting.set(true);
  }

  onCancelSort(): void {
    this.isSorting.set(false);
    this.moved.set(undefined);
  }

  onConfirmSort(): void {
    if (this.discover.showOfflineMessage()) return;
    this.isSorting.set(false);
    const { id } = this.current();
    const order = this.equipments().map((card) => card.deviceId);
    const change = this.user
      .setUserSettingByType('device', order, id)
      .pipe(finalize(() => this.moved.set(undefined)));
    this.saver.save(change, { wait: 'save', saved: 'change' });
  }

  hiddenRoom(): void {
    this.changeVisibility((id) => this.user.setHiddenRoom(id));
  }

  showRoom(): void {
    this.changeVisibility((id) => this.user.setUnHideRoom(id));
  }

  toRoomDetail(): void {
    if (!this.discover.canHomeEdit()) return;
    const { id: roomId } = this.current();
    this.navigator.navigateForward('/manage/room/detail', { roomId, from: 'home' });
  }

  goToAddDevice(): void {
    if (!this.discover.canHomeEdit()) return;
    this.home.addDeviceFromPage = this.showRooms() ? '/myHome' : '/myHome/room_detail';
    this.navigator.navigateForward('/device/type', { roomId: this.current().id });
  }

  /** Of a slide that can be seen. */
  protected cardsOn({ id }: RoomEntry): readonly LiveCard[] | undefined {
    if (id === this.current().id) return this.equipments();
    return id === this.otherId() ? this.lists().get(id)?.() : undefined;
  }

  private readRooms(): RoomEntry[] {
    const { userInfo } = this.user;
    const shown = {
      rooms: this.home.getRooms(),
      order: userInfo.getRoomOrder(),
      hidden: userInfo.getHiddenRoom(),
    };
    if (!this.showRooms()) return roomEntries(shown);
    const all = {
      id: ALL_DEVICES,
      name: `7-${this.texts.get('manage.all_equip')}`,
      devlists: this.home.getRoster().map(({ id }) => id),
      image: DEFAULT_ROOM_IMAGE,
    };
    const first = userInfo.getDefaultRoom();
    return homeEntries({ ...shown, all, first, noRoom: this.home.getNoRoomDeviceRoom() });
  }

  private cardsOf(entry: RoomEntry): readonly LiveCard[] {
    return entry.id === FAVOURITES.id
      ? this.list.getCommonEquipments()
      : this.list.getEquipments(entry);
  }

  private changeVisibility(change: (id: string) => Observable<Result | null>): void {
    if (!this.discover.canHomeEdit()) return;
    const { id } = this.current();
    this.saver.save(change(id), { saved: 'set' });
  }

  private buildActions(): DropdownOption<string>[] {
    const isShown = !!this.current().active;
    const action = (value: string, callback: () => void, disable = false) => ({
      value,
      label: this.texts.get(`home.room_actions.${value}`),
      callback,
      disable,
    });
    return [
      isShown
        ? action('hide_in_home', () => this.hiddenRoom())
        : action('show_in_home', () => this.showRoom()),
      action('sort', () => this.onSort(), this.equipments().length < 2),
      action('setting', () => this.toRoomDetail()),
    ];
  }
}
