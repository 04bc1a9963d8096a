import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { TestHome } from '../../../test-home';
import { GlobalService } from '../../service/helper/global.service';
import type { HomeRecord } from '../../service/model/home';
import type { Result } from '../../service/model/result';
import { HeaderBarComponent } from './header-bar.component';

describe('the bar over the home page', () => {
  let at: TestHome;
  let fixture: ComponentFixture<HeaderBarComponent>;
  let homes: Subject<Result>;
  let asked: number;

  const record = (more: Partial<HomeRecord> = {}) =>
    ({ homeId: at.sim.homeId, homeName: 'Villa', isOwner: true, ...more }) as HomeRecord;
  const hand = async (...list: HomeRecord[]) => {
    fixture.componentRef.setInput('homeId', at.sim.homeId);
    fixture.componentRef.setInput('homeList', list);
    await fixture.whenStable();
  };
  const name = () => (fixture.nativeElement as HTMLElement).querySelector('h1')?.textContent.trim();
  const buttons = () =>
    [...(fixture.nativeElement as HTMLElement).querySelectorAll('.sr-only')].map((button) =>
      button.textContent.trim(),
    );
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
    asked = 0;
    at.cloud['getHomeList'] = () => {
      asked++;
      return (homes = new Subject());
    };
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    fixture = TestBed.createComponent(HeaderBarComponent);
    fixture.autoDetectChanges();
  });
  afterEach(() => fixture.destroy());

  it('asks about the home for each new list, and follows what the cloud knows of it', async () => {
    await hand(record());
    await hand(record());
    expect([asked, name()]).toEqual([2, 'Villa']);
    homes.next({ code: 200, body: [record({ isEngMode: true })] });
    await fixture.whenStable();
    expect(name()).toBe('Villa(Unfinished)');
  });

  it.each([
    ['an owner', {}, true],
    ['a member', { isOwner: false }, false],
    ['an installer', { isEngMode: true }, false],
  ])('lets %s invite, or not', async (_, more, canInvite) => {
    at.home.setHomeInfo(record(more));
    await hand(record(more));
    const entries = (await menu()).map((entry) => entry.textContent.trim());
    expect(entries).toHaveLength(canInvite ? 5 : 4);
    expect(entries.includes('Add Member')).toBe(canInvite);
  });

  it('says whether the home is armed, and hides what needs the internet without it', async () => {
    await hand(record());
    expect(buttons()).toContain('Security: Disarmed');
    at.sim.arm(1);
    await vi.waitFor(() => expect(buttons()).toContain('Security: Your home is under armed'));
    TestBed.inject(GlobalService).setNetworkAvailable(false);
    await fixture.whenStable();
    expect(buttons()).toEqual(['My Account', 'Refresh']);
  });
});
