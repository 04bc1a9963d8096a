import { type Subscription, map } from 'rxjs';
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

const dayOf = ({ time }: Backup) => time.slice(0, 10);

/** Puts a new gateway, which is on its network now, in the old one's place, and hands it the last backup. */
export class GatewayReplaceFlow {
  private readonly oldSerialNo: string;
  private readonly serialNo: string;
  /** As it was before the cloud did anything. */
  private readonly isMain: boolean;
  private isReplaced = false;
  private leaving?: Subscription;

  constructor(private readonly run: SetUpRun) {
    ({ oldSerialNo: this.oldSerialNo, serialNo: this.serialNo } = run.app.record);
    this.isMain = run.app.home.getHomeGateway()?.serialNo === this.oldSerialNo;
  }

  start(patience: Patience): void {
    const { app, homeId } = this.run;
    this.leaving = app.references.gatewayLeaves(this.oldSerialNo, this.serialNo);
    const request = () =>
      app.home.replaceGateway(this.oldSerialNo, homeId, app.record.randomNo, this.serialNo);
    this.run.askCloud(patience, request, ({ code }) => {
      if (code === 200) return this.getBackup();
      // An earlier try has got so far: the rest can be begun again.
      const hasTakenPlace = () =>
        !!app.home.getDeviceById(this.serialNo) && !app.home.getDeviceById(this.oldSerialNo);
      const decide = this.run.during(() => {
        if (hasTakenPlace()) return this.getBackup();
        this.leaving?.unsubscribe();
        this.run.fail(code);
      });
      app.updates.getThingShadowByHttp(decide, decide);
    });
  }

  private getBackup(): void {
    const { app, homeId, host } = this.run;
    const { certificates, home, updates } = app;
    if (this.isMain) home.setHomeGateway(homeId, this.serialNo);
    // Left half-way, only the cloud knows which of the two the home's commands must go to.
    host.visit.add(() => this.isReplaced || updates.getThingShadowByHttp());
    host.show('backup');
    const window = this.run.begin();
    window.after(LINK_LIMIT_MS, () => {
      window.unsubscribe();
      this.run.fail('network_error');
    });
    // The phone has just changed its network. A kept list is no answer.
    const request = () =>
      home
        .getGatewayBackUp(this.oldSerialNo, this.serialNo)
        .pipe(map((reply) => (reply?.code === 200 && !isFresh(reply) ? null : reply)));
    this.run.askCloud({ window }, request, ({ code, body }) => {
      if (code !== 200) return this.run.fail(code);
      const backup = body.backupList.at(0);
      // The new one has the old one's place by now: another try would end here, too.
      if (!backup) return this.run.fail('bk_is_empty', () => this.run.openHome());
      app.record.backupDay = dayOf(backup);
      const goOn = this.run.during(() => this.connect(backup));
      certificates.loadCertificate(this.serialNo, true, goOn);
    });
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
      // What knew the old one by its number follows as soon as the home shows the new one.
      this.run.app.updates.getThingShadowByHttp();
      this.run.host.show('replaced');
      this.run.leadOn(BEFORE_HOME_MS, () => this.run.openHome());
    });
  }

  private send(backup: Backup): boolean {
    const { bucketName, pathName } = backup;
    const { commands } = this.run.app;
    const day = dayOf(backup);
    return commands.replaceGateway(this.oldSerialNo, this.serialNo, day, bucketName, pathName);
  }
}
