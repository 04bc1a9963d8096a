/*
 * Searches for the device that is to be set up, along one of two roads chosen by its type. Over
 * Bluetooth the phone's scan fills a list, and a tap connects and goes on to the config page. For
 * the mesh the home's sockets are asked, their replies come in over the event bus, and a tap has
 * the socket confirm the device before it is named. Each search and each confirmation hangs its
 * timers and subscriptions on a Visit of its own, so that a new one can end the old one whole.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { type BlePeripheral, BleService, STAYS_OFF } from '../../../service/ble/ble.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import {
  ConfirmCommandService,
  type RoadError,
  errorIn,
} from '../../../service/cmd/confirm-command.service';
import { nameKeyOf } from '../../../service/device/device-types';
import { isTuyaLock } from '../../../service/device/type-lists';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { NearbySearchComponent } from '../set-up/nearby-search.component';
import { PROVISIONED, isSetUpOverBluetooth } from '../set-up/ways';
import { READING_MS, SetUpPage } from '../set-up/set-up-page';
import { type SubDevice, meshFinds } from './mesh-finds';

const SCAN_MS = 30_000;
const CONNECT_MS = 30_000;
const DISCOVERY_MS = 60_000;
const CONFIRM_MS = 120_000;
const NOTICE_MS = 1_500;
const LOOK_UP_MS = 1_000;

const SOCKETS = ['BlemeshGateway', 'TrackSocket'];

const ignore = () => undefined;

/** Finds the new device: a Wi-Fi device by the phone's Bluetooth, one of the mesh by the home's sockets. */
@Component({
  selector: 'app-device-scan-sps',
  templateUrl: './device-scan-sps.component.html',
  styleUrl: '../set-up/set-up.scss',
  imports: [ShareModule, NearbySearchComponent],
})
export class DeviceScanSPSComponent extends SetUpPage {
  /** A track socket's load setting. */
  readonly condition = input('');

