import { signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { RoadError } from '../../../service/cmd/confirm-command.service';
import { recoverDeviceType } from '../../../service/device/show-type';
import type { Result } from '../../../service/model/result';
import { Visit } from '../../../utils/visit';
import { JOINED, addResultIn, failureOf } from '../../device/bind/add-result';
import { JoinWatch, type WatchedHome } from '../../device/bind/join-watch';

const BIND_MS = 1000;
/** For the cloud to take a device that was found in the last moment. */
const LAST_BIND_MS = 10_000;

export interface SingleAddPorts {
  home: WatchedHome;
  /** Has the gateway let one device in; fails when the command doesn't leave. */
  open(): Observable<void>;
  bind(serialNo: string): Promise<Result | null>;
  /** @param key of the text */
  fail(key: string): void;
  onBound(): void;
}

/** Lets one device of a type join, and binds it to its place in the template. */
export class SingleAdd {
  readonly state = signal<'ready' | 'waiting' | 'found'>('ready');
  /** Why the last attempt failed, as a key. */
  readonly failure = signal('');

  /** The devices that have joined in this attempt, as the gateway tells. */
  private readonly joined = new Set<string>();
  private attempt?: Visit;
  private watch?: JoinWatch;
  private binding?: Visit;

  constructor(
    private readonly type: string,
    private readonly ports: SingleAddPorts,
    private readonly visit: Visit,
  ) {}

  start(): void {
    this.failure.set('');
    this.state.set('waiting');
    this.visit.add((this.attempt = new Visit()));
    this.attempt.add(() => this.joined.clear());
    this.watch = new JoinWatch(this.ports.home);
    this.watch.start(
      this.attempt,
      () => this.look(),
      () => this.onLimit(),
    );
    const error = (road: RoadError) => this.giveUp(`errors.${road}`);
    this.attempt.add(this.ports.open().subscribe({ error }));
  }

  onResult(data: Record<string, unknown>): void {
    if (this.state() !== 'waiting') return;
    const { result, id } = addResultIn(data);
    if (result !== JOINED) {
      this.binding?.unsubscribe();
      return this.giveUp(failureOf(result));
    }
    this.joined.add(id);
  }

  private look(): void {
    const id = this.isBinding() ? undefined : this.candidate();
    if (id) this.bind(id);
  }

  private candidate(refused?: ReadonlySet<string>): string | undefined {
    const wanted = recoverDeviceType(this.type);
    // At first a device may not know its own type.
    const isWanted = ({ id, type }: { id: string; type?: string }) =>
      recoverDeviceType(type) === wanted && !refused?.has(id);
    const told = this.ports.home
      .devices()
      .find((each) => this.joined.has(each.id) && isWanted(each));
    return told?.id ?? this.watch?.newcomer(isWanted);
  }

  private isBinding(): boolean {
    return !!this.binding && !this.binding.closed;
  }

  private onLimit(): void {
    const giveUp = () => this.giveUp('errors.2006');
    if (this.isBinding()) this.attempt?.after(LAST_BIND_MS, giveUp);
    else giveUp();
  }

  /**
   * The cloud hears of the device a little later than the phone, and refuses until then. It also refuses one that
   * a colleague has let in at another gateway, so all that have joined take turns.
   */
  private bind(first: string): void {
    let id = first;
    const refused = new Set<string>();
    const binding = (this.binding = new Visit());
    this.visit.add(binding);
    let isAsking = false;
    const ask = async () => {
      isAsking = true;
      const reply = await this.ports.bind(id);
      isAsking = false;
      if (binding.closed) return;
      if (!reply) return this.ports.fail('errors.549');
      if (reply.code !== 200) {
        const next = this.candidate(refused.add(id));
        if (next) id = next;
        else refused.clear();
        return;
      }
      binding.unsubscribe();
      this.attempt?.unsubscribe();
      this.failure.set('');
      this.state.set('found');
      this.ports.onBound();
    };
    binding.every(BIND_MS, () => void (isAsking || ask()));
  }

  private giveUp(key: string): void {
    this.attempt?.unsubscribe();
    this.state.set('ready');
    this.failure.set(key);
    this.ports.fail(key);
  }
}
