/*
 * Drives SingleAdd through fake ports and a fake clock, so that minutes of joining and binding
 * pass at once. The cases change what the fake home holds, hand gateway results to onResult where
 * one is needed, and compare the recorded calls of bind, fail and onBound. Time has to be moved by
 * pass, since the class acts on timers.
 */
import { EMPTY, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Visit } from '../../../utils/visit';
import { SingleAdd, type SingleAddPorts } from './single-add';

/**
 * The attempt has already started on return. Device a0 is of the wanted kind but was there before
 * the start, so no case may see it bound. With isSent false, open fails at once with 2014.
 */
function setUp(isSent = true) {
  let devices = [{ id: 'a0', type: 'SceneSwitch_4gang' }];
  const ports = {
    home: { devices: () => devices, isUpToDate: () => true, renew: vi.fn(async () => undefined) },
    open: () => (isSent ? EMPTY : throwError(() => 2014)),
    bind: vi.fn<SingleAddPorts['bind']>(async () => ({ code: 200, body: null })),
    fail: vi.fn(),
    onBound: vi.fn(),
  };
  const visit = new Visit();
  const adding = new SingleAdd('VeltaSceneSwitch_4gang', ports, visit);
  adding.start();
  // Replaces the whole list: a0 stays first, a1 is in every report, and further ids follow with
  // the same type.
  const report = (type: string, ...ids: string[]) =>
    (devices = [devices[0], ...['a1', ...ids].map((id) => ({ id, type }))]);
  return { ports, visit, adding, report };
}
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

describe('adding one device of a template', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('binds a device that tells late what it is, until the cloud takes it and no longer', async () => {
    const { ports, adding, report } = setUp();
    // Three answers in a row: a refusal, no answer, then the default 200. With no other candidate
    // the refused set is cleared, so a1 is asked again; the missing answer costs one errors.549
    // but doesn't end the binding.
    ports.bind.mockResolvedValueOnce({ code: 400, body: null }).mockResolvedValueOnce(null);
    report('UNKNOW');
    adding.onResult({ data: { result: 1, id: 'a1' } });
    await pass(20);
    expect(ports.bind).not.toHaveBeenCalled();

    report('SceneSwitch_4gang');
    await pass(300);
    expect(ports.bind.mock.calls).toEqual([['a1'], ['a1'], ['a1']]);
    expect(ports.fail.mock.calls).toEqual([['errors.549']]);
    expect(ports.onBound).toHaveBeenCalledOnce();
  });

  it('binds its own, though a colleague lets others of the kind join elsewhere', async () => {
    const { ports, report } = setUp();
    ports.bind.mockImplementation(async (id) => ({ code: id === 'a3' ? 200 : 400, body: null }));
    report('SceneSwitch_4gang', 'a2');
    await pass(10);
    report('SceneSwitch_4gang', 'a2', 'a3');
    await pass(10);
    expect(ports.onBound).toHaveBeenCalledOnce();
  });

  it.each([
    [1, 'errors.2006'],
    [2, 'bind_device.not_on_the_whitelist'],
    [3, 'errors.2007'],
  ])('ends with a device of another type and result %i in %s', async (result, failure) => {
    const { ports, adding, report } = setUp();
    report('WaterDetector');
    adding.onResult({ result, id: 'a1' });
    await pass(180);
    expect(ports.fail.mock.calls).toEqual([[failure]]);
    expect(adding.state()).toBe('ready');
    expect(ports.bind).not.toHaveBeenCalled();
  });

  it('binds a new one that has joined while the phone slept until the time was up', async () => {
    const { ports, report } = setUp();
    ports.home.renew.mockImplementation(async () => void report('SceneSwitch_4gang'));
    // Moves the clock by an hour without firing timers, as sleep does; the device shows up only
    // through renew.
    vi.setSystemTime(Date.now() + 3_600_000);
    await pass(300);
    expect(ports.bind.mock.calls).toEqual([['a1']]);
    expect(ports.fail).not.toHaveBeenCalled();
  });

  it('does not wait after a command that never left', () => {
    const { adding } = setUp(false);
    // The command fails while start is still subscribing, so no time needs to pass.
    expect([adding.state(), adding.failure()]).toEqual(['ready', 'errors.2014']);
  });

  it('does nothing once the page is left', async () => {
    const { ports, visit, adding, report } = setUp();
    report('SceneSwitch_4gang');
    adding.onResult({ result: 1, id: 'a1' });
    visit.unsubscribe();
    await pass(200);
    expect(ports.bind).not.toHaveBeenCalled();
    expect(ports.fail).not.toHaveBeenCalled();
  });
});
