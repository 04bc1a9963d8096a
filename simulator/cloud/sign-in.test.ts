import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { startSimulator, type Simulator } from '../simulator.ts';
import { TestClient } from '../test-client.ts';

const HOMES = 'member-management/get-home-service';
const REFRESH = 'user-auth-management/refresh-token-service';
const WECHAT = 'user-management/user-wechat-login-service';

describe('signing in to the cloud', () => {
  let simulator: Simulator;
  let client: TestClient;
  beforeAll(async () => void (simulator = await startSimulator()));
  afterAll(() => simulator.close());
  beforeEach(() => void (client = new TestClient(simulator)));

  it.each([
    ['by user name', 'demo', 'corvant1', 200],
    ['by phone number', '13800138000', 'corvant1', 200],
    ['with a wrong password', 'demo', 'corvant2', 501],
    ['as nobody', 'nobody', 'corvant1', 652],
    ['with a number that stands for a refusal', '13900000502', 'corvant1', 502],
  ])('%s', async (_, userName, password, code) => {
    expect((await client.signIn(userName, password)).code).toBe(code);
  });

  it('lets nobody in without a token, and renews one that has expired', async () => {
    expect((await client.call('GET', HOMES)).status).toBe(401);
    const { telephone } = await client.moveIn('empty');
    await client.control('POST', `accounts/${telephone}/expire`);
    expect((await client.call('GET', HOMES)).status).toBe(401);

    const refreshToken = `Bearer ${client.refreshToken}`;
    const renewed = await client.call('POST', REFRESH, { refreshToken });
    client.token = renewed.body.accessToken;
    expect((await client.call('GET', HOMES)).body).toHaveLength(1);
    expect((await client.call('POST', REFRESH, { refreshToken })).code).toBe(656);
  });

  it('tells somebody who was thrown out that the login has ended', async () => {
    const { telephone } = await client.moveIn('empty');
    await client.control('POST', `accounts/${telephone}/throw-out`);
    expect(await client.call('GET', HOMES)).toMatchObject({ status: 200, code: 656 });
  });

  it('registers a new number by the code sent to it', async () => {
    const phoneNumber = '15012345678';
    const newcomer = { phoneNumber, username: 'newcomer', password: 'secret1' };
    const register = (verificationCode: string) =>
      client.call('POST', 'user-management/user-register-service', {
        ...newcomer,
        verificationCode,
      });
    await client.call('POST', 'user-auth-management/verification-code-service', { phoneNumber });
    const { code } = await client.control('GET', `sms/${phoneNumber}`);

    expect((await register('none')).code).toBe(604);
    expect((await register(code)).code).toBe(200);
    expect((await register(code)).code).toBe(541);
    expect((await client.signIn('newcomer', 'secret1')).code).toBe(200);
  });

  it('asks a new WeChat user for a phone number, once', async () => {
    const login = () => client.call('GET', WECHAT, { authCode: 'robin', clientId: 'phone' });
    const { needPhone, userId } = (await login()).body;
    expect(needPhone).toBe(true);

    const phone = '13800138001';
    const bound = await client.call('POST', WECHAT, { userId, phone, verifyCode: '1234' });
    expect(bound.body.userName).toBe('family');
    expect((await login()).body).toMatchObject({ needPhone: false, userName: 'family' });
  });

  it('strikes the next request of one account with the fault that was ordered', async () => {
    const { telephone } = await client.moveIn('empty');
    const neighbour = new TestClient(simulator);
    await neighbour.moveIn('empty');
    const fault = { operation: 'get-home-service', status: 503 };
    await client.control('POST', `accounts/${telephone}/faults`, fault);

    expect((await neighbour.call('GET', HOMES)).status).toBe(200);
    expect((await client.call('GET', HOMES)).status).toBe(503);
    expect((await client.call('GET', HOMES)).status).toBe(200);
  });
});
