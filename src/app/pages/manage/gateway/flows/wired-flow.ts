import { CmdGatewayEvent } from '../../../../service/event/cmd-events';
import type { Visit } from '../../../../utils/visit';
import { GatewayBindFlow } from './gateway-bind-flow';
import { GatewayReplaceFlow } from './gateway-replace-flow';
import { BEFORE_EXIT_MS, type SetUpRun } from './set-up-run';

/** All must be done within three minutes. */
const WINDOW_MS = 181_000;
const AFTER_EXIT_MS = 1_000;

/** From the link to a gateway's hotspot to the gateway in the home, by its cable. */
export class WiredFlow {
  constructor(
    private readonly run: SetUpRun,
    private readonly onTimeout: () => void,
  ) {
    run.app.record.holdsLink = true;
  }

  start(): void {
    const { run } = this;
    const { commands, connectivity } = run.app;
    if (!connectivity.connectAPMode()) return run.fail('please_retry');
    const window = run.begin();
    window.after(WINDOW_MS, () => {
      window.unsubscribe();
      run.host.show('none');
      this.onTimeout();
    });
    run.host.show('progress');
    // While the cable was plugged in, the phone may have changed over to another hotspot.
    run.recognise(window, () => {
      commands.useEthernet();
      const asking = run.begin(window);
      run.onReply(asking, CmdGatewayEvent.CfgSysRsp, () => {
        asking.unsubscribe();
        window.after(BEFORE_EXIT_MS, () => this.leaveHotspot(window));
      });
    });
  }

  private leaveHotspot(window: Visit): void {
    const { run } = this;
    const { formPage } = run.app.record;
    run.leaveHotspot();
    if (formPage === 'change_con_type') {
      return run.waitForGateway(window, () => run.host.show('none'));
    }
    window.after(AFTER_EXIT_MS, () => {
      if (formPage === 'replace_gateway') new GatewayReplaceFlow(run).start({ window });
      else run.waitForInternet(window, () => this.bind(window));
    });
  }

  private bind(window: Visit): void {
    const { run } = this;
    new GatewayBindFlow(run, { window }).bind({
      restores: true,
      onBound: () => {
        run.host.show('none');
        run.wait('success.gateway_bind_success');
      },
      onLoaded: () => run.openHome(),
    });
  }
}
