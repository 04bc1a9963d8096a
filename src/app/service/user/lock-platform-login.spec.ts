/*
 * Checks that sign-ins and sign-outs take turns, and that a login which ends too late is followed
 * by another sign-out. The simulated platform writes each step to `calls`, and its login stays
 * open until a test calls `end`, so a test decides what overtakes what.
 */
import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../../platform/simulated/phone';
import { SimulatedTuya } from '../../platform/simulated/tuya';
import { LockPlatformLogin } from './lock-platform-login';

const account = { countryCode: '86', uid: 'u', password: 'p' };

describe('the login to the lock platform', () => {
  let platform: LockPlatformLogin;
  let calls: string[];
  /** Lets the login end that is under way. */
  let end: () => void;

  beforeEach(() => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    calls = [];
    // Two entries for each login, at its start and at its end, show whether a logout came in
    // between.
    vi.spyOn(SimulatedTuya.prototype, 'login').mockImplementation(async ({ uid }) => {
      calls.push('login');
      await new Promise<void>((resolve) => (end = resolve));
      calls.push('signed in');
      return { homeId: uid };
    });
    vi.spyOn(SimulatedTuya.prototype, 'logout').mockImplementation(async () => {
      calls.push('logout');
    });
    platform = TestBed.inject(LockPlatformLogin);
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  const begins = () => vi.waitFor(() => expect(calls).toEqual(['login']));

  it('ends with the sign-out, also when it is still under way then', async () => {
    const signedIn = platform.signIn(account);
    await begins();
    // This one waits behind the first. By its turn the phone is signed out, so it returns without
    // a second 'login' entry.
    const second = platform.signIn(account);
    platform.signOut();
    end();
    expect(await Promise.all([signedIn, second])).toEqual([undefined, undefined]);
    await vi.waitFor(() => expect(calls).toEqual(['login', 'signed in', 'logout']));
  });

  it('holds up no sign-out for ever, and is ended once more when it comes after that', async () => {
    void platform.signIn(account);
    await begins();
    platform.signOut();
    // The full `PATIENCE_MS`: the queue stops waiting for the open login and lets the logout run.
    await vi.advanceTimersByTimeAsync(5000);
    expect(calls).toEqual(['login', 'logout']);
    end();
    // The logout raised `signOuts` from 0 to 1 while the login was open, so the login signs out
    // again when it ends.
    await vi.waitFor(() => expect(calls).toEqual(['login', 'logout', 'signed in', 'logout']));
  });

  it('is ended once there is a network, when that has failed before', async () => {
    const logout = vi.mocked(SimulatedTuya.prototype.logout);
    // Replaces the mock for one call only, so the failed logout leaves no entry in `calls`.
    logout.mockRejectedValueOnce(new Error('no network'));
    platform.listen();
    platform.signOut();
    await vi.waitFor(() => expect(logout).toHaveBeenCalledOnce());
    // Lets the failure be stored before the connection changes; `listen` logs out only if it finds
    // that mark.
    await vi.advanceTimersByTimeAsync(0);
    simulatedPhone().change({ connection: 'cellular' });
    await vi.waitFor(() => expect(calls).toEqual(['logout']));
    await vi.advanceTimersByTimeAsync(0);
    // The logout that succeeded has removed the mark, so another change of network must not repeat
    // it.
    simulatedPhone().change({ connection: 'wifi' });
    await vi.advanceTimersByTimeAsync(1000);
    expect(calls).toEqual(['logout']);
  });
});
