import { randomBytes, randomInt } from 'node:crypto';
import { Refusal } from './refusal.ts';

export interface Account {
  userId: string;
  userName: string;
  nickName: string;
  telephone: string;
  password: string;
  lang: 'en' | 'zh_cn';
}

export interface Session {
  account: Account;
  clientId: string;
  accessToken: string;
  refreshToken: string;
  expires: number;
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

  add(given: Partial<Account> & Pick<Account, 'telephone' | 'password'>): Account {
    const userId = `U${randomInt(1e9, 1e10)}`;
    const account: Account = {
      userId,
      userName: given.telephone,
      nickName: '',
      lang: 'en',
      ...given,
    };
    this.accounts.add(account);
    return account;
  }

  byTelephone(telephone: string): Account | undefined {
    return [...this.accounts].find((account) => account.telephone === telephone);
  }

  /** People sign in with their user name or with their phone number. */
  byLogin(name: string): Account | undefined {
    return (
      [...this.accounts].find((account) => account.userName === name) ?? this.byTelephone(name)
    );
  }

  open(account: Account, clientId: string): LoginReply {
    const session: Session = { account, clientId, ...newTokens() };
    this.sessions.add(session);
    return this.reply(session);
  }

  refresh(refreshToken: string): LoginReply {
    const session = [...this.sessions].find((open) => open.refreshToken === refreshToken);
    if (!session) throw new Refusal(656);
    Object.assign(session, newTokens());
    return this.reply(session);
  }

  session(accessToken: string): Session | undefined {
    return [...this.sessions].find(
      (open) => open.accessToken === accessToken && open.expires > Date.now(),
    );
  }

  private reply({ accessToken, refreshToken, account, clientId }: Session): LoginReply {
    const { userId, userName } = account;
    return { accessToken, refreshToken, tokenType: 'Bearer', userId, clientId, userName };
  }
}

function newTokens(): Pick<Session, 'accessToken' | 'refreshToken' | 'expires'> {
  const token = () => randomBytes(24).toString('base64url');
  return { accessToken: token(), refreshToken: token(), expires: Date.now() + TOKEN_LIFE };
}
