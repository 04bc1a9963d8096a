/*
 * Runs `HomeKnowledge` against a simulated home, to pin down when a list counts as known, current
 * or outdated. Changes go straight into the simulator, and the phone's lists show them only after
 * a read. The fake clock moves by hand, so the answers' ages fall exactly on either side of the
 * 5000 and 10,000 ms limits.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, delay, map, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { Visit } from '../../utils/visit';
import { CmdCustomEvent, CmdNetEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { IntelligentService } from '../intelligent.service';
import { NetStatus } from '../model/net-status';
import { SecurityService } from '../security.service';
import { DEVICES, HomeKnowledge, type Part } from './home-knowledge';

describe('what the phone knows of the home', () => {
  const PARTS: Part[] = ['things', 'rooms', 'scenes', 'security', 'settings'];
  let at: TestHome;
  let knowledge: HomeKnowledge;
  const counts = () => [at.home.getRooms().length, scenes().length];
  const scenes = () => TestBed.inject(IntelligentService).getSceneList();
  /** On another phone, of which no report tells. */
  const addElsewhere = () => {
    at.sim.addRoom('1-Attic');
    at.sim.addScene({ sceneName: 'New' });
  };

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome();
    at.cloud['getSecurityAlarmAction'] = () => of({ code: 200, body: {} });
    knowledge = TestBed.inject(HomeKnowledge);
  });

  it('is nothing before the cloud has told it, and of one home only', async () => {
    expect(PARTS.filter((part) => knowledge.has(part))).toEqual([]);
    expect(await knowledge.renew(...PARTS)).toBe(true);
    expect(PARTS.filter((part) => knowledge.has(part))).toEqual(PARTS);
    // Nothing is cleared by hand here: `has` looks up the times under the current home's id, and
    // this one has none.
    at.home.setHomeInfo({ homeId: 'other' });
    expect(PARTS.filter((part) => knowledge.has(part))).toEqual([]);
  });

  it.each(PARTS)('is read anew before somebody relies on it: %s', async (part) => {
    const calls = {
      things: 'getAllShadow',
      rooms: 'getRooms',
      scenes: 'getSceneList',
      security: 'getSecurityAlarmAction',
      settings: 'getRawDataService',
    };
    const answer = at.cloud[calls[part]];
    const ask = (at.cloud[calls[part]] = vi.fn(answer));
    // Two who ask at once get one answer, which holds for a moment.
    expect(await Promise.all([knowledge.renew(part), knowledge.renew(part)])).toEqual([true, true]);
    expect(await knowledge.renew(part)).toBe(true);
    expect(ask).toHaveBeenCalledOnce();
    // One millisecond beyond the 5000 for which an answer holds, so `renew` has to ask again.
    vi.setSystemTime(Date.now() + 5001);
    // Code and body stay as they were; the message alone keeps the reply from counting as fresh.
    at.cloud[calls[part]] = () =>
      answer().pipe(map((reply) => ({ ...reply!, message: 'offline' })));
    expect(await knowledge.renew(part)).toBe(false);
    expect(await knowledge.ensure(new Visit(), part)).toBe(false);
  });

  it('is asked once more for what may have been written a moment ago', async () => {
    await knowledge.renew('rooms');
    // The second answer is empty, and its failure shows that `reread` doesn't fall back on the
    // good one just before it, though no time has passed.
    const answers = [at.cloud['getRooms'], () => of(null)];
    const ask = (at.cloud['getRooms'] = vi.fn(() => answers.shift()!()));
    expect([await knowledge.reread('rooms'), await knowledge.reread('rooms')]).toEqual([
      true,
      false,
    ]);
    expect(ask).toHaveBeenCalledTimes(2);
  });

  it('takes the answer to an earlier question, where each takes long', async () => {
    let ms = 0;
    const answer = of({ code: 200, body: {} });
    // Each question takes 5000 ms longer than the last: the first is answered after 5000, the one
    // from `renew` after 10,000. At 5000, only the news of the first can have settled it.
    at.cloud['getSecurityAlarmAction'] = () => answer.pipe(delay((ms += 5000)));
    TestBed.inject(SecurityService).getSecurityConfig();
    const known = vi.fn();
    void knowledge.renew('security').then(known);
    await vi.advanceTimersByTimeAsync(5000);
    expect(known).toHaveBeenCalledWith(true);
  });

  it('calls gone only what is missing in lists that are newer than the question', async () => {
    at.open();
    expect(knowledge.isGone('gone', ...DEVICES)).toBe(true);
    vi.setSystemTime(Date.now() + 5001);
    // The limit is 5000 ms before the first miss, not before now, so the lists read at that time
    // still suffice for this id.
    expect(knowledge.isGone('gone', ...DEVICES)).toBe(true);
    at.home.updateRoomsFromCloud(at.sim.homeId);
    // First missed at 5001, this id needs lists from 1 or later, but the things date from 0. The
    // miss itself queues the renewal that makes the next answer yes.
    expect(knowledge.isGone('new', ...DEVICES)).toBe(false);
    await vi.advanceTimersByTimeAsync(0);
    expect(knowledge.isGone('new', ...DEVICES)).toBe(true);
  });

  it.each([
    ['catches up when the connection returns', 10_001, false, 1],
    ['isn’t read twice at a start, however slow', 9000, false, 0],
    ['catches up with what changed just before the connection broke', 3000, true, 1],
    ['is old when the phone’s clock was set back', -86_400_000, false, 1],
  ])('%s', async (_, ms, isCut, more) => {
    // With lists told at 0, a return at 10,001 asks for 1 or later and reads again, while one at
    // 9000 accepts anything from -1000. A break noted at 3000 raises the limit to 3000, so even a
    // short gap counts.
    at.open();
    await knowledge.renew('scenes');
    const [rooms, scenes] = counts();
    addElsewhere();
    vi.setSystemTime(Date.now() + ms);
    const bus = TestBed.inject(EventBusService);
    if (isCut) bus.publish(CmdNetEvent.Closed, { status: NetStatus.CLOSED });
    bus.publish(CmdCustomEvent.MqttConnected);
    await vi.advanceTimersByTimeAsync(0);
    expect(counts()).toEqual([rooms + more, scenes + more]);
  });

  it('takes no answer for news that was on its way when the connection returned', () => {
    at.open();
    // An answer that never comes keeps the first question pending; a second call proves that the
    // return drops it instead of sharing it.
    const ask = (at.cloud['getAllShadow'] = vi.fn(() => NEVER));
    knowledge.reload();
    TestBed.inject(EventBusService).publish(CmdCustomEvent.MqttConnected);
    expect(ask).toHaveBeenCalledTimes(2);
  });
});