  private readonly ble = inject(BleService);
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);

  protected readonly isMesh = computed(() => !isSetUpOverBluetooth(this.type()));
  protected readonly devices = signal<BlePeripheral[]>([]);
  protected readonly subDevices = signal<SubDevice[]>([]);
  protected readonly isOver = signal(false);
  /**
   * Stays false while anything is listed. A mesh answer that comes after the limit therefore takes
   * the notice away again.
   */
  protected readonly deviceNotFound = computed(
    () => this.isOver() && !this.devices().length && !this.subDevices().length,
  );
  private searching = new Visit();
  /** Waits for the socket's word on the device that was tapped last. */
  private confirming = new Visit();

  protected override onShow(): void {
    this.search();
  }

  /**
   * The old search is closed before the lists are emptied, so that its scan stops and its late
   * finds can't fill them again.
   */
  protected search(): void {
    this.searching.unsubscribe();
    this.searching = this.begin();
    this.devices.set([]);
    this.subDevices.set([]);
    this.isOver.set(false);
    if (this.isMesh()) this.discover();
    else this.scan();
  }

  protected connect({ id }: BlePeripheral): void {
    const goOn = () =>
      this.navigator.navigateForward('/device/config-sps', {
        type: this.type(),
        roomId: this.roomId(),
        condition: this.condition(),
      });
    // The lock platform makes its own connection.
    if (isTuyaLock(this.type())) return goOn();

    const { visit } = this;
    const isTrack = this.type() === 'TrackSocket';
    const waiting = this.wait(isTrack ? 'gateway.conn_to_tracksocket' : 'gateway.conn_to_gateway');
    // Serves the time limit as well as the connection's own failure. It is bound to waiting and
    // closes it, so that one attempt gives one message.
    const failed = this.whileShown(() => {
      waiting.unsubscribe();
      this.fail(`gateway.sps_connect_failed${PROVISIONED[this.type()] ?? ''}`, NOTICE_MS);
    }, waiting);
    waiting.after(CONNECT_MS, failed);
    // Not bound to the page as failed is: a connection that comes about after the page was left
    // still has to be ended here.
    const connected = () => {
      waiting.unsubscribe();
      // A device that stays connected shows in no further scan.
      if (visit.closed) this.ble.disconnect(null, ignore, ignore);
      else goOn();
    };
    this.ble.connectTo(id, connected, failed, true);
  }

  protected confirm(device: SubDevice): void {
    this.confirming.unsubscribe();
    const confirming = (this.confirming = this.begin());
    const waiting = this.wait('gateway.device_config');
    // Closes only the waiting notice. The look-ups and the reply subscription hang on confirming
    // and run on.
    const giveUp = () => {
      waiting.unsubscribe();
      this.fail('errors.timeout', NOTICE_MS);
    };
    const onJoined = () => {
      confirming.unsubscribe();
      waiting.unsubscribe();
      this.openNaming(device.mac, {
        homeId: this.home.getHomeId() ?? '',
        name: this.texts.get(`device_default_name.${nameKeyOf(this.type())}`),
      });
    };
    // A phone that has slept hasn't heard yet what has happened meanwhile.
    waiting.after(CONFIRM_MS, () => this.ifRefused(device.mac, onJoined, giveUp, waiting));
    // The MAC serves as the device's id in the home. A device that is there already would pass the
    // first look-up at once, whatever the socket says, so then only the reply counts.
    const isThere = () => !!this.home.getDeviceById(device.mac);
    // The socket's answer is lost when the phone sleeps.
    if (!isThere()) confirming.every(LOOK_UP_MS, () => isThere() && onJoined());
    // Also after the limit: the device is in the home then, and needs its name.
    const onReply = (reply: ReplyEvent) => {
      const { mac } = reply.data;
      // A missing code gives NaN and "0" gives 0; both are falsy, so neither is a refusal.
      const isRefusal = !!Number(errorIn(reply));
      // A reply with a MAC counts for that device only. One without a MAC counts only as a refusal
      // by the same socket.
      if (mac ? mac !== device.mac : !isRefusal || reply.gateway !== device.gateway) return;
      confirming.unsubscribe();
      waiting.unsubscribe();
      if (isRefusal) this.fail('errors.control_failed');
      else onJoined();
    };
    // Subscribed before the command is sent, so that a quick reply isn't missed.
    confirming.add(this.bus.subscribe(CmdMgrEvent.DeviceConfirmRsp, onReply));
    const error = (road: RoadError) => {
      confirming.unsubscribe();
      waiting.unsubscribe();
      this.toast.showErrorToast(road);
    };
    const send = () => this.api.confirmAddDevice(device.gateway, device);
    confirming.add(this.commands.leave(send).subscribe({ error }));
  }

  private scan(): void {
    const { searching } = this;
    // A signal tells nobody when it is set to the array it already holds, hence the copy.
    const found = this.whileShown(() => this.devices.set([...this.ble.getDevices()]), searching);
    // The limit counts from the start of the scan, not from the call. If something was found by
    // then, the scan runs on until the search is closed.
    const started = () =>
      searching.after(SCAN_MS, () => {
        if (this.devices().length) return;
        this.ble.stopScan();
        this.isOver.set(true);
      });
    const failed = this.whileShown((reason?: string) => {
      this.fail('gateway.sps_ble_open');
      // With STAYS_OFF the page remains and the search counts as over. After another failure the
      // message stands for READING_MS, then the page goes back.
      if (reason === STAYS_OFF) this.isOver.set(true);
      else this.visit.after(READING_MS, () => this.onBack());
    }, searching);
    searching.add(() => this.ble.stopScan());
    if (isTuyaLock(this.type())) this.ble.scanTuya(found, started, failed);
    else this.ble.scan(found, started, failed);
  }

  private discover(): void {
    const label = this.texts.get(`device_type.${this.type()}`);
    // Keyed by socket: a later answer replaces the earlier one of the same socket and leaves the
    // others. If S1 and S2 have each found a device and S1 then sends an empty list, S2's remains.
    const answers = new Map<string, unknown[]>();
    const onAnswer = ({ gateway, data: { data, topic } }: ReplyEvent) => {
      if (!Array.isArray(data)) return;
      answers.set(gateway ?? topic, data);
      this.subDevices.set(meshFinds(answers.values(), this.type(), label));
    };
    this.searching.add(this.bus.subscribe(CmdMgrEvent.DeviceDiscoveryRsp, onAnswer));
    this.searching.after(DISCOVERY_MS, () => this.isOver.set(true));

    const sockets = this.home.getRoster().filter(({ type }) => SOCKETS.includes(type));
    // With no socket there is nobody to ask; the timer above still ends the search.
    if (!sockets.length) return;
    // map asks every socket before includes looks at the results; some() would stop at the first
    // true.
    const ask = () =>
      sockets.map(({ id }) => this.api.queryDeviceInSps(id, { serialNo: id })).includes(true);
    const error = (road: RoadError) => {
      this.toast.showErrorToast(road);
      this.isOver.set(true);
    };
    this.searching.add(this.commands.leave(ask).subscribe({ error }));
  }
}
