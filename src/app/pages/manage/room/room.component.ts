/*
 * Lists the rooms by floor and makes new ones in a dialog. Whoever keeps the rooms, read once when
 * the page is made, decides where the list is refreshed from and where a new room is written.
 * Opening the dialog sets a proposed name and a fresh draft; confirming checks the name and passes
 * it to the gateway or the cloud. The dialog closes when the write yields a room, and the page
 * then leads on to that room, or home if the user came from choosing a device.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { GatewayRooms } from '../../../service/cmd/gateway-rooms';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { CloudRooms } from '../../../service/home/cloud-rooms';
import {
  GROUND_FLOOR,
  MOST_ROOMS,
  fullRoomName,
  proposedRoomName,
  roomNameFault,
} from '../../../service/home/room-names';
import { TextService } from '../../../service/text.service';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

const NAME_TAKEN = 1301;
/**
 * A mark between `errors` and `say` in addOnGateway(), where it leads to the offline message
 * instead of a plain error toast.
 */
const GATEWAY_AWAY = 'cmd_add_failed';
/**
 * Answer codes of the cloud and the texts for them; a code that isn't listed becomes
 * "add_room_failed".
 */
const REFUSALS: Partial<Record<number, TextCode>> = {
  [NAME_TAKEN]: 'duplicate_room_name_msg',
  1303: 1001,
  1308: 'room_max_number',
  1309: 'room_name_length',
};

