import { CmdGatewayEvent, CmdNetEvent } from '../../../../service/event/cmd-events';
import type { Visit } from '../../../../utils/visit';
import { GatewayBindFlow } from './gateway-bind-flow';
import { GatewayReplaceFlow } from './gateway-replace-flow';
import {
  BEFORE_EXIT_MS,
  type Identity,
  type Patience,
  type SetUpRun,
  WIRED_PAGE,
} from './set-up-run';
import type { Progress, Step } from './steps';

export interface OnboardingView {
  showProgress(progress: Progress): void;
  /** While an attempt runs, the user can't start another. */
  setRunning(isRunning: boolean): void;
  openNaming(serialNo: string): void;
}

/** Of the link, and of the question for the gateway's identity. */
const MAX_GATEWAY_CONNECT_COUNT = 2;
const LINK_LIMIT_MS = 10_000;
const REPLY_LIMIT_MS = 30_000;
/** A failed step stands long enough to be read. */
const AFTER_FAILURE_MS = 3_000;
const ONLINE_LIMIT_MS = 180_000;
/** Past two minutes the user hears what may be wrong, and the cloud is asked half as often. */
const BIND_HELP_MS = 121_000;
/** A gateway that has the right password is in the network by then. */
const DOUBT_MS = 45_000;
const CLOUD_PAUSE_MS = { early: 3_000, late: 6_000 };

/** From the phone on a gateway's hotspot to the gateway in the home; a wired one is handed over half-way. */
export class OnboardingFlow {
  private progress: Progress = {};
  private linkAttempts = 0;
  private identityAttempts = 0;

  constructor(
    private readonly run: SetUpRun,
    private readonly view: OnboardingView,
    private readonly type: string,
  ) {}

  start(): void {
    const { bus, connectivity, record } = this.run.app;
    this.linkAttempts++;
    this.progress = {};
    this.advance({ init_gateway: 'loading' });
    this.view.setRunning(true);
    this.run.endWait();
    this.run.host.show('progress');
    record.holdsLink = true;

    const stage = this.stage('init_gateway', LINK_LIMIT_MS, this.linkAttempts);
    // The road to the cloud announces itself in the same way.
    const tryLink = this.run.during(() => {
      if (!connectivity.connectAPMode()) return;
      stage.unsubscribe();
      this.askIdentity();
    }, stage);
    stage.add(bus.subscribe(CmdNetEvent.Connected, tryLink));
    tryLink();
  }

  private askIdentity(): void {
    const { commands, record, toast } = this.run.app;
    this.advance({ init_gateway: 'success', connect_gateway: 'loading' });
    const stage = this.stage('connect_gateway', REPLY_LIMIT_MS, ++this.identityAttempts);
    if (record.formPage === 'change_con_type') {
      return this.run.recognise(stage, () => {
        stage.unsubscribe();
        this.chooseUplink();
      });
    }
    commands.bindGateway();
    this.run.onReply<Identity>(stage, CmdGatewayEvent.BindRsp, ({ data }) => {
      if (!data?.randomNo || !data.serialNo) {
        this.view.setRunning(false);
        return toast.showErrorToast('sn_empty');
      }
      stage.unsubscribe();
      // Both stand side by side, and have the same button.
      if (data.serialNo === record.oldSerialNo) {
        this.view.setRunning(false);
        return this.run.refuse('is_old_gateway');
      }
      record.setNumber(data.randomNo, data.serialNo);
      this.chooseUplink();
    });
  }

  private chooseUplink(): void {
    const { commands, connectivity, navigator, record } = this.run.app;
    if (record.connectType === 'wired') return navigator.navigateForward(WIRED_PAGE);
    if (!connectivity.connectAPMode()) return this.run.fail('please_retry');
    const stage = this.stage('connect_gateway', REPLY_LIMIT_MS);
    commands.useWireless();
    this.run.onReply(stage, CmdGatewayEvent.CfgSysRsp, () => {
      stage.unsubscribe();
      this.sendWifi();
    });
  }

