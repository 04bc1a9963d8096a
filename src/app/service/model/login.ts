import { flag, optional, record, type Shaped, text } from '../../utils/shape';

/** The body of a successful login, kept whole while the account is signed in. */
export const loginRecord = record({
  accessToken: text,
  refreshToken: text,
  tokenType: text,
  userId: text,
  clientId: text,
  userName: optional(text),
  /** After the recovery of a password: whose it is. */
  username: optional(text),
});
export type LoginRecord = Shaped<typeof loginRecord> & {
  /** The phone's own login, in whose place that of the home-screen widgets has come, which may be an older one. */
  replaced?: { accessToken: string; refreshToken: string };
};

export const tokens = record({ accessToken: text, refreshToken: text, tokenType: text });

/** With `needPhone` the account has no verified phone yet, and `apiToken` signs nobody in. */
export const wechatLogin = record({
  needPhone: flag,
  userId: text,
  userName: text,
  nickName: text,
  apiToken: loginRecord,
});
export type WechatLogin = Shaped<typeof wechatLogin>;

export const userProfile = record({ userName: text, nickName: text, telephone: text });
export type UserProfile = Shaped<typeof userProfile>;

/** The second password that guards the locks: it may be set, yet switched off. */
export const secondPassword = record({ exist: flag, enable: flag });

/** The account on the lock platform that belongs to a home. */
export const lockPlatformAccount = record({ countryCode: text, tuyaUid: text, tuyaPwd: text });
