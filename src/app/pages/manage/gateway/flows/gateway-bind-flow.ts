import { stepPage } from '../../../../service/engmode/steps';
import { from, map } from 'rxjs';
import { BOUND_ELSEWHERE } from '../../../../service/api/bind-in-cloud';
import { PLACE_TAKEN, bindGateway } from '../../../../service/engmode/bind-gateway';
import type { Patience, SetUpRun } from './set-up-run';

export interface Binding {
  /** Whether what an installer has left in the cloud is put onto the gateway. */
  restores: boolean;
  /** The cloud has said yes. */
  onAccepted?(): void;
  /** … and the installer's data have had their time. */
  onBound(): void;
  /** The home was read anew, or couldn't be. */
  onLoaded(): void;
}

const HAS_DEVICES = 1406;
const REFUSED = [BOUND_ELSEWHERE, PLACE_TAKEN];
const FINAL = [200, HAS_DEVICES, ...REFUSED];
const RESTORE_MS = 10_000;
/** Until the cloud shows the gateway in the home. */
const BEFORE_RELOAD_MS = 5_000;
const NOTICE_MS = 3_000;

/** Tells the cloud that the gateway, which is on its network now, belongs to the home. */
export class GatewayBindFlow {
  constructor(
    private readonly run: SetUpRun,
    private readonly patience: Patience,
  ) {}

  /** A switch gateway may become the home's master, if the cloud and the user say so. The first one is it. */
  askToKeep(goOn: () => void): void {
    const { app, homeId, host } = this.run;
    const { record, toast } = app;
    const answer = (keep: 1 | 2) =>
      this.run.during(() => {
        record.keep = keep;
        goOn();
      });
    host.visit.add(
      record.getCheckKeepVal({ homeId, serialNo: record.serialNo }).subscribe((reply) => {
        record.checkKeep = reply?.code === 200 ? reply.body.checkKeep : 0;
        if (!record.checkKeep) return goOn();
        if (!app.home.isLed()) return answer(2)();
        toast.showAlertDialog(
          'gateway.new_identity_tip',
          '',
          { text: 'confirm', handler: answer(2) },
          { text: 'cancel', handler: answer(1) },
          false,
        );
      }),
    );
  }

  bind(binding: Binding): void {
    const { app, homeId } = this.run;
    const { serialNo, randomNo, keep } = app.record;
    const request = () => app.api.bindGateway(homeId, serialNo, randomNo, keep);
    this.run.askCloud(this.patience, request, ({ code, body }) => {
      if (code === 200) return this.accept(binding, body.engineering === 1);
      // The repetition of a request whose yes was lost is refused: the home has the gateway then.
      const decide = this.run.during((isKnown?: boolean) =>
        app.home.getDeviceById(serialNo)
          ? this.accept(binding)
          : this.run.fail(isKnown ? code : 'not_known'),
      );
      app.updates.getThingShadowByHttp(decide, decide);
    });
  }

  /** An installer's gateway takes the place of one in his template. */
  install(): void {
    const { engmode, navigator, record, toast } = this.run.app;
    const { serialNo, randomNo } = record;
    // Whatever else the cloud says counts as no answer.
    const request = () =>
      from(bindGateway(engmode, { serialNo, randomNo })).pipe(
        map((reply) => (reply && FINAL.includes(reply.code) ? reply : null)),
      );

    this.run.askCloud(this.patience, request, ({ code }) => {
      if (REFUSED.includes(code)) return this.run.fail(code);
      this.run.host.show('none');
      if (code === 200) {
        navigator.navigateBack(stepPage('gateway-install'));
        toast.showSuccessMessageToast('bind', undefined, true);
      } else {
        toast.showErrorToast('gateway_has_device_already', undefined, NOTICE_MS);
        this.run.after(NOTICE_MS, () => navigator.pop());
      }
    });
  }

  private accept(binding: Binding, isPrepared = false): void {
    const { app, homeId } = this.run;
    binding.onAccepted?.();
    if (!binding.restores || !isPrepared) return this.finish(binding);
    app.api
      .syncGatewayData(homeId, app.record.serialNo)
      .subscribe((reply) => app.log.log('GatewayBindFlow restore', reply?.code));
    this.run.leadOn(RESTORE_MS, () => this.finish(binding));
  }

  private finish(binding: Binding): void {
    const { record, updates } = this.run.app;
    record.isAdding = false;
    binding.onBound();
    this.run.leadOn(BEFORE_RELOAD_MS, () => {
      this.run.host.show('none');
      this.run.wait();
      const goOn = this.run.during(() => binding.onLoaded());
      updates.getThingShadowByHttp(goOn, goOn);
    });
  }
}
