/*
 * Checks what the upgrade service tells its callers when the cloud answers, refuses or stays
 * silent. The cloud cases sign in first, start one call of the service, then hand out replies in
 * the order of its requests. The job memory needs only a clock that the test moves.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { TestCloud } from '../../test-cloud';
import { UpgradeOTAService } from './upgrade-ota.service';

describe('firmware from the cloud', () => {
  it.each([
    ['an empty list', { code: 200, body: [] }, 1],
    ['a refusal', { code: 500, body: [] }, 0],
    ['no answer', null, 0],
  ])('hears of what must be upgraded: %s', async (_, reply, calls) => {
    const cloud = new TestCloud();
    await cloud.signIn();
    const callback = vi.fn();
    TestBed.inject(UpgradeOTAService).checkHomeOTA('h1', callback);
    await cloud.answer(reply);
    await cloud.silent();
    // Calls are compared as argument lists: one call with an empty list is [[[]]], no call is [].
    expect(callback.mock.calls).toEqual(Array(calls).fill([[]]));
  });

  it.each([
    ['runs', 'lamp', 'QUEUED', 'QUEUED'],
    ['has not begun', 'lamp', 'CANCELED', undefined],
    ['is that of another device', 'fan', 'QUEUED', undefined],
  ])('looks how a job stands whose answer was lost: it %s', async (_, device, jobStatus, told) => {
    const cloud = new TestCloud();
    await cloud.signIn();
    const started = firstValueFrom(
      TestBed.inject(UpgradeOTAService).upgradeOTA('G1', 'J1', 'lamp'),
    );
    // The null makes upgradeOTA ask for the job's status, so the next answer belongs to that
    // second request.
    await cloud.answer(null);
    await cloud.answer({ code: 200, body: { serialNo: 'G1', device, jobStatus, progress: '' } });
    expect((await started)?.body.jobStatus).toBe(told);
  });

  it('remembers a job that was just started for 15 s, for its own device', () => {
    vi.useFakeTimers();
    const service = TestBed.inject(UpgradeOTAService);
    service.setJobStatus('lamp', 'QUEUED');
    expect(service.getJobStatus('curtain')).toBeNull();
    vi.advanceTimersByTime(14_999);
    expect(service.getJobStatus('lamp')).toBe('QUEUED');
    // At exactly 15,000 ms the entry has run out: it holds only before its end.
    vi.advanceTimersByTime(1);
    expect(service.getJobStatus('lamp')).toBeNull();
  });
});
