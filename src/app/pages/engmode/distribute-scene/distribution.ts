import { computed, signal } from '@angular/core';
import { isGateway } from '../../../service/device/type-lists';
import type { EngmodeService } from '../../../service/engmode.service';
import type { DistributionSchedule, SpecialConfigItem } from '../../../service/model/installation';
import { type Result, isFresh } from '../../../service/model/result';
import { Visit } from '../../../utils/visit';
import type { Alignment, Item, Items } from './items';

/** Soon after each request, then less and less often. */
const PAUSES_MS = [1000, 1000, 2000, 3000, 5000] as const;
const LONGEST_PAUSE_MS = 10_000;
/** Devices reach the state that they were told. */
const ALIGNED_MS = 3000;
/** For a request to show in what the cloud tells: until then, that may still be of the time before it. */
const GRACE_MS = 10_000;

const PENDING = 0;
export const DONE = 1;
export const FAILED = 2;
const CREATING = 3;
const GATEWAY_AWAY = 590;
/** The app's own: nothing is left that it would do, so it isn't made. */
export const IDLE = -1;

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
  /** A refusal; null or a kept reply for no answer. */
  | { reply: Result | null }
  | { code: number }
  /** The key of a text, or the cloud's own words. */
  | { text: string };

export interface DistributionPorts {
  cloud: Pick<
    EngmodeService,
    | 'checkTplSchedule'
    | 'createTplScene'
    | 'remakeScene'
    | 'checkTplSpecialSchedule'
    | 'setupTplSpecialSchedule'
  >;
  /**
   * What is installed, and `Items.outdated`; else the answer that failed, or nothing once the installer knows what
   * is missing.
   */
  readItems(): Promise<
    { items: Items; outdated: Map<Item, string> } | { reply: Result | null } | undefined
  >;
  /** Whether the keys of this scene panel are known to run scenes. */
  hasKeys(serialNo: string): Promise<boolean>;
  /** What the page calls a kind: a request carries that, too. */
  labelOf(kind: Kind): string;
  align(command: Alignment): void;
  tell(trouble: Trouble): void;
}

/** A request that has left. */
interface Order {
  job: Job;
  at: number;
  /** The cloud has said that it heard it. */
  isTaken: boolean;
  /** A failure that the cloud tells may be the one before. */
  isRepeated: boolean;
}

const isSame = (one: Job, other?: Pick<Job, 'kind' | 'id'>) =>
  one.kind === other?.kind && one.id === other.id;
const isOpen = ({ status }: Job) => status !== DONE && status !== IDLE;

/**
 * Has the cloud make a template's scenes, then its automations, then the settings of its gateways and
 * scene panels: one at a time, each when the one before shows as done. It only stops at a job that has
 * failed: a silent cloud is asked again.
 */
export class Distribution {
  private readonly scenes = signal<readonly Job[]>([]);
  private readonly specials = signal<readonly Job[]>([]);
  private readonly picked = signal<Job | undefined>(undefined);

  readonly jobs = computed(() => [...this.scenes(), ...this.specials()]);
  readonly current = computed(() => this.jobs().find((job) => isSame(job, this.picked())));
  readonly isRunning = signal(false);
  readonly isFinished = signal(false);

  /** There once the items were built and a schedule was read: before that, nothing is known to be done. */
  private items?: Items;
  /** Made once, and to be made anew. */
  private outdated = new Map<Item, string>();
  /** Scene panels that have come in another's place since: the cloud still calls them done. */
  private keyless?: Set<string>;
  private schedule?: DistributionSchedule;
  private run?: Visit;
  private order?: Order;
  private isInTrouble = false;

  constructor(
    private readonly ports: DistributionPorts,
    private readonly visit: Visit,
  ) {}

