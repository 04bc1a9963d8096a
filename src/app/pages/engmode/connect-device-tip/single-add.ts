import { signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { RoadError } from '../../../service/cmd/confirm-command.service';
import { recoverDeviceType } from '../../../service/device/show-type';
import { reportedIn } from '../../../service/model/reply-event';
import type { Result } from '../../../service/model/result';
import { isRecord, text } from '../../../utils/shape';
import { Visit } from '../../../utils/visit';
import { JOINED, JOIN_LIMIT_S, addResultIn, failureOf } from '../../device/bind/add-result';

const LOOK_MS = 1000;
const BIND_MS = 1000;

export interface SingleAddPorts {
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

  /** The newest type that each device has reported: at first it may not know its own. */
  private readonly types = new Map<string, string>();
  /** The devices that have joined in this attempt. */
  private readonly joined = new Set<string>();
  private attempt?: Visit;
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
    this.attempt.after(JOIN_LIMIT_S * 1000, () => this.giveUp('errors.2006'));
    const error = (road: RoadError) => this.giveUp(`errors.${road}`);
    this.attempt.add(this.ports.open().subscribe({ error }));
  }

  onShadow(data: Record<string, unknown>): void {
    const { devices } = reportedIn(data);
    for (const [key, device] of Object.entries(isRecord(devices) ? devices : {})) {
      if (isRecord(device) && device['type']) {
        this.types.set(text(device['id']) || key, text(device['type']));
      }
    }
    this.look();
  }

  onResult(data: Record<string, unknown>): void {
    if (this.state() !== 'waiting') return;
    const { result, id } = addResultIn(data);
    if (result !== JOINED) {
      this.binding?.unsubscribe();
      return this.giveUp(failureOf(result));
    }
    this.attempt?.after(LOOK_MS, () => {
      this.joined.add(id);
      this.look();
    });
  }

  private look(): void {
    const wanted = recoverDeviceType(this.type);
    const id = [...this.joined].find((each) => recoverDeviceType(this.types.get(each)) === wanted);
    if (id && (!this.binding || this.binding.closed)) this.bind(id);
  }

  /** The cloud hears of the device a little later than the phone, and refuses until then. */
  private bind(id: string): void {
    const binding = (this.binding = new Visit());
    this.visit.add(binding);
    let isAsking = false;
    const ask = async () => {
      isAsking = true;
      const reply = await this.ports.bind(id);
      isAsking = false;
      if (binding.closed) return;
      if (!reply) this.ports.fail('errors.549');
      if (reply?.code !== 200) return;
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
