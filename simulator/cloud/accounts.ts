import { randomBytes, randomInt } from 'node:crypto';
import { RateLimit } from './rate-limit.ts';
import { Refusal, HttpError } from './refusal.ts';

export interface Account {
  userId: string;
  userName: string;
  nickName: string;
  telephone: string;
  password: string;
  lang: 'en' | 'zh_cn';
  /** Name of the WeChat user who signs in to this account. */
  weChat?: string;
  /** The four digits that guard the locks. */
  lockCode?: { digits: string; enable: boolean };
  defaultHome?: string;
  /** The document in which the app keeps orders, favourites and hidden rooms. */
  settings: object;
  /** Cards of the home-screen widgets, by home. */
  widgets: Record<string, unknown>;
  pushTokens: { pushToken: string; platform: string; manufacture: string; provider: string }[];
  /** Ids of the house templates in the installer's list. */
  templates: Set<string>;
}

export interface Session {
  account: Account;
  clientId: string;
  accessToken: string;
  refreshToken: string;
  expires: number;
  /** Thrown out: the app is told so with the next request. */
  ended: boolean;
}

/** The body of every successful login. */
export interface LoginReply {
  accessToken: string;
  refreshToken: string;
  tokenType: string;
  userId: string;
  clientId: string;
  userName: string;
}

const TOKEN_LIFE = 2 * 60 * 60 * 1000;

/** Everybody who has registered, and the logins that are open. */
export class Accounts {
  private readonly accounts = new Set<Account>();
  private readonly sessions = new Set<Session>();
  private readonly wrongPasswords = new RateLimit(10, 60_000);

  add(given: Pick<Account, 'telephone' | 'password'> & Partial<Account>): Account {
    const account: Account = {
      userId: `U${randomInt(1e9, 1e10)}`,
      userName: given.telephone,
      nickName: '',
      lang: 'en',
      settings: {},
      widgets: {},
      pushTokens: [],
      templates: new Set(),
      ...given,
    };
    this.accounts.add(account);
    return account;
  }

  remove(account: Account): void {
    for (const session of this.sessionsOf(account)) this.signOut(session);
    this.accounts.delete(account);
  }

  find(matches: (account: Account) => boolean): Account | undefined {
    return [...this.accounts].find(matches);
  }

  byTelephone(telephone: string): Account | undefined {
    return this.find((account) => account.telephone === telephone);
  }

  /** People sign in with their user name or with their phone number. */
  byLogin(name: string): Account | undefined {
    return this.find((account) => account.userName === name) ?? this.byTelephone(name);
  }

  signIn(name: string, password: string, clientId: string): LoginReply {
    const account = this.byLogin(name);
    if (!account) throw new Refusal(652);
    if (account.password === password) return this.open(account, clientId);
    throw new Refusal(this.wrongPasswords.take(name) ? 501 : 502);
  }

  open(account: Account, clientId: string): LoginReply {
    const session: Session = { account, clientId, ended: false, ...newTokens() };
    this.sessions.add(session);
    return loginReply(session);
  }

  signOut(session: Session): void {
    this.sessions.delete(session);
  }

  refresh(refreshToken: string): LoginReply {
    const session = [...this.sessions].find((open) => open.refreshToken === refreshToken);
    if (!session || session.ended) throw new Refusal(656);
    Object.assign(session, newTokens());
    return loginReply(session);
  }

  /** The login behind an access token; 401 sends the app for a new token, 656 to the login page. */
  session(accessToken: string): Session {
    const session = [...this.sessions].find((open) => open.accessToken === accessToken);
    if (session?.ended) throw new Refusal(656);
    if (!session || session.expires <= Date.now()) throw new HttpError(401, 'Unauthorized');
    return session;
  }

  expireTokens(account: Account): void {
    for (const session of this.sessionsOf(account)) session.expires = 0;
  }

  throwOut(account: Account): void {
    for (const session of this.sessionsOf(account)) session.ended = true;
  }

  private sessionsOf(account: Account): Session[] {
    return [...this.sessions].filter((session) => session.account === account);
  }
}

function newTokens(): Pick<Session, 'accessToken' | 'refreshToken' | 'expires'> {
  const token = () => randomBytes(24).toString('base64url');
  return { accessToken: token(), refreshToken: token(), expires: Date.now() + TOKEN_LIFE };
}

function loginReply({ accessToken, refreshToken, account, clientId }: Session): LoginReply {
  const { userId, userName } = account;
  return { accessToken, refreshToken, tokenType: 'Bearer', userId, clientId, userName };
}

/** The app's own rule for passwords, which the cloud checks again. */
export function checkPassword(password: string): void {
  if (!/^(?=.*[A-Za-z])(?=.*\d).{6,25}$/.test(password)) throw new Refusal(542);
}