  /** Reads how far it has got, and starts nothing. */
  async enter(): Promise<void> {
    const read = await this.ports.readItems();
    if (this.visit.closed || !read) return;
    if (!('items' in read)) return this.ports.tell(read);
    const schedule = await this.ports.cloud.checkTplSchedule();
    if (this.visit.closed) return;
    if (schedule?.code !== 200) return this.ports.tell({ reply: schedule });
    this.items = read.items;
    this.outdated = read.outdated;
    this.keyless = undefined;
    this.takeSchedule(schedule.body);
    const specials = await this.ports.cloud.checkTplSpecialSchedule();
    if (this.visit.closed) return;
    if (isFresh(specials)) await this.takeSpecials(specials.body);
    else this.ports.tell({ reply: specials });
  }

  get isEntered(): boolean {
    return !!this.items;
  }

  /** Starts, or goes on after a failure. */
  start(): void {
    if (!this.items || this.isRunning() || this.isFinished() || this.visit.closed) return;
    this.isRunning.set(true);
    this.visit.add((this.run = new Visit()));
    void this.goOn(this.run);
  }

  private async goOn(run: Visit, looks = 0): Promise<void> {
    const hasSent = await this.advance(run);
    if (run.closed) return;
    const next = hasSent ? 0 : looks;
    run.after(PAUSES_MS[next] ?? LONGEST_PAUSE_MS, () => void this.goOn(run, next + 1));
  }

  /** Looks how things stand, and sends what comes next. Whether it has sent something. */
  private async advance(run: Visit): Promise<boolean> {
    const { cloud } = this.ports;
    if (this.scenes().some(isOpen)) {
      const schedule = this.heard(await cloud.checkTplSchedule(), run);
      if (!schedule) return false;
      this.takeSchedule(schedule);
      const open = this.scenes().filter(isOpen);
      if (open.length) return this.create(open, run);
    }
    const specials = this.heard(await cloud.checkTplSpecialSchedule(), run);
    if (!specials) return false;
    await this.takeSpecials(specials);
    if (run.closed) return false;
    const next = this.jobs().find(isOpen);
    return !!next && this.configure(next, run);
  }

  /** What the cloud has said just now. The installer hears once of each time in which it says nothing of use. */
  private heard<T>(reply: Result<T> | null, run: Visit): T | undefined {
    if (run.closed) return undefined;
    const isHeard = isFresh(reply);
    if (!isHeard && !this.isInTrouble) this.ports.tell({ reply });
    this.isInTrouble = !isHeard || this.order?.isTaken === false;
    return isHeard ? reply.body : undefined;
  }

  private takeSchedule(schedule: DistributionSchedule): void {
    this.schedule = schedule;
    this.scenes.set(
      (this.items?.all ?? []).map((item) => {
        const job = { kind: item.kind, id: item.shown.id, name: item.shown.name, item };
        if (this.items?.isIdle(item)) return { ...job, status: IDLE };
        const isMade = this.told(job)?.status === DONE && !this.outdated.has(item);
        return { ...job, status: isMade ? DONE : PENDING };
      }),
    );
  }

  /** One of which the cloud tells nothing just now is among them, as it may be set up twice. */
  private async findKeyless(items: Items, entries: readonly SpecialConfigItem[]) {
    const panels = items.keyPanels();
    const found = entries.map(async ({ deviceId, status }) => {
      const serialNo = status === DONE && panels.get(deviceId);
      return serialNo && !(await this.ports.hasKeys(serialNo)) ? deviceId : [];
    });
    return new Set((await Promise.all(found)).flat());
  }

  private async takeSpecials(entries: readonly SpecialConfigItem[]): Promise<void> {
    const keyless = (this.keyless ??= await this.findKeyless(this.items!, entries));
    if (this.visit.closed) return;
    const jobs = entries.map(({ deviceId: id, type, name, status }): Job => ({
      kind: isGateway(type) ? 'gateway' : 'scenePanel',
      id,
      name,
      status: status === DONE && keyless.has(id) ? PENDING : status,
    }));
    this.specials.set(KINDS.flatMap((kind) => jobs.filter((job) => job.kind === kind)));
    if (!this.jobs().some(isOpen)) this.finish();
  }

