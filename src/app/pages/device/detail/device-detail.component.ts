/*
 * Takes the names and the room from the form and has the gateway store them, one after the other.
 * confirmAdd sends the names and waits for a matching report or the gateway's answer; only then
 * does editRoom move the device, and succeed leads on. The form shares its data with this page
 * through NewNames, which ngOnInit has to fill before anything is confirmed. Until succeed sets
 * isAdded, leaving by onBack deletes the device.
 */
import { Component, type OnInit, inject, input } from '@angular/core';
import { Observable, filter, merge } from 'rxjs';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdProxyService } from '../../../service/cmd/cmd-proxy.service';
import { ConfirmCommandService, errorIn } from '../../../service/cmd/confirm-command.service';
import { GatewayRooms } from '../../../service/cmd/gateway-rooms';
import { CustomToastService } from '../../../service/custom-toast.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import type { DeviceRecord } from '../../../service/model/device';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { trialChannels } from '../name-form/first-names';
import { NameFormComponent } from '../name-form/name-form.component';
import { NewNames } from '../name-form/new-names';

const WAIT_MS = 30_000;
const SUCCESS_MS = 2000;

/**
 * Names a device that an installer has added while trying a home out. The gateway keeps it all, first
 * the names and then the room. Going back without saving takes the device out again.
 */
@Component({
  selector: 'app-device-detail',
  template: `
    <vob-nav-bar (iconClick)="onBack()" />
    <ion-content class="page"><app-name-form (save)="confirmAdd($event)" /></ion-content>
  `,
  imports: [ShareModule, NameFormComponent],
  providers: [NewNames],
})
export class DeviceDetailComponent extends VisitedPage implements OnInit {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly names = inject(NewNames);
  private readonly proxy = inject(CmdProxyService);
  private readonly rooms = inject(GatewayRooms);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  readonly id = input('');
  readonly name = input('');
  readonly roomId = input('');

  /**
   * Decides which command carries the names and which report and reply count as their
   * confirmation: the icon's with channels, the name's without.
   */
  private hasChannels = false;
  private isAdded = false;

  ngOnInit(): void {
    const known = this.uiData.getDeviceById(this.id());
    // The order of the spread matters: a known device replaces the fallback type with its own,
    // while the name handed to the page replaces the one on record.
    const thing = { type: 'ThirdPartyDevice' as const, ...known, name: this.name() };
    const channels = trialChannels(thing, this.texts);
    this.hasChannels = !!channels;
    this.names.isForInstaller = true;
    this.names.begin(this.id(), thing, channels, this.roomId());
    this.discover.setGatewaySerialNo(this.uiData.getGatewaySerialNO());
  }

  override onBack(): void {
    this.navigator.pop();
    // It only fails when a newer call takes its place.
    if (!this.isAdded) this.proxy.delDevice(this.id()).catch(() => undefined);
  }

  confirmAdd(addsMore: boolean): void {
    // Once the device is added, a second tap during the success message would send everything
    // again.
    if (this.isAdded || !this.names.isReady()) return;
    this.commands.confirm(this.visit, {
      send: () => this.sendNames(),
      effect: merge(this.namedReports(), this.answer()),
      ms: WAIT_MS,
      // Who gives up takes the device out of the home again.
      ifLeft: 'end',
      // The room waits for the confirmed names, so a failure up to here leaves the room untouched.
      done: () => void this.editRoom(() => this.succeed(addsMore)),
    });
  }

  private sendNames(): boolean {
    const { name, icon } = this.names.description();
    const { type } = this.names.thing();
    // With channels no rename is sent. The icon is sent only if it differs from the type, and a
    // command that returns false makes the whole result false; a failed rename also keeps the icon
    // from being sent.
    return (
      (this.hasChannels || this.api.renameDevice(this.id(), name)) &&
      (icon === type || this.api.configDeviceIcon(this.id(), type, icon))
    );
  }

  /** The device tells of itself all the time while it joins: only its new names are a yes. */
  private namedReports(): Observable<unknown> {
    // Read once, so the reports are compared with the names as they were at the tap, even if the
    // form changes afterwards.
    const { name, icon } = this.names.description();
    const isNamed = (report: Partial<DeviceRecord>) =>
      this.hasChannels ? report.icon === icon : report.name === name;
    return this.commands.reportsOf(this.id()).pipe(filter(isNamed));
  }

  /** The gateway's yes to the names; its no is a failure. */
  private answer(): Observable<void> {
    const topic = this.hasChannels ? CmdMgrEvent.DeviceCfgIconRsp : CmdMgrEvent.DeviceCfgNameRsp;
    return new Observable((receiver) =>
      this.bus.subscribe(topic, (event: ReplyEvent) => {
        // A reply without an id is taken as meant for this device; one with another id is ignored
        // and the wait goes on.
        if ((event.data['id'] ?? this.id()) !== this.id()) return;
        if (errorIn(event) === 0) receiver.next();
        else receiver.error(errorIn(event));
      }),
    );
  }

  private async editRoom(done: () => void): Promise<void> {
    const { visit } = this;
    const id = this.id();
    const target = this.names.roomId();
    // A device that is in the chosen room already needs no move, and the success follows at once.
    if (this.uiData.isDeviceInRoom(id, target)) return done();
    const waiting = this.toast.waitDuring(visit, { canLeave: true });
    const failure = await this.rooms.move(id, target, this.uiData.getDeviceRoomId(id));
    // The page may have been left during the move; then neither a toast nor a change of page may
    // follow.
    if (visit.closed) return;
    waiting.unsubscribe();
    // After a failed move isAdded is still false: the user can save again, and going back still
    // takes the device out.
    if (failure) this.toast.showErrorToast(failure);
    else done();
  }

  private succeed(addsMore: boolean): void {
    const { home, navigator } = this;
    const roomId = this.names.roomId();
    // Set before the pause of the success message, so that going back during it doesn't delete the
    // device that was just saved.
    this.isAdded = true;
    this.toast.showSuccessMessageToast('add_device');
    home.currentRoomId = roomId;
    this.leadOn(SUCCESS_MS, () => {
      const isInstaller = this.uiData.isInstaller();
      // The room is passed on for an installer or if this page was itself opened with one;
      // otherwise the next page gets no room, even though one was picked here.
      const params = isInstaller || this.roomId() ? { roomId } : {};
      if (addsMore) navigator.navigateBack('/device/type', params);
      else if (isInstaller) navigator.navigateRoot('/manage/room');
      else navigator.navigateBack(home.addDeviceFromPage || '/myHome', params);
    });
  }
}