/** The rooms of the home, floor by floor, and the making of a new one. */
@Component({
  selector: 'app-manage-room',
  templateUrl: './room.component.html',
  styleUrl: './room.component.scss',
  imports: [ShareModule, RoomPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomComponent extends VisitedPage implements ViewDidEnter {
  private readonly cloudRooms = inject(CloudRooms);
  private readonly cmd = inject(CmdApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly gatewayRooms = inject(GatewayRooms);
  private readonly home = inject(HomeService);
  private readonly injector = inject(Injector);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly writes = inject(Writes);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /**
   * Has more values than "gateway" and "cloud": the code below tests for each by name, and with
   * any other value nothing is refreshed on entering.
   */
  private readonly keeper = this.uiData.keeper();
  /**
   * Ionic calls ionViewDidEnter() on every return to the page, and this keeps the dialog from
   * opening by itself again.
   */
  private wasShown = false;

  /** With "home" and "device-select" the user has come for a new room. */
  readonly from = input('');

  protected readonly floorsName = this.home.getFloorList();
  /** The devices without a room stand last on the floor "Other". */
  protected readonly floors = computed(() => {
    const floors = this.uiData.getConstructedRooms();
    const rest = this.home.getNoRoomDeviceFloorRoom();
    if (!rest) return floors;
    const other = floors.find(({ name }) => name === rest.name);
    // No room stands on that floor yet, so it is added whole.
    if (!other) return [...floors, rest];
    // Copies the floor and its rooms, because pushing into them would change the list that the
    // service holds and repeat the rooms on each run.
    return floors.map((it) => (it === other ? { ...it, rooms: [...it.rooms, ...rest.rooms] } : it));
  });
  /**
   * Keeps a number of devices from being told for a cloud home whose things haven't arrived.
   */
  protected readonly isCounted = computed(() => this.keeper !== 'cloud' || this.home.hasThings());
  /** It asks until the room is there: a name that is refused is not lost. */
  protected readonly centerVisible = signal(false);
  /** What the open dialog makes: one room, however often it is confirmed. */
  private draft = {};
  protected readonly newRoomName = signal('');
  protected readonly whichFloor = signal(GROUND_FLOOR);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const homeId = this.home.getHomeId();
    if (this.keeper === 'gateway') this.cmd.queryRoom();
    // The cloud tells nobody what another phone has done to the rooms.
    else if (homeId && this.keeper === 'cloud') this.home.updateRoomsFromCloud(homeId);
  }

  ionViewDidEnter(): void {
    if (!this.wasShown && ['home', 'device-select'].includes(this.from())) this.onAddRoom();
    this.wasShown = true;
  }

  override onBack(): void {
    // An installer came from the trial page and goes back there, with `from` handed on.
    if (!this.uiData.isInstaller()) return super.onBack();
    this.navigator.navigateBack('/engmode/trial-mode', { from: this.from() });
  }

  protected onViewEquipments(): void {
    this.navigator.navigateForward('/manage/equip');
  }

  protected onViewRoomDetail(roomId?: string): void {
    this.navigator.navigateForward('/manage/room/detail', { roomId });
  }

  protected onAddRoom(): void {
    // Rooms kept by the gateway don't need the right to edit the home.
    if (this.keeper !== 'gateway' && !this.discover.canHomeEdit()) return;
    const rooms = this.uiData.getRooms();
    // Asked before the dialog opens, so that nobody types a name in vain. With fifty rooms the
    // toast comes instead.
    if (rooms.length >= MOST_ROOMS) return this.toast.showErrorToast('room_max_number');
    this.newRoomName.set(proposedRoomName(this.texts.get('add_room.default_room_name'), rooms));
    this.whichFloor.set(GROUND_FLOOR);
    // A new object stands for a new room. The writes service gets it with each try, and so can
    // tell a repeated confirmation from a second room.
    this.draft = {};
    this.centerVisible.set(true);
    // Once the dialog stands; what is typed then takes the place of the proposal.
    afterNextRender({ read: () => this.selectName() }, { injector: this.injector });
  }

  /**
   * A refusal returns before any write and leaves the dialog open. On the ground floor " Barn "
   * becomes "Barn" in the field and "2-Barn" as the full name.
   */
  protected onConfirm(): void {
    const name = this.newRoomName().trim();
    this.newRoomName.set(name);
    const fullName = fullRoomName(this.whichFloor(), name);
    // A name this draft has already tried is let through: the room in the list may be the fruit of
    // that very try, whose outcome wasn't known.
    const isTaken =
      this.home.duplicateRoomName('', fullName, this.uiData.getRooms()) &&
      !this.writes.isTried(this.draft, { name: fullName });
    // The rules for the name go first. If neither test objects, this is false and the room is
    // added.
    const fault = roomNameFault(name, this.texts.language) ?? (isTaken && 2002);
    if (fault) return this.toast.showErrorToast(fault);
    if (this.keeper === 'gateway') void this.addOnGateway(fullName);
    else if (this.discover.canHomeEdit()) void this.addInCloud(fullName);
  }

  private selectName(): void {
    // The dialog must have been rendered, as the required query throws while there is no field.
    const field = this.field().nativeElement;
    field.focus();
    field.select();
  }

  private async addOnGateway(name: string): Promise<void> {
    const room = await this.writes.add(
      this.visit,
      this.gatewayRooms,
      { id: '', name, devlists: [] },
      {
        draft: this.draft,
        notice: this.texts.get('wait.add'),
        // Other failures give undefined and get the words of the writes service.
        errors: (failure) => (failure === 'undone' ? GATEWAY_AWAY : undefined),
        say: (code) => {
          if (code === GATEWAY_AWAY) this.toast.showGwOfflineMessage();
          else this.toast.showErrorToast(code);
        },
      },
    );
    // The dialog stays open with the name in it and the same draft, ready for another try.
    if (!room) return;
    this.centerVisible.set(false);
    this.openNewRoom(room.id);
  }

  private async addInCloud(name: string): Promise<void> {
    // The code may be missing; 0 isn't in the table and so leads to the general text.
    const errors = (failure: Failure, code = 0) => {
      if (failure === 'unknown' || failure === 'unread') return undefined;
      // A name found to be taken gets the same text as the answer 1301. A 1308 gives
      // "room_max_number", and a 500 gives "add_room_failed".
      return REFUSALS[failure === 'taken' ? NAME_TAKEN : code] ?? 'add_room_failed';
    };
    const notice = this.texts.get('wait.add');
    const room = await this.writes.add(
      this.visit,
      this.cloudRooms,
      { id: '', name },
      { draft: this.draft, notice, errors },
    );
    // The user may have been told of a room that the page doesn't show.
    if (!room) return void this.cloudRooms.renew();
    this.centerVisible.set(false);
    // An id means that the room is known already, and the search below isn't needed.
    if (room.id) return this.openNewRoom(room.id);
    // The cloud has said yes, and is slow to tell its rooms.
    const { visit } = this;
    // Tied to the visit, so that the notice goes when the user leaves, which canLeave allows.
    const waiting = this.toast.waitDuring(visit, { message: notice, canLeave: true });
    const isRead = await this.cloudRooms.renew();
    // The user has left during the reading, and must not be led to a room or shown a toast now.
    if (visit.closed) return;
    // Ended before the next toast, so that its end doesn't take that one away.
    waiting.unsubscribe();
    // Without an id, the full name with its floor is all there is to find the room by.
    const made = this.cloudRooms.list().find((each) => each.name === name);
    // Found, it is opened. If the rooms were read without it, it doesn't exist. If they couldn't
    // be read, the cloud's yes still counts and the user is told of success.
    if (made) this.openNewRoom(made.id);
    else if (isRead) this.toast.showErrorToast('room_not_exist');
    else this.toast.showSuccessMessageToast('add');
  }

  /**
   * The id plays no part for a user who came from choosing a device.
   */
  private openNewRoom(roomId?: string): void {
    if (this.from() === 'device-select') this.navigator.navigateRoot('/myHome');
    else this.onViewRoomDetail(roomId);
  }
}
