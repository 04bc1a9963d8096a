/*
 * Compares the template's devices with those of the home every few seconds and marks the ones that
 * have joined. The marks feed the lights, and the lights decide whether the next step is open.
 * That step builds a ConfigPush from the template's lists and follows it through callbacks until
 * the page turns to its finished state. Two lifetimes matter: the visit ends with the page, while
 * the push hangs on its own Visit and goes on until it is done, the user exits, the home changes
 * or the account signs out.
 */
import {
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { isCurtainKind } from '../../../service/engmode/template-devices';
import { EventBusService } from '../../../service/event/event-bus.service';
import { HomeService } from '../../../service/home.service';
import type { TemplateDevice } from '../../../service/model/template';
import { GatewayCalls } from '../../../service/writes/gateway-calls';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { DeviceRingComponent } from '../installing/device-ring.component';
import { type HomeCounts, HomeCountsComponent } from '../installing/home-counts.component';
import { InstallPage, NOT_SENT } from '../installing/install-page';
import { withMark } from '../installing/joined';
import type { Light } from '../installing/progress-lights.component';
import { RoomTilesComponent } from '../installing/room-tiles.component';
import { ConfigPush } from './config-push';

const CHECK_MS = 5000;

/** Which devices of the template have joined; with all of them, the gateway gets its rooms and scenes. */
@Component({
  selector: 'app-complete',
  templateUrl: './complete.component.html',
  styleUrl: './complete.component.scss',
  imports: [ShareModule, DeviceRingComponent, HomeCountsComponent, RoomTilesComponent],
})
export class CompleteComponent extends InstallPage {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly calls = inject(GatewayCalls);
  private readonly home = inject(HomeService);

  /**
   * The transform takes text as well: 'false' counts as false, an empty attribute as true.
   */
  readonly finished = input(false, { transform: booleanAttribute });

  /**
   * Starts from the input, but can be set here when the push is done. A later change of the input
   * would overwrite that.
   */
  protected readonly isFinished = linkedSignal(() => this.finished());
  protected readonly asksToExit = signal(false);
  /**
   * Kept after a failure, because it remembers what has been sent.
   */
  private push?: ConfigPush;
  /**
   * Apart from the page's visit, so that leaving the page doesn't stop a running push.
   */
  private readonly pushing = new Visit();

  protected readonly floors = computed(() => this.engmode.getConstructedRooms());
  protected readonly lights = computed(() =>
    this.engmode.toInstallDevices.map(({ uploaded }): Light => (uploaded ? 'on' : 'bad')),
  );
  /** An empty template is never complete. */
  protected readonly missing = computed(() =>
    this.lights().length ? this.lights().filter((light) => light === 'bad').length : 1,
  );
  /** Not by the mode: after a trial none is on, and the cloud's lists don't know the installation. */
  protected readonly counts = computed((): HomeCounts => {
    const { engmode } = this;
    return {
      room: engmode.getToInstallRooms().length,
      device: engmode.getToInstallDevices().length,
      scene: engmode.getScenes().length,
      auto: engmode.getAutomations(false).length,
    };
  });
  /**
   * The curtain entry is there only if at least one device of the template is of a curtain kind.
   */
  protected readonly entries = computed(() => [
    { text: 'engmode.enter_trial', open: () => this.goToTrialMode() },
    { text: 'engmode.signal_detection', open: () => this.goToSignalDetection() },
    ...(this.engmode.toInstallDevices.some(isCurtainKind)
      ? [{ text: 'engmode.curtain_config', open: () => this.goToCurtain() }]
      : []),
    {
      text: 'engmode.gateway_info',
      open: () => this.navigator.navigateForward('/manage/gateway-detail'),
    },
  ]);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(() => this.toast.hideToast());
    // Checked directly as well, so that the lights don't depend on the first tick of the timer.
    this.checkDevices();
    this.visit.every(CHECK_MS, () => this.checkDevices());
  }

  protected onConfirmExit(): void {
    this.asksToExit.set(false);
    // Stops a running push before its template is cleared. A stopped push sends nothing more and
    // doesn't call onEnd.
    this.pushing.unsubscribe();
    this.engmode.clearUnfinishedTpl();
    this.api.exitPatchInstall();
    this.engmode.setIsTrial(false);
    this.leave();
  }

  protected goToReinstall({ realType: type, name }: TemplateDevice): void {
    this.navigator.navigateForward('/device/scan-code', { engmode: true, type, name });
  }

  protected goToNextStep(): void {
    // Any number but 0 stops here. With three devices of which one has joined it is 2; with no
    // devices it is 1.
    if (this.missing()) {
      return this.toast.showAlertMessage('confirm_device', undefined, 'confirm', 'engmode');
    }
    // A second try uses the same push, so icons and keys that went out aren't sent again. The
    // template is therefore the one of the first try. Starting while it runs does nothing.
    this.push ??= this.newPush();
    this.push.start();
  }

  protected goToCreateEngMode(): void {
    this.engmode.clearInEngmode();
    this.leave();
  }

  private goToTrialMode(): void {
    const { engmode } = this;
    // The flags are set before navigating, so that the next page finds them.
    engmode.setCompleteTrialFlag(true);
    engmode.setIsTrial(true);
    engmode.clearInEngmode();
    this.navigator.navigateForward('/engmode/trial-mode', { from: 'complete' });
  }

  private goToSignalDetection(): void {
    this.engmode.setIsTrial(true);
    this.navigator.navigateForward('/engmode/signal-quality-detection');
  }

  private goToCurtain(): void {
    this.engmode.setCompleteTrialFlag(true);
    this.navigator.navigateForward('/engmode/curtain-setting');
  }

  private checkDevices(): void {
    // The timer runs as long as the visit, also after the push has finished.
    if (this.isFinished()) return;
    // The home's names are the cloud's, which has none for these devices yet.
    const names = new Map(this.engmode.getDevices().map(({ id, name }) => [id, name]));
    // The name known to the engineering mode wins, and the home's name is only used for an id that
    // is missing there.
    const known = this.home
      .getDevices()
      .map(({ id, type, name }) => ({ id, type, name: names.get(id) ?? name }));
    this.engmode.changeDevices((device) => withMark(device, known));
  }

  /** It outlives the page, so that no gateway is left half set up; but it reaches no other home. */
  private newPush(): ConfigPush {
    const { api, engmode, toast } = this;
    // The push needs the gateway's device ids per room. Devices without one drop out: ids A, none
    // and C give ['A', 'C']. A room without devices gets an empty list.
    const rooms = engmode.getToInstallRooms().map((room) => ({
      ...room,
      devlists: (room.devices ?? []).flatMap(({ deviceId }) => deviceId ?? []),
    }));
    engmode.setToInstallRooms(rooms);
    const template = {
      rooms,
      devices: engmode.getToInstallDevices(),
      scenes: engmode.getToInstallScenes(),
      automation: engmode.getToInstallAutoList(),
    };
    const push = new ConfigPush(template, {
      api,
      // All three lists are asked for at once, and one failure makes the whole read false. The
      // push then ends rather than compare with old lists.
      read: async () => {
        const kinds = ['room', 'scene', 'automation'] as const;
        return (await Promise.all(kinds.map((kind) => this.calls.renew(kind)))).every(Boolean);
      },
      // Asked again at each call, not copied, because the push compares with the lists before
      // sending and again at the end.
      kept: (kind) =>
        kind === 'room' ? engmode.getRoomsWithoutDevicefilter() : engmode.getStored(kind),
      onStage: (stage) => {
        // The push may outlive the page, and its progress must not show up on another one.
        if (!this.visit.closed) toast.showModuleWaitMessageToast('engmode', stage);
      },
      // A failure is told even when the page has been left. The push stays for another try, and
      // the template is not cleared.
      onEnd: (isDone) => {
        if (!this.visit.closed) toast.hideToast();
        if (!isDone) return toast.showErrorToast(NOT_SENT);
        engmode.clearUnfinishedTpl();
        // Drops the two event subscriptions. The stop that also hangs here has no effect by now,
        // as the push stops itself before it calls onEnd.
        this.pushing.unsubscribe();
        this.isFinished.set(true);
      },
    });
    const { pushing } = this;
    pushing.add(() => push.stop());
    // Either event ends the push and both subscriptions together, so a push under way doesn't go
    // on against another home.
    for (const event of ['home_changed', 'signed_out'] as const) {
      pushing.add(this.bus.subscribe(event, () => pushing.unsubscribe()));
    }
    return push;
  }
}
