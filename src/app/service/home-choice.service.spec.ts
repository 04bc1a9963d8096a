/*
 * Plays through what happens between asking the cloud for the list of homes and its reply. The
 * list is a Subject that each test fires itself, so another choice, a change of home or a left
 * page can be slipped in before the answer. Navigation is recorded in an array instead of carried
 * out, and fake timers stand in for the reading and waiting times. Each test starts with 'a' as
 * the current home, so an untouched 'a' and an empty array mean that nothing has moved.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { TestHome } from '../../test-home';
import { CustomToastService } from './custom-toast.service';
import { HomeChoiceService } from './home-choice.service';
import { LaunchTarget } from './home/launch-target';
import type { HomeRecord } from './model/home';
import type { Result } from './model/result';
import { NavigatorService } from './navigator/navigator.service';
import { SecurityService } from './security.service';

/**
 * Builds new objects on each call, so comparisons must go by content. The cast covers the fields
 * of a home that are left out.
 */
const records = (...ids: string[]) =>
  ids.map((homeId) => ({ homeId, homeName: `Home ${homeId}` }) as HomeRecord);

describe('going from one home to another', () => {
  let at: TestHome;
  let choice: HomeChoiceService;
  let opened: string[];
  let list: Subject<Result>;
  // Refuses by default, so a choice that succeeds also runs through the branch that calls
  // onNotDefault.
  const setDefaultHome = vi.fn(() => of({ code: 500, body: null }));
  // A Subject doesn't replay: call this after choose() or check() has subscribed, or the list is
  // lost.
  const tell = (...ids: string[]) => list.next({ code: 200, body: records(...ids) });

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome();
    list = new Subject();
    opened = [];
    // The function reads the variable at each call, so it hands out the Subject made for the
    // current test.
    Object.assign(at.cloud, { getHomeList: () => list, setDefaultHome });
    vi.spyOn(TestBed.inject(NavigatorService), 'navigateRoot').mockImplementation((path) => {
      opened.push(path);
    });
    choice = TestBed.inject(HomeChoiceService);
    at.home.setHomeInfo(records('a')[0]);
  });
  afterEach(() => vi.useRealTimers());

  // The default-home call answers 500, yet the new home is opened: the refusal is only reported
  // through onNotDefault.
  it('leaves nothing of the old home to the new one', () => {
    const security = TestBed.inject(SecurityService);
    security.securityRanges = [{ rangeId: 1, name: 'Night', deviceList: ['d1'], usedFlag: false }];
    at.home.setTuyaHomeInfo('tuya-a');
    const onNotDefault = vi.fn();

    choice.choose('b', { onNotDefault });
    tell('a', 'b');
    expect(at.home.getHomeId()).toBe('b');
    expect(at.home.getTuyaAccountHasLogin()).toBe(false);
    expect(security.securityRanges).toEqual([]);
    expect(opened).toEqual(['/welcome']);
    expect(setDefaultHome).toHaveBeenCalledWith('b');
    expect(onNotDefault).toHaveBeenCalledOnce();
  });

  // check() compares its id with the current home when the list arrives. Without that, the late
  // record of 'a' would overwrite 'b'.
  it('keeps what a check of the old home brings too late out of the new one', () => {
    choice.check('a');
    at.home.setHomeInfo(records('b')[0]);
    tell('a');
    expect(at.home.getHomeId()).toBe('b');
  });

  // choose() clears the launch target when it starts; check() has to leave it alone.
  it('leaves a link that has just come to whoever opens it', () => {
    const launch = TestBed.inject(LaunchTarget);
    launch.ask({ type: 'log', homeId: 'a' });
    choice.check('a');
    tell('a');
    expect(launch.fromQSInfo).toMatchObject({ type: 'log', homeId: 'a' });
  });

  // The list does contain 'b', so only the comparison of the current home before and after ('a'
  // against 'c') stops the choice.
  it('drops a choice when another home was opened while the list loaded', () => {
    choice.choose('b');
    at.home.setHomeInfo(records('c')[0]);
    tell('a', 'b', 'c');
    expect([at.home.getHomeId(), opened]).toEqual(['c', []]);
  });

  it('opens the home that was chosen last, and shows until then that it works', () => {
    const lists = [new Subject<Result>(), new Subject<Result>()];
    let asked = 0;
    // Hands each request its own Subject: the first choice waits on lists[0], the second on
    // lists[1].
    Object.assign(at.cloud, { getHomeList: () => lists[asked++] });
    choice.choose('b');
    choice.choose('c');
    const reply = { code: 200, body: records('a', 'b', 'c') };
    lists[0].next(reply);
    // The second choice has unsubscribed the first, so this reply reaches nobody and 'c' is still
    // marked as being opened.
    expect([choice.chosen(), opened]).toEqual(['c', []]);
    lists[1].next(reply);
    expect([choice.chosen(), at.home.getHomeId(), opened]).toEqual([undefined, 'c', ['/welcome']]);
  });

  it('opens it by the phone’s own list when the cloud stays silent', () => {
    at.home.setHomeList(records('a', 'b'));
    choice.choose('b');
    // Exactly the time that choose() waits for a first reply before it takes the stored list,
    // which holds 'b'.
    vi.advanceTimersByTime(5000);
    expect([at.home.getHomeId(), opened]).toEqual(['b', ['/welcome']]);
  });

  it.each<[string, () => void, string[]]>([
    ['a choice', () => choice.choose('b'), ['a', 'b']],
    ['a choice of a home that is gone', () => choice.choose('b', { readingMs: 3000 }), []],
    ['a check of a home that is gone', () => choice.check('a', { readingMs: 3000 }), ['b']],
  ])('moves nobody who has gone to another page, after %s', (_, begin, left) => {
    const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showModuleErrorToast');
    const { here } = TestBed.inject(NavigatorService);
    begin();
    // Ends the visit to the page. A choice hangs on that visit and is cancelled with it, which
    // also clears chosen(). A check goes on listening, but finds the visit closed and neither
    // tells nor leads on.
    here.unsubscribe();
    tell(...left);
    vi.runAllTimers();
    expect([choice.chosen(), at.home.getHomeId(), opened]).toEqual([undefined, 'a', []]);
    expect(notice).not.toHaveBeenCalled();
  });

  // The columns are the page shown, the homes still stored, the notice's text and the pages
  // opened. The stored lists lack the current home 'a', which is what makes renew() treat it as
  // gone.
  it.each([
    ['on the home page, and leads on', '/myHome;from=x', ['b'], 'not_in_home', ['/welcome']],
    ['at its door, and leads on', '/device/lock-video;id=x', ['b'], 'not_in_home', ['/welcome']],
    ['and leaves who is elsewhere alone', '/userCenter/feedback', ['b'], 'not_in_home', []],
    ['and that none is left', '/myHome', [], 'in_no_home', ['/welcome']],
  ])('says that the home is gone %s', (_, url, others, text, pages) => {
    const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showModuleErrorToast');
    vi.spyOn(TestBed.inject(NavigatorService), 'getCurrentUrl').mockReturnValue(url);
    at.home.setHomeList(records(...others));
    choice.renew();
    // The notice comes at once, while the welcome page has to wait until the reading time is over.
    expect([notice.mock.calls, opened]).toEqual([[['home_list', text]], []]);
    vi.runAllTimers();
    expect(opened).toEqual(pages);
  });

  it('opens a home that is newer than the kept list', () => {
    at.home.setHomeList(records('a', 'b'));
    choice.choose('b');
    // An offline reply with code 200 is a kept one, so the stored list is searched instead. It
    // knows 'b', which the reply lacks.
    list.next({ code: 200, message: 'offline', body: records('a') });
    expect(at.home.getHomeId()).toBe('b');
  });

  // The outcome depends on the home after the reading time. If the missing one is current, the
  // welcome page opens and 'a' stays set until then. If it is another and homes remain, nothing
  // opens. If none remain, the current home is cleared and the init page opens.
  it.each([
    ['starts anew when the current home is gone', 'a', ['b'], 'a', ['/welcome'], 'not_in_home'],
    ['stays when another one is gone', 'b', ['a'], 'a', [], 'not_in_home'],
    ['shows how to get a home when none is left', 'b', [], null, ['/myHome/init'], 'in_no_home'],
  ])('%s', (_, chosen, left, current, pages, text) => {
    const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showModuleErrorToast');
    choice.choose(chosen, { readingMs: 3000 });
    tell(...left);
    expect(notice).toHaveBeenCalledWith('home_list', text);
    expect(at.home.getHomeListFromStorage()).toEqual(records(...left));
    // Stops one millisecond short of the 3000 given as reading time, to pin down that the page
    // changes neither earlier nor later.
    vi.advanceTimersByTime(2999);
    expect(opened).toEqual([]);
    vi.advanceTimersByTime(1);
    expect([at.home.getHomeId(), opened]).toEqual([current, pages]);
  });

  // A null reply has no code, so the general network error is told; a refusal passes on its own
  // code, here 500.
  it.each([
    ['doesn’t answer', null, 'network_error'],
    ['refuses', { code: 500, body: null }, 500],
  ])('changes nothing when the cloud %s, and says so', (_, reply, told) => {
    const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    choice.choose('b');
    list.next(reply as never);
    // Lets any leftover timer run out, so a second notice or a late fallback to the stored list
    // would show up below.
    vi.runAllTimers();
    expect([at.home.getHomeId(), opened, notice.mock.calls]).toEqual(['a', [], [[told]]]);
  });
});
