import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import { build } from '../../src/environments/build.ts';
import { Accounts } from './accounts.ts';
import { memberRoutes } from './areas/member.ts';
import { openUserRoutes } from './areas/user.ts';
import { Refusal } from './refusal.ts';
import type { OpenRoutes, Routes } from './routes.ts';

const OPEN_ROUTES: OpenRoutes = { ...openUserRoutes };
const ROUTES: Routes = { ...memberRoutes };

/** The brand's cloud: its REST interface over the accounts and homes that it keeps. */
export class Cloud {
  readonly accounts = new Accounts();

  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const reply = (status: number, record: unknown) => {
      response.writeHead(status, { 'Content-Type': 'application/json' });
      response.end(JSON.stringify(record));
    };
    if (request.headers['x-api-key'] !== build.xApiKey) return reply(403, { message: 'Forbidden' });

    const url = new URL(request.url ?? '', 'http://cloud');
    const name = `${request.method} ${url.pathname.replace('/SH-App/', '')}`;
    try {
      const params = { ...Object.fromEntries(url.searchParams), ...(await bodyOf(request)) };
      if (OPEN_ROUTES[name])
        return reply(200, ok(await OPEN_ROUTES[name]({ cloud: this, params })));
      if (!ROUTES[name]) return reply(404, { message: 'Not Found' });

      const token = request.headers.authorization?.split(' ')[1] ?? '';
      const session = this.accounts.session(token);
      if (!session) return reply(401, { message: 'Unauthorized' });
      const call = { cloud: this, params, session, account: session.account };
      return reply(200, ok(await ROUTES[name](call)));
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return reply(200, { code: error.code, message: error.message, body: error.body });
    }
  }
}

function ok(body: unknown): unknown {
  return { code: 200, message: 'OK', body: body ?? null };
}

async function bodyOf(request: IncomingMessage): Promise<Record<string, unknown>> {
  if (!request.headers['content-type']?.includes('json')) return {};
  return (await json(request)) as Record<string, unknown>;
}
