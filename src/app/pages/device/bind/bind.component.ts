/*
 * Runs one attempt after another to get a device into a gateway's network. A tap passes the checks
 * of refusal, starts the wait for the device and then delivers the command. Word of the device
 * comes as a DeviceAddResult event or as a newcomer in the device list, and both ways meet in
 * afterAddSuccess. The timers and listeners of an attempt hang on its Visit, which hangs on the
 * page's visit in turn, so closing either one stops them. An installation returns to its own steps
 * with the new id; otherwise the device goes on to be named or, in fastNetMode, the way leads
 * home.
 */
import { stepPage } from '../../../service/engmode/steps';
import { Component, computed, inject, input, numberAttribute, signal } from '@angular/core';
import { AddingService } from '../../../service/adding/adding.service';
import { pairingOf } from '../../../service/adding/ways';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CommonService } from '../../../service/common.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { FIVE_PIN_SOCKET, VELTA_FIVE_PIN_SOCKET } from '../../../service/device/type-derivation';
import {
  isInfraredRemote,
  isPanelGateway,
  isThermostatMultiDevice,
  isZigbeeDevice,
} from '../../../service/device/type-lists';
import { EngmodeService } from '../../../service/engmode.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { HomeNews } from '../../../service/home/home-news';
import type { DeviceRecord } from '../../../service/model/device';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { RoomFirstService } from '../../../service/room-first.service';
import { TextService } from '../../../service/text.service';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { JOINED, addResultIn, failureOf } from './add-result';
import { JoinCountdownComponent } from './join-countdown.component';
import { JoinPage } from './join-page';
import { JoinWatch } from './join-watch';

const SUCCESS_MS = 3000;
/**
 * Both a text key and a marker: addDevice compares the refusal with it and turns to roomFirst
 * instead of showing a toast at once.
 */
const NO_ROOM = 'add_room_first';
/** What the gateway is to read from a breaker. */
const REGISTERS = [1, 2, 3, 8, 9, 16, 18, 19, 24, 25, 30, 31, 36, 37, 48, 49, 59];
/** Models that are named after another type than the one that they report. */
const NAMED_AS: Partial<Record<string, string>> = {
  [FIVE_PIN_SOCKET]: 'Socket_2gang',
  [VELTA_FIVE_PIN_SOCKET]: 'VeltaSocket_2gang',
};

