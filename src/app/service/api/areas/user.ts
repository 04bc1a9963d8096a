import { anything, flag, list, optional, record, text } from '../../../utils/shape';
import { loginRecord, secondPassword, wechatLogin } from '../../model/login';
import type { Cloud } from './cloud';

/** A phone without a push token has kept the text "null" or a 0 in its place. */
const given = (pushToken?: string | null) =>
  pushToken && pushToken !== 'null' && String(pushToken) !== '0' ? pushToken : undefined;

/** Accounts: sign-in, registration, password, phone number, language, and the locks' second password. */
export const user = (cloud: Cloud) => ({
  /** 652 and 501: wrong user name or password. */
  userNameLogin: (
    userName: string,
    password: string,
    clientId: string,
    pushToken?: string | null,
  ) =>
    cloud.post(
      'user-management/user-login-service',
      { userName, password, clientId, pushToken: given(pushToken) },
      loginRecord,
      'USER_LOGIN',
    ),

  /** 604: wrong or expired code. */
  phoneNumberLogin: (
    telephone: string,
    verifyCode: string,
    clientId: string,
    pushToken?: string | null,
  ) =>
    cloud.get(
      'user-management/user-login-service',
      { telephone, verifyCode, clientId, pushToken: given(pushToken) },
      loginRecord,
    ),

  /** 540: user name taken; 541: phone number registered; 542: password refused; 604: wrong or expired code. */
  register: (
    phoneNumber: string,
    verificationCode: string,
    password: string,
    username: string,
    gender?: string,
    address?: string,
  ) =>
    cloud.post(
      'user-management/user-register-service',
      { phoneNumber, verificationCode, password, username, gender, address },
      anything,
      'USER_REGISTER',
    ),

  /** 554: the homes in the body stand against it. */
  deleteUser: () =>
    cloud.delete(
      'user-management/user-destroy-service',
      undefined,
      list(record({ homeName: text })),
    ),

  /** 200: not registered yet; 541: registered; 599: no valid number. */
  checkPhoneNumber: (phoneNumber: string) =>
    cloud.get('user-management/check-telephone-service', { phoneNumber }),

  /** 604: wrong or expired; 1110: asked too often. */
  verifyCode: (phoneNumber: string, verificationCode: string) =>
    cloud.get('user-management/verify-message-service', { phoneNumber, verificationCode }),

  /** Signs the user in, so that a forgotten password can be set anew. */
  verifyCodeWithToken: (phoneNumber: string, verificationCode: string) =>
    cloud.post(
      'user-management/verify-message-with-token-service',
      { phoneNumber, verificationCode },
      loginRecord,
    ),

  updatePassword: (userName: string, password: string) =>
    cloud.post('user-management/user-update-password-service', { userName, password }),

  updateNickName: (userName: string, nickName: string) =>
    cloud.post('user-management/user-update-password-service', { userName, nickName }),

  loginOut: (userId: string | null, clientId: string | null) =>
    cloud.post('user-management/user-logout-service', { userId, clientId }),

  changePhoneNumber: (newPhoneNumber: string, verificationCode: string) =>
    cloud.put(
      'user-management/replace-telephone-service',
      { newPhoneNumber, verificationCode },
      record({ newPhoneNumber: text }),
    ),

  getUserLanguage: () =>
    cloud.get('user-management/language-service', undefined, record({ lang: text })),

  setUserLanguage: (lang: string) => cloud.post('user-management/language-service', { lang }),

  /**
   * An empty text asks for the state (`exist`, `enable`), four digits whether they are `correct`.
   * What the cloud leaves out is not known, and no "no".
   */
  checkSecondPsw: (securityPassword: string) =>
    cloud.get(
      'user-management/security-password-service',
      { securityPassword },
      record({ exist: optional(flag), enable: optional(flag), correct: flag }),
    ),

  getSecondPswSetting: () =>
    cloud.get('user-management/security-password-service', undefined, secondPassword),

  setSecondPsw: (securityPassword: string) =>
    cloud.put('user-management/security-password-service', { securityPassword }),

  openSecondPsw: (enable: boolean) =>
    cloud.put('user-management/security-password-service', { enable }),

  /** Switches it off; it stays set. */
  closeSecondPsw: () => cloud.delete('user-management/security-password-service'),

  /** 591: the old one is wrong. */
  changeSecondPsw: (newSecurityPassword: string, oldSecurityPassword: string) =>
    cloud.post('user-management/security-password-service', {
      newSecurityPassword,
      oldSecurityPassword,
    }),

  /** `verification` comes from `verifySecondPswVerificationCode`. */
  forgetSecondPswReset: (newSecurityPassword: string, verification: string) =>
    cloud.post('user-management/security-password-service', { newSecurityPassword, verification }),

  /** Sends a code to the account's phone. */
  getSecondPswVerificationCode: () => cloud.put('user-management/security-password-reset-service'),

  verifySecondPswVerificationCode: (verificationCode: string) =>
    cloud.get(
      'user-management/security-password-reset-service',
      { verificationCode },
      record({ verification: text }),
    ),

  wechatLogin: (authCode: string, clientId: string, pushToken?: string | null) =>
    cloud.get(
      'user-management/user-wechat-login-service',
      { authCode, clientId, pushToken: given(pushToken) ?? null },
      wechatLogin,
    ),

  /** 604: wrong code; 544: number not registered. */
  verifyWechatLoginPhone: (userId: string, verifyCode: string, phone: string) =>
    cloud.post(
      'user-management/user-wechat-login-service',
      { userId, verifyCode, phone },
      loginRecord,
    ),
});
