import { CmdCustomEvent, CmdGatewayEvent } from '../../../../service/event/cmd-events';
import { isFresh } from '../../../../service/model/result';
import type { Patience, SetUpRun } from './set-up-run';

interface Backup {
  time: string;
  bucketName: string;
  pathName: string;
}

interface Verdict {
  error?: unknown;
  data?: { error?: unknown };
}

/** For the road before to close. */
const BEFORE_LINK_MS = 2_000;
const LINK_LIMIT_MS = 60_000;
const RESEND_MS = 10_000;
const SENDS = 7;
const BEFORE_HOME_MS = 6_000;

/** Puts a new gateway, which is on its network now, in the old one's place, and hands it the last backup. */
export class GatewayReplaceFlow {
  private readonly oldSerialNo: string;
  private readonly serialNo: string;
  /** As it was before the cloud did anything. */
  private readonly isMain: boolean;
  private isReplaced = false;

  constructor(private readonly run: SetUpRun) {
    ({ oldSerialNo: this.oldSerialNo, serialNo: this.serialNo } = run.app.record);
    this.isMain = run.app.home.getHomeGateway()?.serialNo === this.oldSerialNo;
  }

  start(patience: Patience): void {
    const { app, homeId } = this.run;
    const request = () =>
      app.home.replaceGateway(this.oldSerialNo, homeId, app.record.randomNo, this.serialNo);
    this.run.askCloud(patience, request, ({ code }) =>
      code === 200 ? this.getBackup() : this.run.fail(code),
    );
  }

  private getBackup(): void {
    const { app, homeId, host } = this.run;
    const { certificates, home, toast, updates } = app;
    if (this.isMain) home.setHomeGateway(homeId, this.serialNo);
    // Left half-way, only the cloud knows which of the two the home's commands must go to.
    host.visit.add(() => this.isReplaced || updates.getThingShadowByHttp());
    host.show('backup');
    host.visit.add(
      home.getGatewayBackUp(this.oldSerialNo, this.serialNo).subscribe((reply) => {
        const backup = isFresh(reply) && reply.body.backupList[0];
        if (backup) {
          const goOn = this.run.during(() => this.connect(backup));
          return certificates.loadCertificate(this.serialNo, true, goOn);
        }
        host.show('none');
        if (reply && reply.code !== 200)
          toast.showErrorToast(reply.code, reply.message || undefined);
        else if (isFresh(reply)) toast.showErrorToast('bk_is_empty');
        else toast.showMessageToast('network_error');
      }),
    );
  }

  private connect(backup: Backup): void {
    const { app, homeId, host } = this.run;
    const { bus, transport } = app;
    host.show('transfer');
    transport.close();
    const linking = this.run.begin();
    linking.after(LINK_LIMIT_MS, () => {
      linking.unsubscribe();
      this.run.fail('gateway_timeout');
    });
    linking.after(BEFORE_LINK_MS, () => {
      const onConnected = () => {
        if (!this.send(backup)) return;
        linking.unsubscribe();
        this.awaitAnswer(backup);
      };
      linking.add(bus.subscribe(CmdCustomEvent.MqttConnected, onConnected));
      transport.create(homeId, 'mqtt', this.serialNo);
      transport.connect();
    });
  }

  /** A resend that finds no road counts like one that gets no answer. */
  private awaitAnswer(backup: Backup): void {
    const listening = this.run.begin();
    const resending = this.run.begin(listening);
    let sends = 1;
    resending.every(RESEND_MS, () => {
      if (sends++ < SENDS) return void this.send(backup);
      resending.unsubscribe();
      this.run.fail('gateway_timeout');
    });
    // Also after the time is up: the gateway has done it, however late.
    this.run.onReply<Verdict>(listening, CmdGatewayEvent.ReplaceRsp, ({ error, data }) => {
      listening.unsubscribe();
      const refusal = [error, data?.error].find((code) => Number(code ?? 0) !== 0);
      if (refusal !== undefined) return this.run.fail(String(refusal));
      this.isReplaced = true;
      this.run.host.show('replaced');
      this.run.after(BEFORE_HOME_MS, () => this.run.openHome());
    });
  }

  private send({ time, bucketName, pathName }: Backup): boolean {
    const day = time.slice(0, 10);
    const { commands } = this.run.app;
    return commands.replaceGateway(this.oldSerialNo, this.serialNo, day, bucketName, pathName);
  }
}
