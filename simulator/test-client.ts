/*
 * Sends requests to a running simulator and keeps the tokens of the last sign-in. call() takes the
 * app's own interface, with key and token, while control() takes the simulator's, with neither.
 * moveIn() joins them: it has an account made through control(), then signs in, so that later
 * calls act for that guest.
 */
import { build } from '../src/environments/build.ts';
import type { Simulator } from './simulator.ts';

export interface Reply {
  status: number;
  /**
   * NaN when the reply carries no code.
   */
  code: number;
  // Tests look into replies of every form.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  body: any;
}

/** Talks to the simulator as the app does. */
export class TestClient {
  token = '';
  refreshToken = '';

  constructor(private readonly simulator: Pick<Simulator, 'address'>) {}

  async call(method: string, path: string, params: object = {}): Promise<Reply> {
    // These two send their parameters in the query, where each value becomes text.
    const inQuery = method === 'GET' || method === 'DELETE';
    const query = inQuery ? `?${new URLSearchParams(params as Record<string, string>)}` : '';
    const response = await fetch(`${this.simulator.address}/SH-App/${path}${query}`, {
      method,
      headers: {
        'x-api-key': build.xApiKey,
        Authorization: `Bearer ${this.token}`,
        ...(!inQuery && { 'Content-Type': 'application/json' }),
      },
      body: inQuery ? undefined : JSON.stringify(params),
    });
    const reply = await response.json();
    return { status: response.status, code: Number(reply.code), body: reply.body };
  }

  async control(method: string, path: string, body: object = {}): Promise<Reply['body']> {
    const response = await fetch(`${this.simulator.address}/simulator/${path}`, {
      method,
      ...(method !== 'GET' && { body: JSON.stringify(body) }),
    });
    return response.json();
  }

  /**
   * A refused sign-in doesn't throw: when the reply has no body, the old tokens are dropped, and
   * the caller has to look at the reply.
   */
  async signIn(userName: string, password: string): Promise<Reply> {
    const login = { userName, password, clientId: `phone-${userName}` };
    const reply = await this.call('POST', 'user-management/user-login-service', login);
    this.token = reply.body?.accessToken ?? '';
    this.refreshToken = reply.body?.refreshToken ?? '';
    return reply;
  }

  /** Signs a newcomer in, who has a home of this kind. */
  async moveIn(home: string): Promise<{ telephone: string; userName: string; homeId: string }> {
    const guest = await this.control('POST', 'accounts', { home });
    await this.signIn(guest.telephone, guest.password);
    return guest;
  }
}
