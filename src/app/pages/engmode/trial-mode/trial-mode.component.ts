/*
 * Lets the installer leaf through the rooms of the trial home, see their devices as live cards and
 * run its scenes. Rooms and devices come as signals from EngmodeService; from them one list of
 * cards is derived for each room, in the order of the rooms, so a single index serves tabs, rooms
 * and lists. The chosen index is also kept in the service, from which it is read again on
 * entering. Closing leaves the page and ends the trial mode.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { securityMark } from '../../../components/header-bar/security-mark';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { SceneDialogComponent } from '../../../components/scene-dialog/scene-dialog.component';
import { SlidesDirective } from '../../../directive/slides.directive';
import { EngmodeService } from '../../../service/engmode.service';
import { heldParts } from '../../../service/home/devices';
import { splitRoomName } from '../../../service/home/room-names';
import { DEFAULT_ROOM_IMAGE } from '../../../service/model/home';
import type { EditingScene } from '../../../service/model/scene';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { GuardState } from '../../../service/security/guard-state';
import { HomeGuard } from '../../../service/security/home-guard';
import { isEqual } from '../../../utils/is-equal';
import { secondTaps } from '../../../utils/second-tap';
import { CardGridComponent } from '../../home/card-grid/card-grid.component';
import { CardList, type LiveCard } from '../../home/card-list';
import { keepCurrentCentred } from '../../home/dashboard/centre-current';
import { ShareModule } from '../../share/share.module';
import { leaveTryOut } from '../installing/leave-try-out';

/**
 * The installed home as its owner will see it, by what its gateway has told. The phone's back button
 * does nothing here: only the cross ends the trial.
 */
@Component({
  selector: 'app-trial-mode',
  templateUrl: './trial-mode.component.html',
  styleUrl: './trial-mode.component.scss',
  imports: [
    ShareModule,
    CardGridComponent,
    RoomPictureComponent,
    SceneDialogComponent,
    SlidesDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrialModeComponent implements ViewWillEnter {
  private readonly engmode = inject(EngmodeService);
  private readonly list = inject(CardList);
  private readonly guard = inject(HomeGuard);
  private readonly guardState = inject(GuardState);
  protected readonly navigator = inject(NavigatorService);
  private readonly dialog = viewChild.required(SceneDialogComponent);
  private readonly tabs = viewChild.required<ElementRef<HTMLElement>>('tabs');

  readonly from = input('');

  protected readonly picture = DEFAULT_ROOM_IMAGE;
  protected readonly hasSensor = computed(() => this.engmode.hasSensorDevice());
  protected readonly securityState = computed(() =>
    securityMark(this.guardState.told()?.status, this.guard.isKnown()),
  );
  protected readonly scenes = computed(() => this.engmode.getScenes());
  /**
   * The id of the scene that is being run, undefined when there is none.
   */
  protected readonly running = signal<string | undefined>(undefined);

  /**
   * Compared by content: a report that changes nothing in the rooms keeps the old array, and the
   * lists of cards below are not built anew.
   */
  protected readonly rooms = computed(
    () => this.engmode.getRooms().map((room) => ({ ...room, name: splitRoomName(room.name).name })),
    { equal: isEqual },
  );
  private readonly chosen = signal(this.engmode.getTrialModeRoomIndex());
  /** The chosen room may have been deleted, or be another home's. */
  protected readonly index = computed(() => (this.rooms()[this.chosen()] ? this.chosen() : 0));

  /**
   * One device can give several parts, or none, hence the flattening.
   */
  private readonly devices = computed(() => this.engmode.getDevices().flatMap(heldParts));
  private readonly lists = computed(() =>
    this.rooms().map(({ devlists }) => this.list.followTrial(() => devlists, this.devices)),
  );

  protected readonly isSecondTap = secondTaps();

  constructor() {
    keepCurrentCentred(this.tabs, () => this.rooms().map(({ name }) => name));
  }

  /**
   * Ionic can keep a page alive beneath others, and then entering it again does not run the
   * constructor.
   */
  ionViewWillEnter(): void {
    this.chosen.set(this.engmode.getTrialModeRoomIndex());
  }

  /** Two rooms can be seen while one gives way to the other. All others stay empty. */
  protected cardsOn(place: number, inSight: readonly number[]): readonly LiveCard[] | undefined {
    // The list of a room is a signal and is read for the rooms in sight alone, so a change in a
    // hidden room does not draw this page again.
    return place === this.index() || inSight.includes(place) ? this.lists()[place]() : undefined;
  }

  protected onSelectRoom(index: number): void {
    // Kept in the service as well, since the component's own signal is gone when the page is
    // destroyed.
    this.engmode.setTrialModeRoomIndex(index);
    this.chosen.set(index);
  }

  protected async onSelectScene(scene: EditingScene): Promise<void> {
    this.running.set(scene.id);
    await this.dialog().runOnGateway(scene);
    this.running.set(undefined);
  }

  protected onClose(): void {
    leaveTryOut(this.engmode, this.navigator);
    this.engmode.setIsTrial(false);
  }
}
