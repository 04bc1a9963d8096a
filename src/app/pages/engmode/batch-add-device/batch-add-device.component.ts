/*
 * Opens a gateway's joining window and follows by polling which of its planned devices have come
 * in. checkCurrGatewayOnline first makes sure that the gateway is alive, then openWindow sends the
 * command and starts the countdown. Apart from that, follow asks for progress at once and every
 * five seconds; taker drops outdated answers and take stores the rest in joined, from which rows,
 * lights and completeness are computed. searching covers the countdown and polling the questions,
 * while openUntil tells whether this phone has a window to cancel.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, inject, input, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import {
  ConfirmCommandService,
  type RoadError,
} from '../../../service/cmd/confirm-command.service';
import { isGateway } from '../../../service/device/type-lists';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { masterOf } from '../../../service/engmode/template-devices';
import type { BatchInstallProgress } from '../../../service/model/installation';
import type { Result } from '../../../service/model/result';
import type { TemplateDevice } from '../../../service/model/template';
import { countDown, minutesOf } from '../../../utils/countdown';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { InstallPage, heard } from '../installing/install-page';
import { placedIn } from '../installing/joined';
import { type Light, ProgressLightsComponent } from '../installing/progress-lights.component';
import {
  type Joined,
  type SlotState,
  candidatesFor,
  isBatchOver,
  isComplete,
  isWhole,
  joinWindow,
  stateOf,
} from './slots';

const POLL_MS = 5000;
/**
 * isRead compares with this very object, so even an answer with two empty lists counts as read.
 */
const NOTHING: Joined = { finish: [], confirm: [] };

const LOOKS: Record<SlotState, { text: string; light: Light }> = {
  installed: { text: 'engmode.has_installed', light: 'on' },
  singleBind: { text: 'engmode.to_bind_single', light: 'ask' },
  confirm: { text: 'engmode.to_bind', light: 'ask' },
  missing: { text: 'engmode.un_installed', light: 'off' },
};

type Progress = Result<BatchInstallProgress> | null;

