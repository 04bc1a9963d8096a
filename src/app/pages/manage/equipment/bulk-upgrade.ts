/*
 * Keeps a picture of the home's firmware by polling and derives the list and its summary from it.
 * load fetches the reports, withJob adds the job where one matters, and take stores the result,
 * from which the computed signals follow. Starting or cancelling goes through ask and send, which
 * notes the new status in UpgradeOTAService before the things are rebuilt and then loads again.
 * onEnter must come first, because questions, requests and polling all hang on the visit it
 * brings.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { type Observable, firstValueFrom } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { type Result, isFresh } from '../../../service/model/result';
import { UpgradeOTAService } from '../../../service/upgrade-ota.service';
import { POLL_MS } from '../../../service/upgrade-ota/job-poll';
import { FirmwareStatus, isRunning } from '../../../service/upgrade-ota/job-rules';
import { Visit } from '../../../utils/visit';
import { type Thing, type Upgrade, isUnderWay, summaryOf, upgradesOf } from './home-firmware';

/** The firmware of the whole home: what is new for whom, and all of it with one tap. */
@Injectable()
export class BulkUpgrade {
  private readonly api = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly ota = inject(UpgradeOTAService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  private visit = new Visit();
  private asking = new Visit();
  private readonly things = signal<readonly Thing[]>([]);
  /** The devices that were seen under way: they stay in the count when they are done. */
  private readonly batch = signal<ReadonlySet<string>>(new Set());

  /** By device; only of those that have something new, or have just got it. */
  readonly upgrades = computed(() => {
    const upgrades = new Map<string, Upgrade>();
    for (const id of this.batch()) upgrades.set(id, { status: FirmwareStatus.latest });
    for (const [id, upgrade] of this.pending()) upgrades.set(id, upgrade);
    return upgrades;
  });
  readonly summary = computed(() => summaryOf(this.upgrades(), this.batch()));

  private readonly pending = computed(() =>
    this.things().flatMap((thing) => upgradesOf(thing, (id) => this.home.getDeviceParts(id)[0])),
  );

  onEnter(visit: Visit): void {
    this.visit = visit;
    if (this.uiData.isNormalMode()) void this.load();
  }

  onUpgradeAll(): void {
    const start = () => {
      // Read when the user agrees and not when the question opens, so a poll in between counts.
      // The jobs come from the things, so one with several open devices is sent once.
      const serials = new Set(this.summary().open.map(({ serialNo }) => serialNo));
      const jobs = this.things()
        .filter(({ report }) => serials.has(report.serialNo))
        .map(({ report: { serialNo, jobId } }) => ({ serialNo, jobId }));
      if (jobs.length) this.send(this.api.upgradeAll(this.homeId, jobs), jobs, 'QUEUED');
    };
    this.ask('manage.ota_alert_tip', 'manage.update_tip', 'manage.version_update', start);
  }

  onCancelAll(): void {
    const all = this.things().map(({ report }) => report);
    // The empty status is also what thingOf assumes when none is noted, and it makes send leave
    // the batch alone.
    const cancel = () => this.send(this.api.upgradeCancel(this.homeId), all, '');
    this.ask('gateway_detail.device_ota_cancel', '', 'confirm', cancel);
  }

  private get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  private ask(header: string, message: string, yes: string, go: () => void): void {
    // Holds on to the visit of the question; by the time of the answer, onEnter may have set
    // another.
    const { visit } = this;
    if (!this.discover.canHomeEdit()) return;
    this.toast.showAlertDialog(
      header,
      message,
      { text: yes, handler: () => !visit.closed && go() },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private send(
    request: Observable<Result | null>,
    things: { serialNo: string }[],
    jobStatus: string,
  ): void {
    const waiting = this.toast.waitFor(request).subscribe((reply) => {
      if (!isFresh(reply)) {
        this.toast.showErrorToast(reply?.code ?? 1109);
      } else {
        for (const { serialNo } of things) this.ota.setJobStatus(serialNo, jobStatus);
        // A start begins a new count, so devices finished in an earlier round drop out. take then
        // adds those under way, which thingOf can tell from the statuses set just above.
        if (jobStatus) this.batch.set(new Set());
        this.take(this.things().map(({ report, job }) => this.thingOf(report, job)));
      }
      // Of jobs that were refused, some may have begun.
      void this.load();
    });
    // Leaving the page stops the listening for the reply, and with it the toast and the reload.
    this.visit.add(waiting);
  }

  /** The versions, and the jobs of the things that need one; again and again while any runs. */
  private async load(): Promise<void> {
    // At most one round of polling is alive. Closing the former one cancels its next turn, and if
    // its replies are still on the way, the check of asking.closed throws them away.
    this.asking.unsubscribe();
    const asking = (this.asking = new Visit());
    this.visit.add(asking);
    const reply = await firstValueFrom(this.api.getHomeOTAVersion(this.homeId));
    const things = isFresh(reply) && (await Promise.all(reply.body.map((it) => this.withJob(it))));
    if (asking.closed) return;
    if (things) this.take(things);
    // A failed read is tried again too, while the last good picture stays. Once a read succeeds
    // and nothing is running, the polling ends.
    if (!things || this.summary().isRunning) asking.after(POLL_MS, () => void this.load());
  }

  private async withJob(report: Thing['report']): Promise<Thing> {
    const { serialNo, jobId, jobStatus } = report;
    // Only these states are worth a request of their own; other things go without a job.
    const hasJob = isRunning(jobStatus) || jobStatus === 'READY' || jobStatus === 'FAILED';
    if (!hasJob) return this.thingOf(report);
    const reply = await firstValueFrom(this.ota.getOTAUpgradeStatus(serialNo, jobId));
    // When the status can't be read, the job from the last round is kept, so that its progress
    // doesn't vanish for one turn.
    const known = this.things().find((thing) => thing.report.serialNo === serialNo)?.job;
    return this.thingOf(report, isFresh(reply) ? reply.body : known);
  }

  /** For some seconds after a start, the cloud may still tell of the job before. */
  private thingOf(report: Thing['report'], job?: Thing['job']): Thing {
    const { serialNo } = report;
    // True when a start was noted here but the report doesn't show it running yet. A queued job
    // without progress then takes the place of the one that was read.
    const isNew = isRunning(this.ota.getJobStatus(serialNo) ?? '') && !isRunning(report.jobStatus);
    const queued = { serialNo, device: 'all', jobStatus: 'QUEUED', progress: '' };
    return { report, job: isNew ? queued : job };
  }

  private take(things: readonly Thing[]): void {
    // Has to be set first, since pending is computed from it. The batch only grows here, so a
    // device that finishes stays counted until send empties it.
    this.things.set(things);
    const underWay = this.pending().filter(([, upgrade]) => isUnderWay(upgrade));
    this.batch.update((batch) => new Set([...batch, ...underWay.map(([id]) => id)]));
  }
}