  private told({ kind, id }: Pick<Job, 'kind' | 'id'>) {
    const list = kind === 'scene' ? 'sceneList' : 'automationList';
    return this.schedule?.[list].find((entry) => entry.id === id);
  }

  private async create(open: readonly Job[], run: Visit): Promise<boolean> {
    const withStatus = (status: number) => open.find((job) => this.told(job)?.status === status);
    const job = withStatus(CREATING) ?? withStatus(FAILED) ?? open[0];
    const { status, failReason } = this.told(job) ?? {};
    this.picked.set(job);

    const order = this.orderOf(job);
    if (order && status === CREATING) order.isRepeated = false;
    const isOldFailure = order?.isRepeated && (!order.isTaken || this.isRecent(order));
    if (order && status === FAILED && !isOldFailure) {
      return this.fail(job, { text: failReason || 'errors.2014' });
    }
    // Without an answer it may have arrived all the same, and would be made twice.
    if (order && (order.isTaken || status === CREATING || this.isRecent(order))) return false;

    const { items } = this;
    const record = items?.request(job.item!, this.schedule?.sceneList ?? []);
    if (!items || !record) return this.fail(job, { text: 'engmode.miss_device' });
    const alignments = items.alignments(job.item!);
    for (const command of alignments) this.ports.align(command);
    if (alignments.length) await new Promise<void>((go) => run.after(ALIGNED_MS, go));
    const made = this.outdated.get(job.item!);
    if (made) {
      const isRemade = await this.send(job, false, run, () =>
        this.ports.cloud.remakeScene(made, record),
      );
      if (isRemade) this.outdated.delete(job.item!);
      return isRemade;
    }
    const request = { ...record, type: this.ports.labelOf(job.kind), status: status ?? PENDING };
    return this.send(job, status === FAILED, run, () =>
      this.ports.cloud.createTplScene(request, job.kind),
    );
  }

  /** A setting that doesn't show as made is sent again. */
  private async configure(job: Job, run: Visit): Promise<boolean> {
    this.picked.set(job);
    const order = this.orderOf(job);
    if (order?.isTaken && this.isRecent(order)) return false;
    // From now on, the cloud tells of the panel that is there.
    if (order?.isTaken && this.keyless?.delete(job.id)) return false;
    return this.send(job, false, run, () =>
      this.ports.cloud.setupTplSpecialSchedule({ deviceId: job.id }),
    );
  }

  /** Only a refusal is a failure: whether a request without an answer has arrived, the next look tells. */
  private async send(
    job: Job,
    isRepeated: boolean,
    run: Visit,
    request: () => Promise<Result | null>,
  ): Promise<boolean> {
    const order: Order = (this.order = { job, at: Date.now(), isTaken: false, isRepeated });
    const reply = await request();
    if (run.closed) return false;
    if (!reply) this.heard(reply, run);
    else if (reply.code === GATEWAY_AWAY) return this.fail(job, { text: 'engmode.gw_error' });
    else if (reply.code !== 200) return this.fail(job, job.item ? { code: reply.code } : { reply });
    return (order.isTaken = !!reply);
  }

  private orderOf(job: Job): Order | undefined {
    return isSame(job, this.order?.job) ? this.order : undefined;
  }

  private isRecent({ at }: Order): boolean {
    return Date.now() - at < GRACE_MS;
  }

  private finish(): void {
    this.stop();
    this.picked.set(undefined);
    this.isFinished.set(true);
  }

  private fail(job: Job, trouble: Trouble): boolean {
    (job.item ? this.scenes : this.specials).update((jobs) =>
      jobs.map((each) => (isSame(each, job) ? { ...each, status: FAILED } : each)),
    );
    this.stop();
    // A device may have been put in another's place: what has joined is read anew before the next try.
    this.items = this.order = undefined;
    this.ports.tell(trouble);
    return false;
  }

  private stop(): void {
    this.run?.unsubscribe();
    this.isRunning.set(false);
  }
}
