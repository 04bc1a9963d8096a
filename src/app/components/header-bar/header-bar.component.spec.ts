/*
 * Runs the header bar against a simulated home, whose cloud answers can be replaced one by one,
 * and reads the result from the rendered page. The helpers hand in home records, read the title
 * and the hidden button labels, and open the menu for adding. Each test changes the simulation or
 * the services first, waits until the fixture is stable and then looks at the DOM.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { CustomToastService } from '../../service/custom-toast.service';
import { GlobalService } from '../../service/helper/global.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { HOME_MODEL } from '../../service/home/home-model.token';
import { IntelligentService } from '../../service/intelligent.service';
import type { HomeRecord } from '../../service/model/home';
import type { Result } from '../../service/model/result';
import { securityConfig } from '../../service/model/security';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { HomeGuard } from '../../service/security/home-guard';
import { HeaderBarComponent } from './header-bar.component';

describe('the bar over the home page', () => {
  let at: TestHome;
  let fixture: ComponentFixture<HeaderBarComponent>;

  // The id is that of the simulated home, so a record matches the home that is open. Each test
  // overrides just the fields it is about.
  const record = (more: Partial<HomeRecord> = {}) =>
    ({ homeId: at.sim.homeId, homeName: 'Villa', isOwner: true, ...more }) as HomeRecord;
  const hand = async (...list: HomeRecord[]) => {
    at.home.setHomeList(list);
    await fixture.whenStable();
  };
  const name = () => (fixture.nativeElement as HTMLElement).querySelector('h1')?.textContent.trim();
  const buttons = () =>
    [...(fixture.nativeElement as HTMLElement).querySelectorAll('.sr-only')].map((button) =>
      button.textContent.trim(),
    );
  // The home's name can be a dropdown with a trigger too, so the last trigger is taken for the
  // menu that adds things. Its entries are searched in the whole document, not just inside the
  // component.
  const menu = async () => {
    const triggers = (fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(
      '.trigger',
    );
    triggers[triggers.length - 1].click();
    await fixture.whenStable();
    return [...document.querySelectorAll<HTMLElement>('[role=menuitem]')];
  };

  beforeEach(async () => {
    at = new TestHome().open();
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    fixture = TestBed.createComponent(HeaderBarComponent);
    // With automatic detection, `whenStable()` is enough to see a change; no test has to call
    // `detectChanges()`.
    fixture.autoDetectChanges();
  });
  afterEach(() => fixture.destroy());

  it('follows what is known of the home', async () => {
    await hand(record());
    expect(name()).toBe('Villa');
    await hand(record({ isEngMode: true }));
    expect(name()).toBe('Villa(Unfinished)');
  });

  // The menu has five entries, and "Add Member" is dropped unless the user owns the home and it
  // isn't in engineering mode. The installer is an owner here, so that case fails on `isEngMode`
  // alone.
  it.each([
    ['an owner', {}, true],
    ['a member', { isOwner: false }, false],
    ['an installer', { isEngMode: true }, false],
  ])('lets %s invite, or not', async (_, more, canInvite) => {
    await hand(record());
    at.home.setHomeInfo(record(more));
    await hand(record(more));
    const entries = (await menu()).map((entry) => entry.textContent.trim());
    expect(entries).toHaveLength(canInvite ? 5 : 4);
    expect(entries.includes('Add Member')).toBe(canInvite);
  });

  // The columns are the rooms that the cloud has, then the expected calls of `navigateForward` and
  // of `showAlertDialog`. 14 changes nothing in the simulation, 0 empties its rooms, and null
  // makes the cloud's answer itself null.
  it.each([
    ['goes on in a home whose rooms are still on their way', 14, 1, 0],
    ['offers the first room to a home without any', 0, 0, 1],
    ['says nothing of the rooms when nobody can tell', null, 0, 0],
  ])('%s', async (_, rooms, pages, offers) => {
    await hand(record());
    const model = TestBed.inject(HOME_MODEL);
    // Emptying the rooms and forgetting that they were told makes the app ask the cloud, instead
    // of deciding by what it already holds.
    model.rooms = [];
    model.toldRooms.forget();
    if (rooms === null) at.cloud['getRooms'] = () => of(null);
    if (rooms === 0) at.sim.rooms.length = 0;
    const go = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward').mockReturnValue();
    const offer = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockReturnValue();
    // Entry 1 is "add device", the second of the menu. Both spies replace the real calls, so no
    // page is opened and no dialog is shown.
    (await menu())[1].click();
    await fixture.whenStable();
    expect([go.mock.calls.length, offer.mock.calls.length]).toEqual([pages, offers]);
  });

  it('shows that the cloud is being asked how the home is, whoever asks', async () => {
    const isBusy = async () => {
      await fixture.whenStable();
      return !!(fixture.nativeElement as HTMLElement).querySelector('[aria-busy]');
    };
    // A subject keeps the answer pending until the test sends it, so the busy state can be seen in
    // between.
    const answer = new Subject<Result>();
    at.cloud['getAllShadow'] = () => answer;
    expect(await isBusy()).toBe(false);
    at.updates.getThingShadowByHttp();
    expect(await isBusy()).toBe(true);
    // A failed answer has to end the busy state as well.
    answer.next({ code: 500, body: undefined });
    expect(await isBusy()).toBe(false);
  });

  it('shows after a refresh how another phone has named a scene', async () => {
    const scenes = TestBed.inject(IntelligentService);
    const names = () => scenes.getSceneList().map(({ name }) => name);
    scenes.getSceneListFromCloud(at.sim.homeId);
    expect(names()).toContain('Dinner');
    // Renamed in the simulation only, behind the app's back; the app still has "Dinner" until it
    // asks again.
    at.sim.scenes.find(({ sceneName }) => sceneName === 'Dinner')!.sceneName = 'Supper';
    // Without a successful reconnect, `refreshData` returns before it asks for the scenes.
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'reconnect').mockResolvedValue(true);
    await fixture.componentInstance.refreshData();
    expect(names()).toContain('Supper');
  });

  it('says whether the home is armed, and hides what needs the internet without it', async () => {
    await hand(record());
    // Until the guard has asked, the mark is worded as last known, even though a state is already
    // there.
    expect(buttons()).toContain('Security: Last known: disarmed');
    at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
    TestBed.inject(HomeGuard).ask();
    await vi.waitFor(() => expect(buttons()).toContain('Security: Disarmed'));
    at.sim.arm(1);
    await vi.waitFor(() => expect(buttons()).toContain('Security: Your home is under armed'));
    TestBed.inject(GlobalService).setNetworkAvailable(false);
    await fixture.whenStable();
    expect(buttons()).toEqual(['My Account', 'Refresh']);
  });
});
