/*
 * Shows a gateway's RS485 entries grouped by room and sends the edited list to it as one command.
 * The list and its draft state live in DeviceService under the gateway's id, so what rs485-detail
 * stores there shows up here through the computed signals. On start the entries are initialised
 * and the gateway's state is read over HTTP; editing opens when that read is done. Saving waits
 * until the gateway has taken the list, then locks the page and leaves after a short pause.
 */
import { Component, type OnInit, computed, inject, input, signal } from '@angular/core';
import { of, switchMap } from 'rxjs';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DeviceService } from '../../../service/device.service';
import { type BusEntry, UNASSIGNED, mapConfigsToRooms } from '../../../service/device/rs485';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { VisitedPage } from '../../share/visited-page';

/** Time to read that it is saved. */
const LEAVE_MS = 2000;

/** What hangs on the serial buses of a wired gateway. It takes the list only whole, so that is read first. */
@Component({
  selector: 'app-rs485-config',
  templateUrl: './rs485-config.component.html',
  styleUrl: './rs485-config.component.scss',
  imports: [ShareModule],
})
export class Rs485ConfigComponent extends VisitedPage implements OnInit {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly devices = inject(DeviceService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly unsaved = new UnsavedWork({
    // These are functions, so that each question gets the visit and the draft as they are at that
    // moment, not as they were at construction.
    visit: () => this.visit,
    isChanged: () => this.draft() === 'unsaved',
    save: () => this.onSave(),
  });
  private readonly updates = inject(GlobalUpdateService);

  /** The gateway's serial number. */
  readonly id = input('');

  protected readonly reading = signal<'under way' | 'done' | 'failed'>('under way');
  protected readonly isSaved = signal(false);
  /**
   * A successful save closes editing again, so that nothing is changed in the two seconds before
   * the page leaves.
   */
  protected readonly canEdit = computed(() => this.reading() === 'done' && !this.isSaved());
  protected readonly draft = computed(() => this.devices.getRS485Draft(this.id()));
  protected readonly rooms = computed(() =>
    mapConfigsToRooms(this.devices.getRS485Configs(this.id())).map(({ roomId, entries }) => {
      // A known room is titled by name and floor. An id without a name falls back to the
      // "unassigned" text or to the bare id, so that its entries still show.
      const name = this.uiData.getRoomById(roomId)?.name;
      const roomless = roomId === UNASSIGNED ? this.texts.get('manage.rs485_unassigned') : roomId;
      return { roomId, title: name ? this.uiData.getNameWithFloor(name) : roomless, entries };
    }),
  );

  ngOnInit(): void {
    this.devices.init4RS485Configs(this.id());
    this.read();
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  protected read(): void {
    this.reading.set('under way');
    // An answer that leaves no part of this gateway known counts as failed too, since there is
    // then no list to edit and send back whole.
    this.updates.getThingShadowByHttp(
      () => this.reading.set(this.home.getDeviceParts(this.id()).length ? 'done' : 'failed'),
      () => this.reading.set('failed'),
    );
  }

  protected onAdd(): void {
    this.navigator.navigateForward('/manage/rs485-select', { id: this.id() });
  }

  protected onViewRoomDetail({ device, port, lib }: BusEntry): void {
    // The port and the address do double duty: rs485-detail fills its form with them and also
    // finds the entry to replace by them.
    this.navigator.navigateForward('/manage/rs485-detail', {
      id: this.id(),
      editType: 'edit',
      name: device.name,
      deviceType: device.type,
      icon: device.icon,
      roomId: device.room_id,
      comPort: port,
      protocol: lib,
      address: device.rs485_addr,
    });
  }

  protected onSave(): void {
    const id = this.id();
    // Noted before the command goes out, because the draft state is the very thing that changes
    // when the list is taken.
    const isChanged = this.draft() === 'unsaved';
    if (!this.canSend()) return this.toast.showErrorToast('save');
    // A gateway reports only what has changed, and another phone's list is no answer.
    const isTaken = () => this.devices.getRS485Draft(id) === 'none';
    // For an edited list, success means that the draft has become "none". An unedited one brings
    // no such change to wait for, so it passes once it is sent.
    const taken = isChanged ? this.commands.until(isTaken) : of(true);
    this.commands.confirm(this.visit, {
      effect: this.commands.leave(() => this.send()).pipe(switchMap(() => taken)),
      look: this.updates.lookAtHome,
      notice: 'save',
      error: 'save',
      // Locking comes first, then the entries are initialised anew; the last step goes back two
      // pages, past the one that opened this.
      done: () => {
        this.isSaved.set(true);
        this.devices.init4RS485Configs(id);
        this.toast.showSuccessMessageToast('save');
        this.leadOn(LEAVE_MS, () => this.navigator.pop(2));
      },
    });
  }

  private canSend(): boolean {
    const [gateway] = this.home.getDeviceParts(this.id());
    // A local link would carry the command, but not the list in it.
    const isLocal = ['ws', 'wss'].includes(this.discover.getAppState().netModel);
    // A gateway whose `alive` is undefined passes; a 0, or no gateway at all, does not.
    return !isLocal && !!gateway && gateway.alive !== 0;
  }

  private send(): boolean {
    const id = this.id();
    const type = 'HalvoGateway_KQ4';
    const payload = { rs485_configs: this.devices.getRS485Configs(id) };
    return this.api.configWiredHAGateway(id, type, { id, type, payload });
  }
}