/** Lets all devices of one gateway join at once, and shows room by room which have. */
@Component({
  selector: 'app-batch-add-device',
  templateUrl: './batch-add-device.component.html',
  styleUrl: './batch-add-device.component.scss',
  imports: [ShareModule, ProgressLightsComponent],
})
export class BatchAddDeviceComponent extends InstallPage {
  protected readonly step = stepOf('batch-add-device');
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);

  /** Its serial number. */
  readonly currGatewayId = input('');

  protected readonly deviceActiveTab = signal(0);
  /** The gateway lets devices in, or has them all. */
  protected readonly batchInstallIng = signal(false);
  protected readonly joined = signal(NOTHING);
  /** Before, nobody can say what is missing. */
  protected readonly isRead = computed(() => this.joined() !== NOTHING);
  /** The gateway still lets devices in for so long. */
  private readonly secondsLeft = signal(0);
  private searching?: Visit;
  /** By this phone's word: who only looks on leaves a colleague's search alone. */
  private openUntil = 0;
  /**
   * Ends when everything is installed or the gateway is offline; follow then makes a new one.
   */
  private polling?: Visit;
  private wasShown = false;
  /**
   * Questions are numbered: asked is the latest one sent, answered the latest whose good answer
   * was taken.
   */
  private asked = 0;
  private answered = 0;
  private isSilent = false;

  protected readonly allDevices = computed(
    () =>
      this.engmode.toInstallGateWays.find(({ serialNo }) => serialNo === this.currGatewayId())
        ?.devices ?? [],
  );
  /**
   * A row needs a device that stands in the room and among this gateway's slots. Rooms without
   * rows stay in the list, so its indexes match those of toInstallRooms.
   */
  protected readonly rooms = computed(() => {
    const slots = this.allDevices();
    return this.engmode.toInstallRooms.map(({ id, devices = [], ...room }) => ({
      id,
      label: placedIn(room),
      rows: devices
        .filter((device) => !isGateway(device.type) && slots.some(({ id }) => id === device.id))
        .map((device) => {
          const state = this.isRead() ? stateOf(device, slots, this.joined()) : 'missing';
          const channels = device.iconDevice.map((channel) => channel.name).join(' ');
          return { device, channels, state, ...LOOKS[state] };
        }),
    }));
  });
  protected readonly lights = computed(() =>
    this.rooms().flatMap(({ rows }) => rows.map(({ light }) => light)),
  );
  /**
   * Devices that still wait for confirmation don't count: with 2 of 3 finished and 1 to confirm, 2
   * >= 3 is false and onComplete does nothing.
   */
  protected readonly hasAll = computed(
    () => this.joined().finish.length >= this.allDevices().length,
  );
  protected readonly isWhole = computed(() => isWhole(this.allDevices(), this.joined()));
  protected readonly timeLeft = computed(() =>
    this.hasAll() || this.isWhole() || !this.secondsLeft() ? '' : minutesOf(this.secondsLeft()),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.follow();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.endSearch();
  }

  override onBack(): void {
    // Leaving by the back button also stops the gateway from letting devices in, if this phone
    // opened it.
    this.closeWindow();
    this.navigator.navigateBack(this.step.back);
  }

  protected onChangeDeviceTab(index: number): void {
    this.deviceActiveTab.set(index);
    this.follow();
  }

  protected checkCurrGatewayOnline(): void {
    const master = this.master();
    if (!master) return;
    this.waitFor(this.askForProgress(), (reply) => {
      if (!reply) return this.toast.showErrorToast('network_error');
      if (reply.code !== 200) return this.tellFailure(reply);
      // Stricter than take: a gateway that the answer doesn't list counts as offline here, because
      // only 1 may open a window.
      if (this.aliveIn(reply.body) !== 1) return this.toast.showErrorToast('gw_offline');
      this.openWindow(master);
    });
  }

  protected showTip({ realType: type }: TemplateDevice): void {
    this.navigator.navigateForward('/engmode/connect-device-tip', { type, source: 'tip' });
  }

  protected goToSingleBind(device: TemplateDevice): void {
    if (!isBatchOver(this.allDevices(), this.joined())) {
      return this.toast.showErrorToast('no_support_after_batch_install');
    }
    const slot = this.slotOf(device);
    if (!slot) return;
    // Closed only when the slot is known: without a master the user stays here, and the search
    // goes on.
    this.closeWindow();
    this.navigator.navigateForward('/engmode/connect-device-tip', { source: 'connect', ...slot });
  }

  protected goToBindDevice(device: TemplateDevice): void {
    const slot = this.slotOf(device);
    if (!slot) return;
    // The window stays open on this way, so other devices can go on joining while one is
    // confirmed.
    const filterDevices = JSON.stringify(candidatesFor(device, this.joined()));
    this.navigator.navigateForward('/engmode/bind-confirm-deivce', { ...slot, filterDevices });
  }

  protected onComplete(): void {
    if (!this.hasAll()) return;
    this.polling?.unsubscribe();
    this.closeWindow();
    const { toInstallGateWays: gateways, currSetupId: setupId } = this.engmode;
    const back = () => this.navigator.navigateBack(this.step.back);
    // As long as a gateway has no serial number the cloud isn't asked, and the way leads back to
    // the others.
    if (!gateways.every(({ serialNo }) => serialNo)) return back();
    // The question names no gateway, as isComplete judges all of them. A failed answer is told and
    // then leads back, like an unfinished set-up.
    this.waitFor(this.engmode.getBatchInstallProgress({ setupId }).then(heard), (reply) => {
      if (reply?.code !== 200) this.tellFailure(reply);
      if (reply?.code !== 200 || !isComplete(gateways, reply.body)) return back();
      this.navigator.navigateForward(this.step.next);
    });
  }

  private openWindow(master: string): void {
    const gateway = this.currGatewayId();
    const seconds = joinWindow(this.allDevices());
    const joinBy = gateway === master ? 1 : 0;
    const send = () =>
      this.api.batchAddDevice('engineeringDevice', joinBy, master, gateway, 1, `${seconds}`);
    const next = () => {
      // Runs when the command has got through, not at the tap. An earlier search has to end first,
      // or two countdowns would write secondsLeft in turn.
      this.endSearch();
      // In milliseconds, like Date.now(): a window of 180 seconds adds 180000.
      this.openUntil = Date.now() + seconds * 1000;
      // The countdown and the listener below share one Visit, so endSearch stops both.
      this.searching = new Visit(countDown(seconds, (left) => this.secondsLeft.set(left)));
      // A colleague who had opened it, too, has closed it for everybody.
      this.searching.add(this.bus.subscribe(CmdMgrEvent.DeviceCancelAddRsp, () => this.onClosed()));
      this.batchInstallIng.set(true);
      // An earlier answer may have ended the polling, for instance while the gateway was offline;
      // this starts it again.
      this.follow();
    };
    const error = (road: RoadError) => this.toast.showErrorToast(road);
    this.visit.add(
      this.toast.waitFor(this.commands.leave(send), { canLeave: true }).subscribe({ next, error }),
    );
  }

  /**
   * Leaves openUntil alone on purpose of order: when the last device is in, take ends the
   * countdown, and closeWindow can still send the cancel command afterwards.
   */
  private endSearch(): void {
    this.searching?.unsubscribe();
    this.secondsLeft.set(0);
  }

  private closeWindow(): void {
    // Looked up directly, since master() would show an error to someone who is just leaving.
    const master = masterOf(this.engmode.toInstallGateWays)?.serialNo;
    // Past openUntil this phone's window has run out, and a command could only end somebody
    // else's.
    if (master && Date.now() < this.openUntil) this.api.cancelAddDevice(master);
    this.onClosed();
  }

  private onClosed(): void {
    this.endSearch();
    // Without this, a later closeWindow would cancel a window that is already closed, and perhaps
    // one that a colleague has opened since.
    this.openUntil = 0;
  }

  /** Asks now, and from now on. */
  private follow(): void {
    this.isSilent = false;
    // Who comes back has the rows to look at.
    if (this.wasShown) this.whenAnswered(this.askForProgress(), this.taker());
    else this.waitFor(this.askForProgress(), this.taker());
    this.wasShown = true;
    // follow is called on entry, on a change of tab and after opening; a running polling is kept,
    // so questions don't multiply.
    if (this.polling && !this.polling.closed) return;
    // Belonging to the page's visit, the polling ends together with it.
    this.visit.add((this.polling = new Visit()));
    this.polling.every(POLL_MS, () => this.whenAnswered(this.askForProgress(), this.taker()));
  }

  private askForProgress(): Promise<Progress> {
    const query = { setupId: this.engmode.currSetupId, progressGateway: this.currGatewayId() };
    return this.engmode.getBatchInstallProgress(query).then(heard);
  }

  /** Takes the answer to one question, unless a later one has been answered. */
  private taker(): (reply: Progress) => void {
    const turn = ++this.asked;
    return (reply) => {
      // If questions 4 and 5 are out and 5 is answered first, answered is 5 and the late 4 is
      // dropped. Otherwise older progress would overwrite newer.
      if (turn < this.answered) return;
      // A notice takes all touches for a while: one for each silence is enough.
      const isNews = !this.isSilent;
      this.isSilent = !reply;
      if (!reply) return isNews ? this.tellFailure(reply) : undefined;
      if (reply.code !== 200) return;
      // Set for good answers only: a failed question 5 doesn't shut out the answer to 4.
      this.answered = turn;
      this.take(reply.body);
    };
  }

  private take(progress: BatchInstallProgress): void {
    this.joined.set(progress);
    const isDone = !progress.uninstall.length;
    // Only a plain 0 means offline. A gateway that isn't listed gives undefined, and the polling
    // goes on.
    const isAway = this.aliveIn(progress) === 0;
    // An alert comes once, though more answers may be on their way.
    if (isAway && !this.polling?.closed) {
      this.toast.showAlertDialog('', 'errors.batch_install_gw_offline', { text: 'get_it' });
    }
    // Sets secondsLeft to 0, which the last line reads: once all are in, isDone alone keeps
    // batchInstallIng true.
    if (isAway || isDone) this.endSearch();
    // Must come after the alert, which takes a closed polling as the sign that it isn't needed any
    // more.
    if (isDone || isAway) this.polling?.unsubscribe();
    // What stayed silent for the whole window gets another.
    this.batchInstallIng.set(!isAway && (isDone || this.secondsLeft() > 0));
  }

  private aliveIn({ gateways }: BatchInstallProgress): number | undefined {
    return gateways.find(({ id }) => id === this.currGatewayId())?.alive;
  }

  /** All commands go to it. Tells the installer when it isn't known. */
  private master(): string | undefined {
    const serialNo = masterOf(this.engmode.toInstallGateWays)?.serialNo;
    if (!serialNo) this.toast.showErrorToast('wait_data_load');
    return serialNo;
  }

  /**
   * Gives undefined without a master. The installer has been told by then, so callers simply
   * return.
   */
  private slotOf({ id: deviceTplId, realType: type }: TemplateDevice) {
    const masterGatewayId = this.master();
    if (!masterGatewayId) return undefined;
    return { type, deviceTplId, masterGatewayId, currGatewayId: this.currGatewayId() };
  }
}
