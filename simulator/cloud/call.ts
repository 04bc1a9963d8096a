import type { Account, Session } from './accounts.ts';
import type { Cloud } from './cloud.ts';
import type { Household } from './households.ts';
import { HttpError, Refusal } from './refusal.ts';

/** Operations by verb and path. What one gives back becomes the reply's body; to decline, it throws. */
export type Routes = Record<string, (call: Call) => unknown>;

/** One request to the cloud. */
export class Call {
  constructor(
    readonly cloud: Cloud,
    /** The query of a GET or DELETE, in which every value is text, and the JSON body of the others. */
    readonly params: Record<string, unknown>,
    private readonly signedIn?: Session,
    /** Where the cloud was reached: the addresses that it hands out begin so. */
    readonly origin = '',
  ) {}

  /** The same caller with another request. */
  with(params: Record<string, unknown>): Call {
    return new Call(this.cloud, params, this.signedIn, this.origin);
  }

  get session(): Session {
    if (!this.signedIn) throw new HttpError(401, 'Unauthorized');
    return this.signedIn;
  }

  get account(): Account {
    return this.session.account;
  }

  /** The home that the request is about. Some name it, others only a thing in it. */
  get household(): Household {
    const { households } = this.cloud;
    return this.has('homeId')
      ? households.get(this.account, this.text('homeId'))
      : households.withThing(this.account, this.text('serialNo'));
  }

  /** The request's fields but for these. */
  without(...names: string[]): Record<string, unknown> {
    return Object.fromEntries(
      Object.entries(this.params).filter(([name]) => !names.includes(name)),
    );
  }

  has(name: string): boolean {
    return this.params[name] !== undefined && this.params[name] !== null;
  }

  text(name: string): string {
    return this.has(name) ? String(this.params[name]) : '';
  }

  number(name: string): number {
    return Number(this.params[name] ?? 0);
  }

  /** `true`, `1` and their texts. */
  flag(name: string): boolean {
    return ['true', '1'].includes(this.text(name));
  }

  list<Item = string>(name: string): Item[] {
    const value = this.params[name] ?? [];
    if (!Array.isArray(value)) throw new Refusal(400);
    return value as Item[];
  }
}

/** A reply that is no envelope but the value itself; without one, an empty body. */
export class Bare {
  constructor(readonly value: unknown) {}
}