/** Has a gateway let one device into its network, and waits until the home shows it. */
@Component({
  selector: 'app-bind',
  templateUrl: './bind.component.html',
  styleUrl: './bind.component.scss',
  imports: [ShareModule, JoinCountdownComponent],
})
export class BindComponent extends JoinPage {
  private readonly adding = inject(AddingService);
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly common = inject(CommonService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly news = inject(HomeNews);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly updates = inject(GlobalUpdateService);
  protected readonly home = inject(HomeService);

  /** 1: the main gateway; 0: that of `subgatewayid`; 3: the user wasn't asked. */
  readonly gateway = input(3, { transform: numberAttribute });
  readonly subgatewayid = input('');

  /**
   * A tap leads from ready to waiting, and a device that the home has leads to found. A failure or
   * the time limit leads back to ready, from where a late device can still lead to found.
   */
  readonly state = signal<'ready' | 'waiting' | 'found'>('ready');
  /** Why the last attempt failed, as a key: after three minutes, nobody sees a notice. */
  readonly failure = signal('');
  readonly modeBusAddress = signal('');
  /** From a tap to the next: a device that joins after the time is up still counts. */
  private attempt = new Visit();
  /**
   * Set with the first attempt that passes the checks and not reset on a new entry. Without it,
   * onBack would cancel a join that this page never asked for.
   */
  private hasOpened = false;

  protected readonly promptType = computed(() => pairingOf(this.type()));
  /** The hub of a device that joins again, unless it hangs on the main one. */
  protected readonly ownHub = computed(() =>
    this.fastNetMode() ? this.home.getAddressee(this.deviceId()) : undefined,
  );
  /** A breaker hangs on the main gateway's serial bus. */
  protected readonly canChoose = computed(
    () => this.home.isHomeGatewayMulti() && !this.ownHub() && this.type() !== 'MODBUS',
  );
  /**
   * The number of the choice is the key of the lookup: 0 gives the gateway of subgatewayid, 1 the
   * main one if it is a panel. The default 3 has no entry, so the id is undefined and the result
   * is false.
   */
  protected readonly fullEquipments = computed(() => {
    const main = this.home.getGatewayInfo();
    const chosen = this.home.getGateways().find(({ id }) => id === this.subgatewayid());
    const id = { 0: chosen?.id, 1: isPanelGateway(main?.type) && main?.id }[this.gateway()];
    return !!id && this.adding.isFull({ id });
  });
  protected readonly currGatewayName = computed(() => {
    const gateways = this.home.getGateways();
    if (gateways.length < 2) return '';
    // The first hit wins: a listed gateway, then one that only the table of sub-gateways has, then
    // the hub of a device that joins again or else the gateway of the current serial number.
    const gateway =
      gateways.find(({ id }) => id === this.subgatewayid()) ??
      this.subGateway() ??
      this.home.getDeviceById(this.ownHub() ?? this.uiData.getGatewaySerialNO());
    if (!gateway) return '';
    const { floorName, roomName } = this.uiData.getDeviceRoomName(gateway.id);
    const place = roomName ? `${floorName}·${roomName}` : this.texts.get('manage.default_room');
    return `${place} ${gateway.name ?? ''}`;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.state.set('ready');
    this.failure.set('');
    this.discover.setGatewaySerialNo(this.uiData.getGatewaySerialNO());
    this.visit.add(() => this.toast.hideToast());
  }

  override onBack(): void {
    if (this.isInstalling()) return this.backToInstallation();
    // Another installer may have the same gateway let one in just now.
    if (this.hasOpened) this.api.cancelAddDevice(this.ownHub());
    this.navigator.pop();
  }

  holdsButton(): boolean {
    return this.state() === 'waiting';
  }

  addDevice(): void {
    if (!this.deviceName()) return;
    const refusal = this.refusal();
    if (refusal === NO_ROOM) {
      const refuse = () => this.toast.showErrorToast(refusal);
      // The way on is addDevice itself, so a second try runs through the checks again: those for
      // the address and for a known id come after the one for a room.
      return void this.roomFirst.check(this.visit, () => this.addDevice(), refuse);
    }
    if (refusal) return this.toast.showErrorToast(refusal);
    // The old attempt has to end first, or its watch and its listener could still report a device
    // or a failure into the new one.
    this.attempt.unsubscribe();
    this.visit.add((this.attempt = new Visit()));
    this.toast.hideToast();
    this.failure.set('');
    this.state.set('waiting');
    this.hasOpened = true;
    // Comes before the command, so that a quick answer finds its listener and an up-to-date list
    // is noted as known before the new device can be in it.
    this.awaitDevice();
    this.commands.deliver(
      this.attempt,
      () => this.send(),
      (error) => error && this.giveUp(`errors.${error}`),
    );
  }

  protected selectGateway(): void {
    this.navigator.navigateForward('/device/select-gateway', this.joining());
  }

  /**
   * Writes the digits back into the field too, so that field and signal agree: "1a2" becomes "12"
   * in both. The range is checked later, in refusal.
   */
  protected typeAddress(field: HTMLInputElement): void {
    field.value = field.value.replace(/\D/g, '');
    this.modeBusAddress.set(field.value);
  }

  /**
   * Names the gateway by the last four characters of its id, so "00AB12CD" ends in "12CD". Gives
   * undefined if the home's table has no entry for the id.
   */
  private subGateway(): Pick<DeviceRecord, 'id' | 'name'> | undefined {
    const id = this.subgatewayid();
    const name = `${this.texts.get('gateway_manage.child_gateway')} ${id.slice(-4)}`;
    return this.home.getSubGateway()?.[id] && { id, name };
  }

  /** As a text of "errors". An installer works on a home that isn't there yet. */
  private refusal(): TextCode | undefined {
    const { engmode, uiData } = this;
    const isInstaller = uiData.isInstaller();
    // An installer skips the checks for a gateway, the name's length and a room, but not those for
    // the address and a known id.
    if (!isInstaller) {
      if (!uiData.getGatewaySerialNO() && !this.home.getGateways().length) return 2016;
      if (!this.common.nameLengthLegal(this.deviceName(), 'device_name')) {
        return 'device_name_length';
      }
      if (!uiData.getRooms().length) return NO_ROOM;
    }
    const address = Number(this.modeBusAddress());
    // The negated range also refuses NaN. An empty field counts as 0 and fails, 1 and 255 pass,
    // 256 fails.
    if (this.type() === 'MODBUS' && !(address >= 1 && address <= 255)) return 'set_device_address';
    // An id that the home has already is expected when a device joins again, and for an installer
    // outside both trials. For others it ends in 2003.
    const mayBeKnown =
      this.fastNetMode() || (isInstaller && !engmode.gatewayTrial && !engmode.completeTrial);
    const isKnown = uiData.getDevices().some(({ id }) => id === this.deviceId().trim());
    return isKnown && !mayBeKnown ? 2003 : undefined;
  }

  private send(): boolean {
    const name = this.deviceName().trim();
    const id = this.deviceId().trim();
    const code = this.installCode().trim();
    if (this.type() === 'MODBUS') {
      const config = { addr: Number(this.modeBusAddress()), reg: REGISTERS };
      const serialNo = this.uiData.getGatewaySerialNO();
      return this.api.addModBusDevice('MODBUS', serialNo, name, this.modeBusModelId(), config);
    }
    // Both were trimmed above, so a code of mere spaces counts as missing and the call without id
    // and code is made.
    return id && code
      ? this.api.addDevice(code, id, name, this.gateway(), this.subgatewayid())
      : this.api.addDeviceFor3Party(name, this.gateway(), this.subgatewayid());
  }

  private awaitDevice(): void {
    const awaited = this.deviceId().trim();
    const isAtHome = this.uiData.keeper() === 'cloud';
    const watch = new JoinWatch({
      devices: () => this.presentDevices(),
      // The device of a label can't be taken for another one.
      isUpToDate: () => !!awaited || !isAtHome || this.news.isUpToDate(),
      renew: async () => isAtHome && this.updates.readThings(),
    });
    // During an installation nothing in the list matches, so only the gateway's result can bring
    // the device. Otherwise a given id has to match, and without one the first newcomer is taken.
    const isIt = ({ id }: { id: string }) => !this.isInstalling() && (!awaited || id === awaited);
    // The gateway tells of it seconds before the home has it.
    let joined = '';
    // An id from the gateway goes before the list. As long as the home lacks that device,
    // afterAddSuccess returns with the attempt still open, and the look a second later tries
    // again.
    const look = () => {
      const id = joined || watch.newcomer(isIt);
      if (id) this.afterAddSuccess(id);
    };
    // The limit calls fail and not giveUp: the attempt stays open, and looking and listening go on
    // until the next tap or the end of the visit.
    watch.start(this.attempt, look, () => this.fail('errors.2006'));
    const stop = this.bus.subscribe(CmdMgrEvent.DeviceAddResult, ({ data }: ReplyEvent) => {
      const { result, id } = addResultIn(data);
      // All phones of the home hear of every device that joins.
      if (awaited && id && id !== awaited) return;
      if (result !== JOINED) return this.giveUp(failureOf(result));
      // A yes without an id settles nothing yet; the watch on the list may still find the device.
      if (!id) return;
      // The first id counts: later results can neither replace it nor turn the attempt into a
      // failure.
      stop();
      joined = id;
    });
    this.attempt.add(stop);
  }

  /** What hangs on the gateways' radio now. One that joins again was offline. */
  private presentDevices(): Readonly<DeviceRecord>[] {
    const hasRadio = (type: string) =>
      isZigbeeDevice(type) && !isInfraredRemote(type) && type !== 'group';
    // In fastNetMode only devices with alive 1 are listed. An offline one is therefore missing
    // from the known ids and shows up as new when it returns, although the home has had it all
    // along.
    return this.uiData
      .getDevices()
      .filter(({ type, alive }) => hasRadio(type) && (!this.fastNetMode() || alive === 1));
  }

  private giveUp(text: string): void {
    this.attempt.unsubscribe();
    this.fail(text);
  }

  private fail(text: string): void {
    this.state.set('ready');
    this.failure.set(text);
    this.toast.showFailToast(this.texts.get(text));
  }

  private afterAddSuccess(id: string): void {
    if (this.isInstalling()) {
      const installedName = this.deviceName();
      this.attempt.unsubscribe();
      this.engmode.updateDeviceId(id, installedName);
      this.engmode.setUnfinishedTplByType(['toInstallDevices', 'toInstallRooms']);
      return this.backToInstallation({ installedId: id, installedName });
    }
    const device = this.uiData.getDeviceById(id);
    if (!device) return;
    this.attempt.unsubscribe();
    this.failure.set('');
    this.state.set('found');
    this.toast.showSuccessMessageToast('add');
    // The record is read again when the callback runs, as it may have changed by then; the earlier
    // one serves if it is gone.
    this.leadOn(SUCCESS_MS, () => {
      if (this.fastNetMode()) this.navigator.navigateBack('/myHome');
      else this.openNaming(this.uiData.getDeviceById(id) ?? device);
    });
  }

  private openNaming(device: DeviceRecord): void {
    const { id, modelId } = device;
    const type = (isThermostatMultiDevice(device) && device.realType) || device.type;
    // The model's entry in NAMED_AS goes before the type, and the name given to this page is used
    // only if there is no default name.
    const name = this.adding.defaultName(NAMED_AS[modelId ?? ''] ?? type) || this.deviceName();
    // Looked up instead of passed on, so that an id which belongs to no room becomes undefined for
    // the next page.
    const roomId = this.uiData.getRoomById(this.roomId())?.id;
    const page =
      this.uiData.keeper() === 'gateway' ? '/device/detail' : '/device/device-detail-wifi';
    this.navigator.navigateForward(page, { id, roomId, type, name, modelId });
  }

  /** One at the gateway's hotspot goes on from its result, all others from their gateways. */
  private backToInstallation(joined = {}): void {
    const step = this.engmode.inUnFinishProgress ? 'gateway-install' : 'complete';
    this.navigator.navigateBack(stepPage(step), joined);
  }

  /** The device is one of a template, which has its name and its room already. */
  private isInstalling(): boolean {
    // With completeTrial set, a template's device takes the ordinary way: it may be found in the
    // list and goes on to be named.
    return this.uiData.keeper() === 'template' && !this.engmode.completeTrial;
  }
}
