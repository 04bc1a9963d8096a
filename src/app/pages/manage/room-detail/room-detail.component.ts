/*
 * Shows one room and lets the user rename it, move it to another floor, open or add devices, and
 * delete it. The room id from the route picks the record out of the home's rooms, and the name and
 * floor fields are signals derived from that record, with the user's edits lying over them until a
 * save. Renaming and deleting hand the same kind of request to the writes service, with either the
 * cloud's or the gateway's rooms as the target. A deletion told by a message and one made here
 * share their clean-up.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { type Observable, filter } from 'rxjs';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { AddingService } from '../../../service/adding/adding.service';
import { GatewayRooms } from '../../../service/cmd/gateway-rooms';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { getDeviceShowType } from '../../../service/device/show-type';
import { isWifiDevice } from '../../../service/device/type-lists';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import {
  type AppMessage,
  type MessageAction,
  MessageService,
} from '../../../service/helper/message.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { CloudRooms, HOLDS_DEVICES, type NamedRoom } from '../../../service/home/cloud-rooms';
import { fullRoomName, roomNameFault, splitRoomName } from '../../../service/home/room-names';
import type { DeviceRecord } from '../../../service/model/device';
import type { RoomRecord } from '../../../service/model/home';
import { TextService } from '../../../service/text.service';
import { UserService } from '../../../service/user.service';
import type { Failure } from '../../../service/writes/settle';
import { type Words, Writes } from '../../../service/writes/writes';
import { around } from '../../../utils/around';
import { Visit } from '../../../utils/visit';
import { toneOf } from '../../home/equip-card/card-face';
import { showType } from '../equip-detail/device-facts';
import { NameSaving, typedOver } from '../../share/name-saving';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/**
 * The cloud's answer code for which rename() picks the duplicate-name text; its other known
 * failures become 2005.
 */
const NAME_TAKEN = 1301;
/**
 * Serves as a text for rename() and as a failure code that onDeleteRoom() looks for.
 */
const NO_GATEWAY = 2014;
/**
 * A failure that isn't listed gives undefined, which leaves the wording to the writes service.
 */
const GATEWAY_FAULTS: Partial<Record<Failure, TextCode>> = {
  unread: NO_GATEWAY,
  taken: 'duplicate_room_name_msg',
};
const LEAVE_MS = 200;

