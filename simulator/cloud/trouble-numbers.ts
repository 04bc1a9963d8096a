import { setTimeout as sleep } from 'node:timers/promises';
import { Refusal } from './refusal.ts';

/** Which refusals each step of signing in can be made to give. */
const REFUSALS: Record<string, number[]> = {
  'check-telephone-service': [599],
  'verification-code-service': [598, 601, 602, 605],
  'user-login-service': [502, 655],
  'verify-message-service': [549, 1110],
  'verify-message-with-token-service': [544, 549, 591, 1110],
  'user-wechat-login-service': [544, 591, 1110],
  'user-register-service': [540, 542, 599],
};
const SLOW_LOGIN = 31;

/**
 * A refusal for the asking: phone number 1390000 and the code in four digits, so that 13900000601 is
 * told with code 601 that it asks too often. These numbers have accounts; 1360000 and the code are the
 * same for numbers that have none. The login of 13900000031 takes 31 seconds.
 */
export async function refuseByNumber(operation: string, telephone: string): Promise<void> {
  const [, digits] = /^13[69]0000(\d{4})$/.exec(telephone) ?? [];
  const step = operation.split('/')[1];
  if (Number(digits) === SLOW_LOGIN && step === 'user-login-service') {
    await sleep(SLOW_LOGIN * 1000, undefined, { ref: false });
  }
  if (REFUSALS[step]?.includes(Number(digits))) throw new Refusal(Number(digits));
}

/** The troublesome numbers that people can sign in with. */
export const TROUBLE_NUMBERS = [SLOW_LOGIN, ...new Set(Object.values(REFUSALS).flat())]
  .filter((code) => code !== 599)
  .map((code) => `1390000${String(code).padStart(4, '0')}`);
