import type { Observable } from 'rxjs';
import type { KeyOf } from '../../utils/lay-over';
import type { Result } from '../model/result';

/**
 * By which fields a new record is known again before it has an id. One row for each kind that users add:
 * a second tap for the same thing finds what the first has made.
 */
export const KNOWN_BY = {
  scene: ['name'],
  automation: ['name'],
  timer: ['name'],
  'arming-timer': ['securityTime', 'withdrawTime', 'rangeID'],
  range: ['name'],
  sirens: ['id'],
  'phone-call': ['id'],
  'alarm-lamps': ['id'],
  linkage: ['name'],
  'light-group': ['name'],
  home: ['name'],
  room: ['name'],
  contact: ['name'],
  'duress-key': ['id'],
  template: ['name'],
  screen: ['id'],
  'lock-code': ['name', 'lock'],
} as const satisfies Record<string, readonly string[]>;

export type Kind = keyof typeof KNOWN_BY;

/** A call to the cloud, or to a gateway by `GatewayCalls`. Null is no answer. */
export type Sent = Observable<Result | null>;

/** How the records of one kind are read and written. `Form` is what is sent, and what the list gives. */
export interface Records<Form extends { id: string }> {
  kind: Kind;
  /** As the app shows them. */
  list(): readonly Form[];
  /** Reads them afresh, by whichever road is open; false when there is none. */
  renew(): Promise<boolean>;
  /** Whether the list has been told at all. Before that, another record may bear a new one's name. */
  isTold?(): boolean;
  /** What tells the entries of its lists apart, where their own ids don't. */
  keyOf?: KeyOf;
  /** No two bear one name, and nobody but the app sees to it: a gateway or a lock takes any. */
  hasUniqueNames?: true;
  /** What has to be the same for two of them to be so; all when missing. */
  essence?(form: Form): unknown;
  add?(form: Form): Sent;
  edit?(form: Form): Sent;
  delete?(id: string): Sent;
}
