import { Component, type OnInit, computed, inject, input, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { setInCloud } from '../../../service/api/set-in-cloud';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { getGatewayType, isInfraredRemote } from '../../../service/device/type-lists';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { HomeService } from '../../../service/home.service';
import { DEVICES, HomeKnowledge, type Part } from '../../../service/home/home-knowledge';
import { HOME_MODEL } from '../../../service/home/home-model.token';
import { RoomLoader } from '../../../service/home/room-loader';
import { InfraredService } from '../../../service/infrared.service';
import type { DeviceRecord } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { storedKeys } from '../../../service/touch-panel/screen';
import { Writes } from '../../../service/writes/writes';
import { channelIcons } from '../../../utils/device-icon-util';
import { isEqual } from '../../../utils/is-equal';
import { parseJson } from '../../../utils/parse-json';
import { isRecord, text } from '../../../utils/shape';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { VisitedPage } from '../../share/visited-page';
import { firstChannels } from '../name-form/first-names';
import { NameFormComponent } from '../name-form/name-form.component';
import { NewNames } from '../name-form/new-names';

const NO_HOME = 1303;
const NAME_TAKEN = 1305;
const NO_ROOM = 'room_not_exist';
/** What the user can mend here. */
const MENDABLE: readonly TextCode[] = [NAME_TAKEN, NO_ROOM];
const HUB = 'IRControl';

/**
 * Names what was just added, by whichever road, and puts it into a room. There is no way back: the home has it
 * already. Only who can't save it now may go; its own page names it later.
 */
@Component({
  selector: 'app-device-detail-wifi',
  template: `
    <vob-nav-bar [hasIcon]="canLeave()" (iconClick)="onBack()" />
    <ion-content class="page"><app-name-form (save)="confirmAdd($event)" /></ion-content>
  `,
  imports: [ShareModule, NameFormComponent],
  providers: [NewNames],
})
export class DeviceDetailWifiComponent extends VisitedPage implements OnInit {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly infrared = inject(InfraredService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly model = inject(HOME_MODEL);
  private readonly names = inject(NewNames);
  private readonly rooms = inject(RoomLoader);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly writes = inject(Writes);
  private readonly homeId = this.home.getHomeId() ?? '';
  /** False once a touch panel is saved that doesn't show the chosen readings. */
  private isScreenSet = true;
  private isSaved = false;
  /** A remote is nowhere before it is saved. */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !this.isSaved && isInfraredRemote(this.type()),
    save: () => this.confirmAdd(false),
  });
  private readonly hasFailed = signal(false);
  /** Another phone may have deleted the home's last room. */
  protected readonly canLeave = computed(
    () => this.hasFailed() || (this.knowledge.has('rooms') && !this.home.getRooms().length),
  );

  readonly id = input('');
  readonly type = input('');
  readonly name = input('');
  readonly roomId = input('');
  readonly modelId = input<string>();
  /** A touch panel: the readings on its home screen, as JSON. */
  readonly mainParams = input('[]');
  /** An infrared remote: its hub, and its record as JSON. */
  readonly irDeviceId = input('');
  readonly device = input('');

  ngOnInit(): void {
    this.begin();
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // The thing may have been there before, with names and a room that this phone has yet to hear of.
    if (!this.knowledge.has('rooms'))
      void this.know('rooms').then((isKnown) => isKnown && this.begin());
  }

  private async know(...parts: Part[]): Promise<boolean> {
    const isKnown = await this.knowledge.ensure(this.visit, ...parts);
    this.hasFailed.set(!isKnown);
    return isKnown;
  }

  private begin(): void {
    const known = this.home.getDeviceById(this.id());
    // What was there already, and only joined anew, keeps its names and its room.
    const oldRoomId = isInfraredRemote(this.type()) ? '' : this.home.getDeviceRoomId(this.id());
    const old = oldRoomId ? known : undefined;
    const thing = {
      type: this.type() as DeviceRecord['type'],
      name: old?.name || this.name(),
      modelId: this.modelId(),
      payload: known?.payload,
    };
    // A remote that takes the place of another may have that one's name.
    const remote = parseJson(this.device());
    const id = (isRecord(remote) && text(remote['id'])) || this.id();
    const icons = channelIcons(old?.icon);
    const channels = firstChannels(thing, this.texts)?.map((tile, index) => ({
      ...tile,
      name: icons?.[index]?.name || tile.name,
      icon: icons?.[index]?.icon || tile.icon,
    }));
    this.names.begin(id, thing, channels, oldRoomId || this.roomId());
    if (old?.icon && !channels) this.names.chooseIcon(0, old.icon);
  }

  override onBack(): void {
    if (this.canLeave()) this.unsaved.leave(() => this.navigator.navigateBack('/myHome'));
  }

  async confirmAdd(addsMore: boolean): Promise<void> {
    // A room takes one hub, and a hub that was there before has its remotes: both as they are now.
    if (this.type() === HUB && !(await this.know(...DEVICES))) return;
    if (!this.names.isReady()) return;
    const { visit } = this;
    const notice = this.toast.waitDuring(visit);
    const isRemote = isInfraredRemote(this.type());
    const failure = await (isRemote ? this.saveRemote() : this.saveDevice());
    if (visit.closed) return;
    notice.unsubscribe();
    if (failure) {
      this.hasFailed.set(!MENDABLE.includes(failure));
      return this.toast.showErrorToast(failure);
    }
    this.isSaved = true;
    this.leave(isRemote, addsMore);
    // The next page takes away what is left of a notice.
    if (!this.isScreenSet)
      this.toast.showAlertDialog('', 'errors.panel_screen_not_set', { text: 'get_it' });
  }

  /** Answers why not. */
  private async saveDevice(): Promise<TextCode | undefined> {
    const { api, homeId } = this;
    const described = this.names.description();
    const { name } = described;
    const held = this.type() === HUB && this.home.getDeviceById(this.id())?.icon;
    const icon = held || described.icon;
    const link = getGatewayType(this.type());
    const [id, roomId] = [this.id(), this.names.roomId()];
    const isThere = async () => {
      if (!(await this.rooms.read(homeId))) return undefined;
      const { descriptions, rooms } = this.model;
      const { names, icons } = descriptions;
      // The phone may not have heard of the device itself yet.
      const isPlaced = rooms.some((room) => room.id === roomId && room.devlists.includes(id));
      return isPlaced && names[id] === name && icons[id] === icon;
    };
    const place = { homeId, roomId, deviceId: id };
    const request = api.createDeviceInRoom({ ...place, type: link, icon, deviceName: name });
    let fault: TextCode = 1100;
    let isRefused = false;
    const isSaved = await this.writes.send(new Visit(), 'add', request, isThere, {
      notice: false,
      errors: (failure, code = 0) => {
        isRefused = failure === 'refused' && code !== NO_HOME && code !== NAME_TAKEN;
        return isRefused || failure === 'undone' ? 1100 : undefined;
      },
      say: (code) => (fault = code),
    });
    // The usual reason is that another phone has deleted the room.
    if (isRefused && (await this.rooms.read(homeId)) && !this.home.getRoomById(roomId))
      return NO_ROOM;
    if (!isSaved) return fault;
    const mainParams = this.mainParams();
    const screen = () => api.configTouchPanelGateway({ homeId, serialNo: id, mainParams });
    const isScreenSet =
      this.type() !== 'TouchPanelGateway' ||
      (await firstValueFrom(setInCloud(screen)))?.code === 200;
    // It is saved, whether or not anything can be read again.
    await this.infrared.followHub(id);
    await this.updates.readThings();
    await this.rooms.read(homeId);
    // The page before this one may have set the readings already.
    const shown = this.home.getDeviceById(id)?.payload?.mainParams;
    const [has, wanted] = [shown, mainParams].map((list) => storedKeys('param', list));
    this.isScreenSet = isScreenSet || isEqual(has, wanted);
    return undefined;
  }

  private async saveRemote(): Promise<TextCode | undefined> {
    const given = parseJson(this.device());
    if (!isRecord(given)) return 2009;
    const remote = { ...given, ...this.names.description(), irDeviceId: this.irDeviceId() };
    return this.infrared.store(remote as DeviceRecord);
  }

  private leave(isRemote: boolean, addsMore: boolean): void {
    const { navigator, home } = this;
    home.currentRoomId = this.names.roomId();
    if (isRemote && addsMore) {
      navigator.navigateForward('/device/infrared', { from: 'deviceDetail' });
    } else if (isRemote && navigator.getLastURLIndex('/device/ir-controller') >= 0) {
      navigator.navigateBack('/device/ir-controller', { from: 'deviceDetail' });
    } else if (!addsMore) {
      navigator.navigateBack('/myHome', { from: 'device_add' });
    } else if (navigator.getLastURLIndex('/device/type') >= 0) {
      navigator.navigateBack('/device/type');
    } else {
      // Back from the picker must not lead here again.
      home.addDeviceFromPage = '/myHome';
      navigator.navigateForward('/device/type');
    }
  }
}
