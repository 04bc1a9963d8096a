/*
 * Answers the requests about a person's own account: signing in by password, text message or
 * WeChat, registering, changing and deleting the account, and its lock code. Operations that need
 * proof of a phone number call `sms.check` and rely on it to throw if the code is wrong. Replacing
 * a forgotten lock code takes three requests in order: one sends the message, the next trades its
 * code for a token, and the last spends that token on new digits. WeChat users without a phone
 * number take a second step, which completes their account or merges it into an existing one.
 */
import { randomUUID } from 'node:crypto';
import { checkPassword, type Account } from '../accounts.ts';
import type { Call, Routes } from '../call.ts';
import { kept } from '../kept.ts';
import { Refusal } from '../refusal.ts';

/** The one-time tokens with which a forgotten lock code may be replaced. */
const lockCodeResets = kept<Account, Set<string>>(() => new Set());

export const userRoutes: Routes = {
  'POST user-management/user-login-service': (call) =>
    call.cloud.accounts.signIn(call.text('userName'), call.text('password'), call.text('clientId')),

  'GET user-management/user-login-service': (call) => {
    const account = ownerOfPhone(call, call.text('telephone'), call.text('verifyCode'));
    return call.cloud.accounts.open(account, call.text('clientId'));
  },

  'POST user-management/user-register-service': (call) => {
    const { accounts, sms } = call.cloud;
    const telephone = call.text('phoneNumber');
    // A malformed or taken number is refused before the message code is looked at. The account is
    // added last, after the name and password have passed too.
    checkFree(call, telephone);
    sms.check(telephone, call.text('verificationCode'));
    const userName = call.text('username');
    if (!userName || accounts.byLogin(userName)) throw new Refusal(540);
    checkPassword(call.text('password'));
    accounts.add({ telephone, userName, password: call.text('password') });
  },

  'DELETE user-management/user-destroy-service': (call) => {
    const { accounts, households } = call.cloud;
    const homes = households.of(call.account);
    // Homes that the account owns block the deletion. They go back with the refusal, by id and
    // name, so that the caller can tell which ones are in the way.
    const owned = homes.filter(({ owner }) => owner === call.account);
    if (owned.length) {
      const list = owned.map(({ home }) => ({ homeId: home.homeId, homeName: home.name }));
      throw new Refusal(554, list);
    }
    // Any home left here has another owner, so it stays and just loses this member. This has to
    // happen before the account goes, or the home would still list it.
    for (const { members } of homes) members.delete(call.account);
    accounts.remove(call.account);
  },

  'GET user-management/check-telephone-service': (call) =>
    checkFree(call, call.text('phoneNumber')),

  'GET user-management/verify-message-service': (call) =>
    call.cloud.sms.check(call.text('phoneNumber'), call.text('verificationCode')),

  'POST user-management/verify-message-with-token-service': (call) => {
    const account = ownerOfPhone(call, call.text('phoneNumber'), call.text('verificationCode'));
    // There is no client id in this request, so the session is opened with an empty one.
    return { ...call.cloud.accounts.open(account, ''), username: account.userName };
  },

  'POST user-management/user-update-password-service': (call) => {
    if (call.text('userName') !== call.account.userName) throw new Refusal(547);
    if (call.has('nickName')) call.account.nickName = call.text('nickName');
    // The password is optional, so a nickname can be changed alone.
    if (!call.has('password')) return;
    checkPassword(call.text('password'));
    call.account.password = call.text('password');
  },

  'POST user-management/user-logout-service': (call) => call.cloud.accounts.signOut(call.session),

  'PUT user-management/replace-telephone-service': (call) => {
    const newPhoneNumber = call.text('newPhoneNumber');
    checkFree(call, newPhoneNumber);
    call.cloud.sms.check(newPhoneNumber, call.text('verificationCode'));
    call.account.telephone = newPhoneNumber;
    return { newPhoneNumber };
  },

  'GET user-management/language-service': (call) => ({ lang: call.account.lang }),

  'POST user-management/language-service': (call) => {
    // Whatever is not exactly "zh_cn" becomes "en", a missing field included.
    call.account.lang = call.text('lang') === 'zh_cn' ? 'zh_cn' : 'en';
  },

  'GET user-management/security-password-service': (call) => {
    // One path serves two questions. With digits it tells whether they are right, which is false
    // for an account without a lock code; without digits it tells whether a code exists and is
    // enabled.
    const digits = call.text('securityPassword');
    return digits
      ? { correct: call.account.lockCode?.digits === digits }
      : lockCodeState(call.account);
  },

  'PUT user-management/security-password-service': (call) => {
    const { account } = call;
    // New digits win over `enable`: if both are sent, the code is replaced and switched on
    // whatever the flag says.
    if (call.has('securityPassword')) return setLockCode(account, call.text('securityPassword'));
    if (!account.lockCode) throw new Refusal(591);
    account.lockCode.enable = call.flag('enable');
    return lockCodeState(account);
  },

  'POST user-management/security-password-service': (call) => {
    // `delete` gives true only if the token was in the set, so one step both checks and spends it,
    // before the new digits are checked. On the other way an account without a lock code has
    // `undefined` to compare with a text, which never matches.
    const proven = call.has('verification')
      ? lockCodeResets(call.account).delete(call.text('verification'))
      : call.account.lockCode?.digits === call.text('oldSecurityPassword');
    if (!proven) throw new Refusal(591);
    return setLockCode(call.account, call.text('newSecurityPassword'));
  },

  'DELETE user-management/security-password-service': (call) => {
    // The digits stay, so the state still says that a code exists, and a later PUT with `enable`
    // can switch the same code on again.
    if (call.account.lockCode) call.account.lockCode.enable = false;
    return lockCodeState(call.account);
  },

  'PUT user-management/security-password-reset-service': (call) =>
    call.cloud.sms.send(call.account.telephone),

  'GET user-management/security-password-reset-service': (call) => {
    call.cloud.sms.check(call.account.telephone, call.text('verificationCode'));
    const verification = randomUUID();
    lockCodeResets(call.account).add(verification);
    return { verification };
  },

  // The authorisation code stands for the WeChat user: the same one finds the same account again.
  'GET user-management/user-wechat-login-service': (call) => {
    const { accounts } = call.cloud;
    const weChat = call.text('authCode');
    if (!weChat) throw new Refusal(400);
    // A first visit makes an account with an empty phone number, a random name and a random
    // password. The empty number marks it as unfinished: until it is filled, the reply is
    // `needPhone` and carries no token.
    const account =
      accounts.find((known) => known.weChat === weChat) ??
      accounts.add({
        telephone: '',
        userName: `wx_${randomUUID()}`,
        password: randomUUID(),
        weChat,
      });
    const { userId, userName, nickName } = account;
    return account.telephone
      ? {
          needPhone: false,
          userId,
          userName,
          nickName,
          apiToken: accounts.open(account, call.text('clientId')),
        }
      : { needPhone: true, userId };
  },

  'POST user-management/user-wechat-login-service': (call) => {
    const { accounts, sms } = call.cloud;
    const telephone = call.text('phone');
    // Only accounts that came through WeChat are searched, so the id of an ordinary account is
    // refused like an unknown one. An account that already has a phone number is refused as well.
    const newcomer = accounts.find(
      ({ userId, weChat }) => !!weChat && userId === call.text('userId'),
    );
    if (!newcomer || newcomer.telephone) throw new Refusal(591);
    sms.check(telephone, call.text('verifyCode'));
    const owner = accounts.byTelephone(telephone);
    // Nobody has this number yet, so the newcomer's account is completed in place and keeps its
    // `userId`; the number also becomes its user name.
    if (!owner)
      return accounts.open(Object.assign(newcomer, { telephone, userName: telephone }), '');
    // The number belongs to an existing account, which takes over the WeChat identity. The
    // newcomer's account is then removed, so that the next WeChat login finds the owner and not
    // the half-finished one.
    owner.weChat = newcomer.weChat;
    accounts.remove(newcomer);
    return accounts.open(owner, '');
  },
};

function checkFree(call: Call, telephone: string): void {
  // Eleven digits, the first a 1 and the second from 3 to 9. Spaces or a country code in front
  // lead to 599.
  if (!/^1[3-9]\d{9}$/.test(telephone)) throw new Refusal(599);
  if (call.cloud.accounts.byTelephone(telephone)) throw new Refusal(541);
}

function ownerOfPhone(call: Call, telephone: string, code: string): Account {
  // The code is checked before the account is looked up, so 544 for an unknown number reaches only
  // callers whose code was accepted.
  call.cloud.sms.check(telephone, code);
  const account = call.cloud.accounts.byTelephone(telephone);
  if (!account) throw new Refusal(544);
  return account;
}

function setLockCode(account: Account, digits: string): object {
  // Exactly four digits, kept as text so that leading zeros survive: "0042" is not 42. Setting a
  // code also enables it, even if the one before was switched off.
  if (!/^\d{4}$/.test(digits)) throw new Refusal(591);
  account.lockCode = { digits, enable: true };
  return lockCodeState(account);
}

function lockCodeState({ lockCode }: Account): object {
  // The digits are left out of the reply. Without a lock code both values are false.
  return { exist: !!lockCode, enable: !!lockCode?.enable };
}
