/*
 * Tries Writes, with the real settling behind it, against a cloud made of two arrays: kept is what
 * it stores, shown what the app holds of it. A test picks the answers and whether the list can be
 * read, starts a write, and lets end move the faked clock until the waiting notice has gone. It
 * then compares what was sent, told and kept. A write changes kept alone; shown follows when renew
 * succeeds, so a write can be made and not yet seen.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, type Observable, of } from 'rxjs';
import { Visit } from '../../utils/visit';
import { CustomToastService } from '../custom-toast.service';
import { EventBusService } from '../event/event-bus.service';
import type { Result } from '../model/result';
import { UserInfoService } from '../user/user-info.service';
import type { Records } from './records';
import { Writes } from './writes';

interface Scene {
  id: string;
  name: string;
  actions?: string[];
}

/**
 * answered compares with NO by identity, so a test has to hand over this very object: a copy with
 * code 1204 would still change kept.
 */
const [YES, NO] = [200, 1204].map((code) => ({ code, body: null }));

describe('a write', () => {
  let writes: Writes;
  let visit: Visit;
  /** What the cloud keeps, and what the app shows of it. */
  let kept: Scene[];
  let shown: Scene[];
  let isReadable: boolean;
  // Used up from the front; once empty, the answer is YES. With null or 'never' the work is done
  // all the same and just the answer is missing; 'lost before it came' leaves kept as it was.
  let answers: (Result | null | 'never' | 'lost before it came')[];
  let sent: string[];
  let told: unknown[];
  let isWaiting: boolean;

  function answered(operation: string, work: () => void): Observable<Result | null> {
    sent.push(operation);
    const answer = answers.length ? answers.shift()! : YES;
    if (answer === 'lost before it came') return of(null);
    if (answer !== NO) work();
    return answer === 'never' ? NEVER : of(answer);
  }
  const scenes: Records<Scene> = {
    kind: 'scene',
    list: () => shown,
    // The copy keeps the two sides apart: without it, a later push to kept would show in the app
    // unread. A failed read leaves shown as it was.
    renew: async () => {
      if (isReadable) shown = structuredClone(kept);
      return isReadable;
    },
    add: (form) =>
      answered(`add ${form.name}`, () => kept.push({ ...form, id: `${kept.length + 1}` })),
    edit: (form) =>
      answered(`edit ${form.name}`, () => {
        kept = kept.map((other) => (other.id === form.id ? form : other));
      }),
    delete: (id) =>
      answered('delete', () => {
        kept = kept.filter((other) => other.id !== id);
      }),
  };
  const film: Scene = { id: '', name: 'Film' };

  beforeEach(() => {
    vi.useFakeTimers();
    [kept, sent, told, answers] = [[{ id: '1', name: 'Leave', actions: ['lamp'] }], [], [], []];
    [shown, isReadable, isWaiting] = [structuredClone(kept), true, false];
    const toast = TestBed.inject(CustomToastService);
    vi.spyOn(toast, 'showToast').mockImplementation(
      ({ type }) => void (isWaiting = type === 'wait'),
    );
    vi.spyOn(toast, 'hideToast').mockImplementation(() => void (isWaiting = false));
    vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(code));
    writes = TestBed.inject(Writes);
    visit = new Visit();
  });

  /** What comes of it, once the waiting notice has gone. */
  async function end<T>(work: Promise<T>): Promise<T | undefined> {
    let result: T | undefined;
    void work.then((value) => (result = value));
    await vi.advanceTimersByTimeAsync(0);
    // Forty seconds are more than the 20 after which settle gives up, so a notice that stays fails
    // below instead of looping for ever.
    for (let seconds = 0; isWaiting && seconds < 40; seconds++) {
      await vi.advanceTimersByTimeAsync(1000);
    }
    expect(isWaiting).toBe(false);
    return result;
  }
  const add = (form = film, draft?: object) => writes.add(visit, scenes, form, { draft });

  // The last columns are what add gives and what the user is told. 'never' waits 6 seconds for an
  // answer before the first look. 'lost before it came' takes three looks with pauses of 2
  // seconds, which show no Film, hence 2015; where reading fails nothing is proved, hence
  // 'not_known'.
  it.each<[string, typeof answers, boolean, unknown, unknown[]]>([
    ['is done with a yes', [YES], true, { id: '2', name: 'Film' }, []],
    ['… also when nothing can be read then', [YES], false, film, []],
    ['is refused in the cloud’s words', [NO], true, undefined, [1204]],
    ['is done when only its answer is lost', [null], true, { id: '2', name: 'Film' }, []],
    ['… or never comes', ['never'], true, { id: '2', name: 'Film' }, []],
    ['has failed when it never arrived', ['lost before it came'], true, undefined, [2015]],
    ['isn’t known while nobody can be asked', [null], false, undefined, ['not_known']],
  ])('%s', async (_, given, readable, expected, words) => {
    [answers, isReadable] = [given, readable];
    expect(await end(add())).toEqual(expected);
    expect(told).toEqual(words);
  });

  it('reaches no record of the home that the user has entered meanwhile', async () => {
    const home = vi.spyOn(TestBed.inject(UserInfoService), 'getHomeId').mockReturnValue('old');
    const [opened] = kept;
    const edit = writes.edit(visit, scenes, { opened, now: { ...opened, name: 'Away' } });
    const second = writes.delete(visit, scenes, opened.id);
    // Both calls have noted 'old' by now, and neither has sent anything. The edit finds the other
    // home after its read and counts as unread, 1109; the deletion checks when its turn comes and
    // counts as undone, 2013.
    home.mockReturnValue('new');
    await end(Promise.all([edit, second]));
    expect([sent, told]).toEqual([[], [1109, 2013]]);
  });

  it('is not made twice by a second tap, which changes what the first has made', async () => {
    [answers, isReadable] = [[null], false];
    const page = {};
    await end(add(film, page));
    await end(add(film, page));
    isReadable = true;
    const cinema = { ...film, name: 'Cinema' };
    // The page's try still has Film as its form and '1' as the old record, so the look finds '2'
    // and renames that instead of adding Cinema.
    expect(await end(add(cinema, page))).toEqual({ id: '2', name: 'Cinema' });
    expect(sent).toEqual(['add Film', 'edit Cinema']);
    expect(told).toEqual(['not_known', 'not_known']);
    expect(kept.map(({ name }) => name)).toEqual(['Leave', 'Cinema']);
  });

  it('takes no old record of its name for the new one when the list was unread at the tap', async () => {
    // An empty list counts as not told yet. The old ids are then noted as none, so after the read
    // Leave '1' would pass for the new record if the name weren't checked first.
    const unread = { ...scenes, isTold: () => shown.length > 0 };
    const leave = { id: '', name: 'Leave' };
    [shown, isReadable] = [[], false];
    expect(await end(writes.add(visit, unread, leave))).toBeUndefined();
    isReadable = true;
    expect(await end(writes.add(visit, unread, leave))).toBeUndefined();
    expect([sent, told]).toEqual([[], [1109, 'scene_name_repeat']]);
  });

  it('is known to its page, which a link has left before it was done', async () => {
    const page = {};
    const work = add(film, page);
    // Closed before the outcome is there: the try is kept without its outcome, for this draft to
    // find, and add gives nothing though Film is made.
    visit.unsubscribe();
    expect(await end(work)).toBeUndefined();
    visit = new Visit();
    expect(writes.isTried(page, film)).toBe(true);
    expect(await end(add(film, page))).toEqual({ id: '2', name: 'Film' });
    expect(sent).toEqual(['add Film']);
  });

  it('… and only to that page: another one makes its own', async () => {
    const work = add(film, {});
    visit.unsubscribe();
    await end(work);
    visit = new Visit();
    // Without an outcome the first try is no longer open to other drafts. Film '2' is in the list
    // by now and counts as known, so a third record is made.
    expect(await end(add(film, {}))).toMatchObject({ name: 'Film' });
    expect(sent).toEqual(['add Film', 'add Film']);
  });

  it('is found again by another page, unless that makes another one of the same name', async () => {
    [answers, isReadable] = [[null, null], false];
    await end(add(film, {}));
    isReadable = true;
    expect(await end(add(film, {}))).toEqual({ id: '2', name: 'Film' });
    isReadable = false;
    await end(add({ ...film, name: 'Party' }, {}));
    isReadable = true;
    // The look finds Party '3', but its actions differ and this page didn't make it: it joins the
    // known ones, and '4' is added.
    await end(add({ ...film, name: 'Party', actions: ['sofa'] }, {}));
    expect(kept.map(({ name, actions }) => [name, actions])).toEqual([
      ['Leave', ['lamp']],
      ['Film', undefined],
      ['Party', undefined],
      ['Party', ['sofa']],
    ]);
  });

  it('is one for two taps at once', async () => {
    answers = ['never'];
    await Promise.all([end(add()), end(add())]);
    expect(sent).toEqual(['add Film']);
  });

  it('is heard of when it shows after the user has been told that it doesn’t', async () => {
    [answers, isReadable] = [['lost before it came'], false];
    const late = vi.fn();
    await end(writes.add(visit, scenes, film, { late }));
    shown = [...shown, { id: '9', name: 'Film' }];
    await vi.advanceTimersByTimeAsync(1000);
    expect(late.mock.calls).toEqual([[{ id: '9', name: 'Film' }]]);
  });

  it('belongs to its user', async () => {
    answers = [null];
    isReadable = false;
    const work = end(add());
    // Comes while the first add is awaited: its end is told to nobody and its try is forgotten, so
    // the next add is sent.
    TestBed.inject(EventBusService).publish('signed_out');
    await work;
    expect(told).toEqual([]);
    answers = [YES];
    await end(add());
    expect(sent).toEqual(['add Film', 'add Film']);
  });

  const rename = (name: string) => {
    const [opened] = shown;
    return writes.edit(visit, scenes, { opened, now: { ...opened, name } });
  };

  it('leaves alone what another phone has changed', async () => {
    kept = [{ id: '1', name: 'Leave', actions: ['lamp', 'sofa'] }];
    answers = [null];
    expect(await end(rename('Away'))).toMatchObject({ name: 'Away' });
    expect(kept).toEqual([{ id: '1', name: 'Away', actions: ['lamp', 'sofa'] }]);
  });

  it('isn’t made on an old read, nor on a record that is gone', async () => {
    isReadable = false;
    await end(rename('Away'));
    isReadable = true;
    kept = [];
    await end(rename('Away'));
    expect([sent, told]).toEqual([[], [1109, 'gone']]);
  });

  it('is made on what the one before it has left', async () => {
    const [opened] = shown;
    // Made from the same opened record, so its name is still Leave. That is no change against
    // opened, and doesn't undo Away.
    const more = { ...opened, actions: ['lamp', 'sofa'] };
    await Promise.all([
      end(rename('Away')),
      end(writes.edit(visit, scenes, { opened, now: more })),
    ]);
    expect(kept).toEqual([{ id: '1', name: 'Away', actions: ['lamp', 'sofa'] }]);
  });

  it.each<[string, typeof answers, boolean, unknown[]]>([
    ['is done when the answer is lost', [null], true, []],
    ['is done when another phone was faster', [NO], true, []],
    ['has failed when the record is still there', [NO], false, [1204]],
  ])('that deletes %s', async (_, given, isGone, words) => {
    answers = given;
    // The app doesn't hold the record, so its absence proves nothing until a read succeeds. A
    // refusal with 1204 is followed by another look, and turns into done if the record is gone.
    shown = [];
    if (isGone) kept = [];
    expect(await end(writes.delete(visit, scenes, '1'))).toBe(isGone);
    expect(told).toEqual(words);
  });
});
