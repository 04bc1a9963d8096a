import { computed, signal } from '@angular/core';
import { isGateway } from '../../../service/device/type-lists';
import type { EngmodeService } from '../../../service/engmode.service';
import type { DistributionSchedule, SpecialConfigItem } from '../../../service/model/installation';
import { type Result, isFresh } from '../../../service/model/result';
import { Visit } from '../../../utils/visit';
import type { Alignment, Item, Items } from './items';

const POLL_MS = 10_000;
/** Devices reach the state that they were told. */
const SEND_AFTER_MS = 3000;
/** After a restart, the schedule still tells of the failure before it. */
const GRACE_MS = 10_000;

const PENDING = 0;
export const DONE = 1;
export const FAILED = 2;
const CREATING = 3;
const GATEWAY_AWAY = 590;

/** In the order of the work. */
export const KINDS = ['scene', 'automation', 'gateway', 'scenePanel'] as const;
export type Kind = (typeof KINDS)[number];

export interface Job {
  kind: Kind;
  id: string;
  name: string;
  status: number;
  /** Of a scene or an automation. */
  item?: Item;
}

export type Trouble =
  /** A refusal, or null for no answer. */
  | { reply: Result | null }
  | { code: number }
  /** The key of a text, or the cloud's own words. */
  | { text: string };

export interface DistributionPorts {
  cloud: Pick<
    EngmodeService,
    'checkTplSchedule' | 'createTplScene' | 'checkTplSpecialSchedule' | 'setupTplSpecialSchedule'
  >;
  /** What is installed; else the answer that failed. */
  readItems(): Promise<{ items: Items } | { reply: Result | null }>;
  /** What the page calls a kind: a request carries that, too. */
  labelOf(kind: Kind): string;
  align(command: Alignment): void;
  tell(trouble: Trouble): void;
}

const isSame = (one: Job, other?: Pick<Job, 'kind' | 'id'>) =>
  one.kind === other?.kind && one.id === other.id;
const isOpen = ({ status }: Job) => status !== DONE;

/**
 * Has the cloud make a template's scenes, then its automations, then the settings of its gateways and
 * scene panels: one at a time, each when a poll shows the one before done.
 */
export class Distribution {
  private readonly scenes = signal<readonly Job[]>([]);
  private readonly specials = signal<readonly Job[]>([]);
  private readonly picked = signal<Job | undefined>(undefined);
  private readonly schedule = signal<DistributionSchedule | undefined>(undefined);

  readonly jobs = computed(() => [...this.scenes(), ...this.specials()]);
  readonly current = computed(() => this.jobs().find((job) => isSame(job, this.picked())));
  /** It was started, or there was nothing to start. */
  readonly installing = signal(false);
  readonly isRunning = signal(false);
  readonly isFinished = signal(false);

  /** There once the items were built and a schedule was read: before that, nothing is known to be done. */
  private items?: Items;
  private polling?: Visit;
  private grace?: Visit;
  /** The item whose request is on its way, or with the cloud. */
  private sent?: Job;
  /** The item whose request has failed, though it may have arrived. */
  private doubtful?: Job;
  private asked = 0;
  private answered = 0;

  constructor(
    private readonly ports: DistributionPorts,
    private readonly visit: Visit,
  ) {}

  /** While scenes are being made, the cloud's lists are counted; they also hold scenes without actions. */
  count(kind: Kind): { finish: number; sum: number } {
    const { sceneList, automationList } = (this.scenes().some(isOpen) && this.schedule()) || {};
    const told: Partial<Record<Kind, { status: number }[]>> = {
      scene: sceneList,
      automation: automationList,
    };
    const all = told[kind] ?? this.jobs().filter((job) => job.kind === kind);
    return { finish: all.filter(({ status }) => status === DONE).length, sum: all.length };
  }

  /** Reads how far it has got, and starts nothing. */
  async enter(): Promise<void> {
    const read = await this.ports.readItems();
    if (this.visit.closed) return;
    if (!('items' in read)) return this.ports.tell(read);
    const reply = await this.ports.cloud.checkTplSchedule();
    if (this.visit.closed) return;
    if (reply?.code === 200) {
      this.items = read.items;
      this.takeSchedule(reply.body);
    } else {
      this.ports.tell({ reply });
    }
    await this.checkSpecials(false);
  }

  get isEntered(): boolean {
    return !!this.items;
  }

  /** Starts, or goes on after a failure. */
  restart(): void {
    if (!this.items || this.isFinished() || this.visit.closed) return;
    const current = this.current();
    if (current?.status === FAILED) this.mark(current, PENDING);
    this.installing.set(true);
    this.stop();
    this.visit.add((this.polling = new Visit()));
    this.polling.add((this.grace = new Visit()));
    this.isRunning.set(true);
    this.polling.every(POLL_MS, () => this.check());
    this.check();
  }

  private stop(trouble?: Trouble): void {
    this.polling?.unsubscribe();
    this.isRunning.set(false);
    if (trouble) this.ports.tell(trouble);
  }

  private check(): void {
    void (this.scenes().some(isOpen) ? this.checkScenes() : this.checkSpecials(true));
  }

