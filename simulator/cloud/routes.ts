import type { Account, Session } from './accounts.ts';
import type { Cloud } from './cloud.ts';

/** One request to the cloud, as its operations see it. */
export interface Call {
  cloud: Cloud;
  /** The query of a GET or DELETE, where every value is text, and the JSON body of the others. */
  params: Record<string, unknown>;
  session: Session;
  account: Account;
}

/** What an operation gives back becomes the reply's body; a refusal is thrown. */
export type Operation = (call: Call) => unknown;

/** An operation that nobody needs to be signed in for. */
export type OpenOperation = (call: Omit<Call, 'session' | 'account'>) => unknown;

/** Operations by verb and path, e.g. "GET room-management/room-service". */
export type Routes = Record<string, Operation>;
export type OpenRoutes = Record<string, OpenOperation>;
