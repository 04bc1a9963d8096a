import { computed, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { UpgradeOTAService } from '../../../service/upgrade-ota.service';
import { pollJob } from '../../../service/upgrade-ota/job-poll';
import {
  type FirmwareState,
  FirmwareStatus,
  type Offer,
  type Versions,
  hasAny,
  isRunning,
  readGatewayJob,
} from '../../../service/upgrade-ota/job-rules';
import { Visit } from '../../../utils/visit';
import { showFailure } from '../../share/show-failure';

const { unknown, latest, available, waiting, updating, failed } = FirmwareStatus;

/** The cloud needs a moment to know of a job that it has accepted. */
const FIRST_POLL_MS = 1000;
/** Until then an alert is on the screen, and takes the second tap of a double one. */
const ALERT_MS = 600;

const WORDS: Record<FirmwareStatus, string> = {
  [unknown]: 'gateway_manage.mode_unknown',
  [latest]: 'gateway_detail.latest',
  [available]: 'gateway_detail.has_new_ver',
  [waiting]: 'gateway_detail.wait_update',
  [updating]: 'gateway_detail.upgrading',
  [failed]: 'gateway_detail.update_failed',
};

/** All upgrades of a hub and its sub-gateways run under the hub's serial number. */
export interface GatewayJob {
  serialNo: string;
  jobId: string;
  jobStatus: string;
  /** "gateway", or the id of a sub-gateway. */
  target: string;
}

/** The firmware of the hub, or of one of its sub-gateways: starts the cloud's job, and follows it. */
export class GatewayUpgrade {
  private readonly ota = inject(UpgradeOTAService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  readonly state = signal<FirmwareState>({ status: unknown });
  readonly installed = signal<Versions>({});
  readonly word = computed(() => WORDS[this.state().status]);
  /** Only while it is updating. */
  readonly progress = computed(() => this.state().progress);

  private job?: GatewayJob;
  private newer: Versions = {};
  private visit = new Visit();
  private poll = new Visit();
  private alertedAt = -Infinity;

  /** Takes what the cloud has just told; a job is followed until the visit ends. */
  offer(visit: Visit, job: GatewayJob, { installed, newer }: Offer): void {
    this.poll.unsubscribe();
    this.visit = visit;
    this.job = job;
    this.newer = newer;
    this.installed.update((known) => ({ ...known, ...installed }));
    this.state.set({ status: hasAny(newer) ? available : latest });
    if (hasAny(newer) && isRunning(job.jobStatus)) this.follow(job);
  }

  doOTAUpdateAlert(): void {
    if (Date.now() - this.alertedAt < ALERT_MS) return;
    this.alertedAt = Date.now();
    const { toast, visit } = this;
    const ask = (header: string, message: string, text: string) =>
      toast.showAlertDialog(
        header,
        message,
        { text, handler: () => visit.closed || this.doOTAUpdate() },
        { text: 'common.cancel', role: 'cancel' },
      );
    const tell = (header: string) => toast.showAlertDialog(header, '', { text: 'common.got_it' });
    switch (this.state().status) {
      case available: {
        const version = this.newer.deviceVersion ?? this.newer.cooVersion;
        const message = this.texts.get('gateway_detail.latest_version') + version;
        return ask('gateway_detail.confirm_upgrade_gateway', message, 'common.confirm');
      }
      case failed:
        return ask('gateway_detail.update_failed', '', 'common.retry');
      case latest:
        return tell('gateway_detail.cur_latest_ver');
      case updating:
        return tell('gateway_detail.upgrading');
    }
  }

  private doOTAUpdate(): void {
    const { job } = this;
    if (!job) return;
    this.ota.upgradeOTA(job.serialNo, job.jobId, job.target).subscribe((reply) => {
      if (reply?.code !== 200) return showFailure(this.toast, reply);
      this.poll.unsubscribe();
      this.state.set({ status: waiting });
      this.visit.after(FIRST_POLL_MS, () => this.follow(job));
    });
  }

  private follow({ serialNo, jobId, target }: GatewayJob): void {
    this.poll.unsubscribe();
    this.poll = pollJob(
      this.visit,
      () => firstValueFrom(this.ota.getOTAUpgradeStatus(serialNo, jobId)),
      // A kept reply may tell of the end of an earlier job.
      (reply) => isFresh(reply) && this.take(readGatewayJob(reply.body, target)),
    );
  }

  private take(state?: FirmwareState): void {
    if (!state) return;
    const { status } = state;
    this.state.set(state);
    if (status !== waiting && status !== updating) this.poll.unsubscribe();
    if (status === failed) this.toast.showErrorToast('gateway_update_fail');
    if (status === latest) {
      this.installed.update((known) => ({ ...known, ...this.newer }));
      this.toast.showSuccessMessageToast('gateway_update_success');
    }
  }
}