  private sendWifi(): void {
    const { commands, record } = this.run.app;
    this.advance({ connect_gateway: 'success', config_wifi: 'loading' });
    const stage = this.stage('config_wifi', REPLY_LIMIT_MS);
    commands.configWifi(record.key ? record.encryption : 'none', record.ssid, record.key);
    this.run.onReply(stage, CmdGatewayEvent.CfgWifiRsp, () => {
      stage.unsubscribe();
      this.advance({ config_wifi: 'success', connect_wireless: 'loading' });
      if (record.formPage === 'change_con_type') return this.changeUplink();
      const isReplacement = record.formPage === 'replace_gateway';
      this.run.after(BEFORE_EXIT_MS, () => (isReplacement ? this.replace() : this.add()));
    });
  }

  private changeUplink(): void {
    this.run.leaveHotspot();
    const waiting = this.run.begin();
    waiting.after(ONLINE_LIMIT_MS, () => this.run.host.show('help'));
    this.doubtPassword(waiting);
    this.run.waitForGateway(waiting, () => {
      this.advance({ connect_wireless: 'success' });
      // The help may have taken its place.
      this.run.host.show('progress');
    });
  }

  private replace(): void {
    this.run.leaveHotspot();
    new GatewayReplaceFlow(this.run).start(this.startBindClock());
  }

  private add(): void {
    const { run } = this;
    const { engmode, record } = run.app;
    record.isAdding = true;
    run.leaveHotspot();
    // No tap closes the progress, and iOS has no back button: the help is the way out.
    const help = run.after(BIND_HELP_MS, () => run.host.show('help'));
    run.waitForInternet(run.host.visit, () => {
      help.unsubscribe();
      const flow = new GatewayBindFlow(run, this.startBindClock());
      if (engmode.inUnFinishProgress) flow.install();
      else if (this.type === 'SwitchGateway') flow.askToKeep(() => this.bind(flow));
      else this.bind(flow);
    });
  }

  private bind(flow: GatewayBindFlow): void {
    const { run } = this;
    const isHub = this.type === 'Gateway_COO';
    flow.bind({
      restores: isHub,
      onAccepted: () => {
        this.advance({ connect_wireless: 'success', bind_gateway: 'loading' });
        // The help may have taken its place.
        run.host.show('progress');
      },
      onBound: () => this.advance({ bind_gateway: 'success' }),
      onLoaded: () => (isHub ? run.openHome() : this.view.openNaming(run.app.record.serialNo)),
    });
  }

  private startBindClock(): Patience {
    const window = this.run.begin();
    this.doubtPassword(window);
    let pause = CLOUD_PAUSE_MS.early;
    window.after(BIND_HELP_MS, () => {
      pause = CLOUD_PAUSE_MS.late;
      this.run.host.show('help');
    });
    return { window, pauseMs: () => pause };
  }

  /** Unless this part ends soon, the user hears what is wrong most often. */
  private doubtPassword(joining: Visit): void {
    joining.after(DOUBT_MS, () => this.advance({ connect_wireless: 'late' }));
  }

  /** Fails the step unless it is ended in time; all begins again while attempts are left. */
  private stage(step: Step, limitMs: number, attempt = MAX_GATEWAY_CONNECT_COUNT): Visit {
    const stage = this.run.begin();
    stage.after(limitMs, () => {
      stage.unsubscribe();
      const retries = attempt < MAX_GATEWAY_CONNECT_COUNT;
      this.advance({ [step]: retries ? 'retry' : 'fail' });
      if (!retries) this.view.setRunning(false);
      this.run.after(AFTER_FAILURE_MS, () => (retries ? this.start() : this.giveUp(step)));
    });
    return stage;
  }

  /** Before the gateway has heard of the home's Wi-Fi, that can't be to blame. */
  private giveUp(step: Step): void {
    if (step === 'config_wifi') return this.run.host.show('help');
    this.run.app.record.searchesAnew = true;
    this.run.fail('please_retry');
  }

  private advance(change: Progress): void {
    this.progress = { ...this.progress, ...change };
    this.view.showProgress(this.progress);
  }
}