/** One room: its name, floor, picture and devices. An installer's changes go to the gateway, all others to the cloud. */
@Component({
  selector: 'app-manage-room-detail',
  templateUrl: './room-detail.component.html',
  styleUrl: './room-detail.component.scss',
  imports: [ShareModule, ChoiceSheetComponent, RoomPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomDetailComponent extends VisitedPage implements ViewDidEnter {
  private readonly adding = inject(AddingService);
  private readonly bus = inject(EventBusService);
  private readonly cloudRooms = inject(CloudRooms);
  private readonly discover = inject(DiscoverHelperService);
  private readonly gatewayRooms = inject(GatewayRooms);
  private readonly home = inject(HomeService);
  private readonly names = inject(NameSaving);
  private readonly messages = inject(MessageService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly user = inject(UserService);
  private readonly writes = inject(Writes);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);
  /**
   * Taken once, when the page is made, so that forgetRoom() can tell whether the user has changed
   * to another home since.
   */
  private readonly homeId = this.home.getHomeId() ?? '';

  /** "0" is the room of the devices that are in none. */
  readonly roomId = input('');

  /**
   * A plain value and no signal: the page keeps to the mode it was made in.
   */
  protected readonly isNormalMode = this.uiData.isNormalMode();
  protected readonly floorList = this.uiData.getFloorList();
  protected readonly isVirtual = computed(() => this.roomId() === '0');
  /**
   * The room of the devices without one comes last, so that the id "0" is found by the same search
   * as the others.
   */
  private readonly rooms = computed(() => {
    const rest = this.home.getNoRoomDeviceRoom();
    return [...this.uiData.getRooms(), ...(rest ? [rest] : [])];
  });
  /**
   * Set by forgetRoom() and not reset, as the page is on its way out by then.
   */
  private readonly isDeleted = signal(false);
  /** One that was deleted here stays in sight while the page goes. */
  protected readonly room = linkedSignal<RoomRecord | undefined, RoomRecord | undefined>({
    // Gives undefined as soon as no room has this id, and the computation then decides whether the
    // last one stays.
    source: () => this.rooms().find(({ id }) => id === this.roomId()),
    // A room that vanishes without the flag becomes undefined, and the methods that ask for room()
    // first then do nothing.
    computation: (now, before) => now ?? (this.isDeleted() ? before?.value : undefined),
  });

  /**
   * Being a string, it stays equal when the home delivers a fresh record with the same name, so
   * that what is derived from it isn't reset.
   */
  private readonly storedName = computed(() => this.room()?.name ?? '');
  /** Ahead of the home from the cloud's yes until the rooms have been read anew. */
  private readonly originalName = linkedSignal(this.storedName);
  /**
   * A stored "2-Shed" gives the name "Shed" and the floor that goes with the prefix.
   */
  private readonly saved = computed(() => splitRoomName(this.originalName()));
  protected readonly roomName = typedOver(() => this.saved().name);
  /**
   * A floor that is chosen but not saved holds until the saved name changes; then the stored floor
   * takes its place.
   */
  protected readonly roomFloor = linkedSignal(() => this.saved().floor);
  /**
   * Trimmed as in editRoom(), so that "Barn" and "Barn " give the same full name and a blank at
   * the end doesn't clear the refusal.
   */
  private readonly fullName = computed(() =>
    fullRoomName(this.roomFloor(), this.roomName().trim()),
  );
  private readonly isDuplicate = computed(() =>
    this.home.duplicateRoomName(this.roomId(), this.fullName(), this.rooms()),
  );
  /** Why the last name wasn't taken, until another is typed. */
  private readonly refusal = linkedSignal({ source: this.fullName, computation: () => '' });
  /**
   * A duplicate goes ahead of an earlier refusal. It is worked out anew with each change of name
   * or floor, and so disappears by itself.
   */
  protected readonly fault = computed(() =>
    this.isDuplicate()
      ? around(this.texts.get('add_room.duplicate_msg'), this.floorList[this.roomFloor()])
      : this.refusal(),
  );

  /** One row for each id: a thermostat's parts and a panel's lights are no devices of their own. */
  protected readonly equipments = computed(() => {
    // Deleting from the set is true just the first time: with the ids a and b and the devices a,
    // a, b, the first a and b remain. The type is tested first, so that a SubGateway_COO uses up
    // no id. Without a room the set is empty, and so is the list.
    const ids = new Set(this.room()?.devlists);
    const devices = this.uiData
      .getDevices()
      .filter(({ id, type }) => type !== 'SubGateway_COO' && ids.delete(id));
    // This runs inside a computed, where Angular throws when a signal is set, so the call must not
    // lead to such a write.
    this.uiData.updateEquipmentsName(devices);
    return devices;
  });
  /**
   * In normal mode an empty list counts as empty only when the home has its things; before that,
   * the devices may just not have come.
   */
  protected readonly isEmpty = computed(
    () => !this.equipments().length && (!this.isNormalMode || this.home.hasThings()),
  );
  protected readonly showType = showType;
  protected readonly pictureOf = (device: Readonly<DeviceRecord>) =>
    device.realType ?? getDeviceShowType(device);
  protected readonly toneOf = toneOf;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Ionic keeps a page that another one covers, so text left unsaved would still stand in the
    // fields on the way back.
    this.showSaved();
    if (!this.room()) return;
    // The subscription belongs to the visit and ends with it.
    this.visit.add(this.told('delete_room').subscribe(() => this.deleteThisRoom()));
  }

  ionViewDidEnter(): void {
    this.adding.goOn('/manage/room/detail', this.roomId());
  }

  protected onEditIcon(): void {
    if (!this.discover.canHomeEdit()) return;
    this.navigator.navigateForward('/manage/room_bg', { roomId: this.roomId() });
  }

  protected onConfirmAddDevice(): void {
    if (!this.discover.canEdit()) return;
    this.home.addDeviceFromPage = '/manage/room/detail';
    this.navigator.navigateForward('/device/type', { roomId: this.roomId() });
  }

  /**
   * A Wi-Fi device goes out as an event with a shallow copy, so that a listener who sets a field
   * on it doesn't change the home's record. Other devices are opened by their id.
   */
  protected onViewEquipment(device: DeviceRecord): void {
    const { id, type, irDeviceId } = device;
    const roomId = this.roomId();
    if (isWifiDevice(type)) {
      // The root asks for the lock's second password first.
      this.bus.publishOnceHeard('lock_panel_clicked', {
        data: { ...device },
        from: 'room-equipment',
        roomId,
      });
    } else {
      // Without an irDeviceId the key is left out altogether, since spreading undefined or an
      // empty string adds nothing.
      this.navigator.navigateForward('/manage/equip/detail', {
        id,
        roomId,
        ...(irDeviceId && { irDeviceId }),
      });
    }
  }

  // The name and the floor.

  protected onChooseFloor(): void {
    // The value is the index in floorList, the same number that roomFloor holds and that `fault`
    // uses to look up the label.
    const choices = this.floorList.map((label, value) => ({ label, value }));
    const request = {
      title: 'add_room.which_floor',
      choices,
      value: this.roomFloor(),
      hasCancel: true,
    };
    // A choice is saved at once by way of editRoom(). If the name is refused there, the new floor
    // stays chosen but unsaved.
    this.sheet().show(request, (floor) => {
      this.roomFloor.set(floor);
      this.editRoom();
    });
  }

  /**
   * The checks go from the name's rules over the duplicate to the right to edit, and the write
   * comes last. With "2-Shed" stored, typing " Barn " puts "Barn" in the field and sends "2-Barn".
   */
  protected editRoom(): void {
    if (!this.room()) return;
    const name = this.roomName().trim();
    this.roomName.set(name);
    // The saved name is trimmed too, or a stored name with outer blanks would be written anew
    // without any edit.
    const isUnchanged =
      name === this.saved().name.trim() && this.roomFloor() === this.saved().floor;
    // A name that another app gave may break the rules of this language.
    const fault = !isUnchanged && roomNameFault(name, this.texts.language);
    if (fault) return this.names.refuse(this.visit, fault, (text) => this.refusal.set(text));
    if (isUnchanged) return;
    // `fault` says so already, for as long as it is true.
    if (this.isDuplicate()) {
      return this.names.refuse(this.visit, 'duplicate_room_name_msg', () => undefined);
    }
    if (!this.discover.canEdit()) return;
    // The name stays in the field, with the word below it, for another try.
    const say = (text: string) => this.refusal.set(text);
    // The write is already running when keep() gets its promise.
    void this.names.keep(this.visit, this.rename(this.fullName()), say);
  }

  /** The failure, or nothing once it is saved. */
  private async rename(name: string): Promise<TextCode | undefined> {
    // Filled by `say` while the write runs, which turns the callback of the writes service into a
    // return value.
    let fault: TextCode | undefined;
    const say = (code: TextCode) => (fault = code);
    const words = { notice: false, say } as const;
    // Changes the name alone on the room it is handed, so that devices put there in the meantime
    // stay in it.
    const renamed = <Room extends NamedRoom>(room: Room) => ({ ...room, name });
    // A visit of its own instead of the page's, so that leaving the page doesn't end the saving.
    const room = await (this.isNormalMode
      ? this.writes.change(new Visit(), this.cloudRooms, this.roomId(), renamed, {
          ...words,
          errors: (failure, code) => {
            if (failure === 'unknown') return undefined;
            return code === NAME_TAKEN ? 'duplicate_room_name_msg' : 2005;
          },
        })
      : this.writes.change(new Visit(), this.gatewayRooms, this.roomId(), renamed, {
          ...words,
          errors: (failure) => GATEWAY_FAULTS[failure],
        }));
    // From here saved() gives the new name and floor, and another editRoom() finds nothing to
    // change.
    if (room) this.originalName.set(room.name);
    return fault;
  }

  /**
   * Both fields are set by hand, because their signals fall back by themselves only when the saved
   * name changes.
   */
  private showSaved(): void {
    this.roomName.set(this.saved().name);
    this.roomFloor.set(this.saved().floor);
  }

  // Deleting.

  protected onShowAction(): void {
    // The name as it stands in the field, in quotation marks, goes into the label and into both
    // dialogs.
    const name = `“${this.roomName()}”`;
    const choices = [{ value: name, label: this.texts.get('room_detail.delete') + name }];
    this.sheet().show({ choices, hasCancel: true }, () => this.chooseAlert(name));
  }

  private chooseAlert(name: string): void {
    if (!this.discover.canEdit()) return;
    // Devices that can be seen here stop the deletion before anything is asked or sent.
    if (this.equipments().length || this.holdsUnseenDevices()) {
      this.toast.showAlertDialog(
        this.texts.get('room_detail.cant_delete') + name,
        'room_detail.cant_delete_msg',
        { text: 'room_detail.confirm' },
      );
    } else {
      this.toast.showAlertDialog(
        around(this.texts.get('room_detail.ensure'), name),
        '',
        { text: 'confirm', role: 'destructive', handler: () => void this.onDeleteRoom() },
        { text: 'cancel', role: 'cancel' },
      );
    }
  }

  /** An installer sees neither locks nor other gateways' devices, which would lose their room. */
  private holdsUnseenDevices(): boolean {
    // In normal mode the answer HOLDS_DEVICES in onDeleteRoom() covers this case.
    if (this.isNormalMode) return false;
    const room = this.uiData.getRoomsWithoutDevicefilter().find(({ id }) => id === this.roomId());
    // An id without a device record doesn't count: a room whose list is just "gone" may be
    // deleted. Nor does a SubGateway_COO.
    return !!room?.devlists.some((id) => {
      const device = this.home.getDeviceById(id);
      return device && device.type !== 'SubGateway_COO';
    });
  }

  private async onDeleteRoom(): Promise<void> {
    // Asked again, since the room or the right to edit may have gone while the dialog stood open.
    if (!this.room() || !this.discover.canEdit()) return;
    const { visit, isNormalMode } = this;
    const id = this.roomId();
    const words: Words<boolean> = {
      notice: this.texts.get('wait.delete'),
      // Devices found by the write get their own text. Undefined leaves an unknown outcome and an
      // absent gateway to the writes service, and the rest becomes 2013.
      errors: (failure, code) => {
        if (code === HOLDS_DEVICES) return 'room_holds_devices';
        return failure === 'unknown' || code === NO_GATEWAY ? undefined : 2013;
      },
    };
    if (!isNormalMode) {
      // The answer takes the same way out as the "delete_room" message, whichever comes first.
      if (await this.writes.delete(visit, this.gatewayRooms, id, words)) this.deleteThisRoom();
      return;
    }
    if (!(await this.writes.delete(visit, this.cloudRooms, id, words))) return;
    this.forgetRoom();
    this.leadOn(LEAVE_MS);
  }

  /** The gateway has told that the room is gone. */
  private deleteThisRoom(): void {
    // Comes first, as it ends the subscription to "delete_room": a message that follows the answer
    // would otherwise run all this twice.
    this.visit.unsubscribe();
    // Not added to the visit, which is closed by now, so the request can outlive the page.
    this.user.setUnHideRoom(this.roomId()).subscribe();
    this.forgetRoom();
    this.onBack();
  }

  private forgetRoom(): void {
    // Must be set before the home drops the room, or room() would turn undefined while the page is
    // still in sight.
    this.isDeleted.set(true);
    this.toast.showSuccessMessageToast('delete');
    // After a change of home the id belongs to the former one, and nothing may be removed from the
    // present one.
    if (this.homeId === this.home.getHomeId()) this.home.deleteRoomBg(this.roomId());
  }

  /**
   * The room id is read with each message and not once at the start, and messages about other
   * rooms are dropped.
   */
  private told(what: MessageAction): Observable<AppMessage> {
    return this.messages
      .getMessage()
      .pipe(filter(({ action, id }) => action === what && id === this.roomId()));
  }
}