  /** Undefined for an answer that has been overtaken, or that nobody waits for any more. */
  private async newest<T>(question: Promise<T>, during?: Visit): Promise<T | undefined> {
    const turn = ++this.asked;
    const answer = await question;
    if (during?.closed || turn < this.answered) return undefined;
    this.answered = turn;
    return answer;
  }

  private async checkScenes(): Promise<void> {
    const reply = await this.newest(this.ports.cloud.checkTplSchedule(), this.polling);
    if (reply === undefined) return;
    if (!reply) return this.stop({ reply });
    if (reply.code !== 200) return this.ports.tell({ reply });
    this.takeSchedule(reply.body);
    const open = this.scenes().filter(isOpen);
    if (!open.length) return;

    const { grace } = this;
    grace?.after(GRACE_MS, () => grace.unsubscribe());
    const withStatus = (status: number) => open.find((job) => this.told(job)?.status === status);
    const busy = withStatus(CREATING) ?? withStatus(FAILED);
    const job = busy ?? open[0];
    const { status = PENDING, failReason } = (busy && this.told(busy)) ?? {};
    this.picked.set(job);
    this.mark(job, status);
    if (status === FAILED && grace?.closed) {
      return this.fail(job, { text: failReason || 'errors.2014' });
    }
    if (isSame(job, this.sent)) return;
    if (isSame(job, this.doubtful)) {
      if (status === CREATING) return;
      // A stored schedule is older than the request, and can't tell whether that has arrived.
      if (!isFresh(reply)) return this.ports.tell({ reply: null });
    }
    this.send(job);
  }

  private takeSchedule(schedule: DistributionSchedule): void {
    this.schedule.set(schedule);
    this.scenes.set(
      (this.items?.all ?? []).map((item) => {
        const job = { kind: item.kind, id: item.shown.id, name: item.shown.name, item };
        return { ...job, status: this.told(job)?.status === DONE ? DONE : PENDING };
      }),
    );
  }

  private told({ kind, id }: Pick<Job, 'kind' | 'id'>) {
    const list = kind === 'scene' ? 'sceneList' : 'automationList';
    return this.schedule()?.[list].find((entry) => entry.id === id);
  }

  private send(job: Job): void {
    const { items, polling } = this;
    const record = items?.request(job.item!, this.schedule()?.sceneList ?? []);
    if (!items || !record) {
      // What has joined is read anew before the next try.
      this.items = undefined;
      return this.fail(job, { text: 'engmode.miss_device' });
    }
    this.sent = job;
    for (const command of items.alignments(job.item!)) this.ports.align(command);
    this.visit.after(SEND_AFTER_MS, async () => {
      const request = { ...record, type: this.ports.labelOf(job.kind), status: job.status };
      const reply = await this.ports.cloud.createTplScene(request, job.kind);
      if (this.visit.closed || reply?.code === 200 || this.sent !== job) return;
      this.sent = undefined;
      this.doubtful = job;
      const trouble = { code: reply?.code ?? 549 };
      // For a scene the schedule decides: it is sent again if it hasn't arrived.
      if (job.kind === 'scene' || polling !== this.polling) this.ports.tell(trouble);
      else this.fail(job, trouble);
    });
  }

  private async checkSpecials(goesOn: boolean): Promise<void> {
    const during = goesOn ? this.polling : this.visit;
    const reply = await this.newest(this.ports.cloud.checkTplSpecialSchedule(), during);
    if (reply === undefined) return;
    if (reply?.code !== 200) return this.stop({ reply });
    this.takeSpecials(reply.body);
    const next = this.jobs().find(isOpen);
    if (!next) return this.finish();
    if (!goesOn) return;
    const current = this.current();
    if (current && isOpen(current)) await this.configure(current, during);
    else this.picked.set(next);
  }

  private takeSpecials(entries: readonly SpecialConfigItem[]): void {
    const jobs = entries.map(({ deviceId: id, type, name, status }): Job => ({
      kind: isGateway(type) ? 'gateway' : 'scenePanel',
      id,
      name,
      status,
    }));
    this.specials.set(KINDS.flatMap((kind) => jobs.filter((job) => job.kind === kind)));
  }

  private async configure(job: Job, during?: Visit): Promise<void> {
    const reply = await this.ports.cloud.setupTplSpecialSchedule({ deviceId: job.id });
    if (during?.closed || reply?.code === 200) return;
    if (!reply) return this.stop({ reply });
    this.fail(job, reply.code === GATEWAY_AWAY ? { text: 'engmode.gw_error' } : { reply });
  }

  private finish(): void {
    if (!this.items) return;
    this.stop();
    this.picked.set(undefined);
    this.installing.set(true);
    this.isFinished.set(true);
  }

  private fail(job: Job, trouble: Trouble): void {
    this.sent = undefined;
    this.mark(job, FAILED);
    this.stop(trouble);
  }

  private mark(job: Job, status: number): void {
    (job.item ? this.scenes : this.specials).update((jobs) =>
      jobs.map((each) => (isSame(each, job) ? { ...each, status } : each)),
    );
  }
}
