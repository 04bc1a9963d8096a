/*
 * Tests the pages for homes and members through their rendered elements, against a `TestHome`
 * whose cloud methods are replaced test by test. Before each test the clock becomes a fake one,
 * notices are caught in `notice`, dialogs are confirmed at once and root navigation is noted in
 * `went`. The cloud methods read variables of the test, so a write in one shows up in the next
 * list. Nothing that waits for a timer happens until the test moves the clock.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { NEVER, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { QrCodeComponent } from '../../components/qr-code/qr-code.component';
import { type AlertButton, CustomToastService } from '../../service/custom-toast.service';
import { Ownership } from '../../service/home/ownership';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { StorageService } from '../../service/storage.service';
import { UserInfoService } from '../../service/user/user-info.service';
import type { VisitedPage } from '../share/visited-page';
import { InviteMemberComponent } from './invite-member/invite-member.component';
import { ManagePage } from './main/manage.page';
import { MemberComponent } from './member/member.component';
import { TransferComponent } from './transfer/transfer.component';

let at: TestHome;
let fixture: ComponentFixture<VisitedPage>;
/** The last notice. */
let notice: string | undefined;
let went: string[];

beforeEach(() => {
  vi.useFakeTimers();
  notice = undefined;
  went = [];
  at = new TestHome();
  const toast = TestBed.inject(CustomToastService);
  // Errors and messages share one variable and become strings, so the code 2011 is compared as
  // '2011'.
  toast.showErrorToast = toast.showMessageToast = (code) => void (notice = `${code}`);
  toast.showSuccessMessageToast = (code) => void (notice = `${code}`);
  // Runs the first button's handler straight away, so a click on a member's button counts as asked
  // and confirmed.
  toast.showAlertDialog = (_, __, yes?: AlertButton) => yes?.handler?.();
  TestBed.inject(NavigatorService).navigateRoot = (path) => void went.push(path);
});
afterEach(() => vi.useRealTimers());

/**
 * Runs the timers that are due, then renders. With 0 ms it just lets through what is already
 * waiting.
 */
function pass(ms = 0): void {
  vi.advanceTimersByTime(ms);
  fixture.detectChanges();
}
/**
 * The entry hook belongs to Ionic's life cycle and Angular doesn't call it, so it is called by
 * hand here.
 */
function open(page: Type<VisitedPage>): void {
  fixture = createPage(page);
  fixture.detectChanges();
  fixture.componentInstance.ionViewWillEnter();
  pass();
}

describe('an invitation', () => {
  const shown = () =>
    fixture.debugElement.query(By.directive(QrCodeComponent)).componentInstance.text();

  it('is renewed before it ends, also through a sleep, and rests when its page is left', () => {
    let asked = 0;
    at.cloud['getHomeQrcode'] = () => at.reply(() => ({ qrCode: `code ${++asked}` }));
    open(InviteMemberComponent);
    // One millisecond short of 295,000, so the first code must still be there. The next `pass(1)`
    // reaches the limit.
    pass(294_999);
    expect(shown()).toBe('code 1');
    pass(1);
    expect(shown()).toBe('code 2');
    // Moves the date without running a timer, as when a phone sleeps. One more second of timers
    // must then be enough to notice that the code is too old.
    vi.setSystemTime(Date.now() + 600_000);
    pass(1000);
    expect(shown()).toBe('code 3');
    fixture.componentInstance.ionViewWillLeave();
    pass(600_000);
    // Ten minutes after leaving, the count still stands at 3, so the renewal has stopped.
    expect(asked).toBe(3);
  });

  it('shows no code that has ended, and gets another when asked to', () => {
    at.cloud['getHomeQrcode'] = () => at.reply(() => ({ qrCode: 'code' }));
    open(InviteMemberComponent);
    // From here on the renewal gets no answer, so at 295,000 ms the old code must vanish and not
    // stay in sight.
    at.cloud['getHomeQrcode'] = () => of(null);
    pass(295_000);
    expect([shown(), notice]).toEqual(['', 'network_error']);
    at.cloud['getHomeQrcode'] = () => at.reply(() => ({ qrCode: 'next' }));
    [...document.querySelectorAll('button')]
      .find((it) => it.textContent.includes('Retry'))!
      .click();
    pass();
    expect(shown()).toBe('next');
  });
});

it.each([
  ['Delete Cleo', { names: ['Anna', 'Ben'], owner: 'Anna', notice: 'remove' }],
  ['Transfer To Cleo', { names: ['Anna', 'Ben', 'Cleo'], owner: 'Cleo', notice: 'transfer' }],
])('means the picked one of two members: %s', async (button, outcome) => {
  let [names, owner] = [['Anna', 'Ben', 'Cleo'], 'Anna'];
  // Makes Anna the user, which leaves Ben and Cleo as the two others to pick from.
  TestBed.inject(StorageService).setLocalStorageItem('userId', 'Anna');
  at.home.setHomeInfo({ homeId: at.sim.homeId, isOwner: true });
  at.cloud['getMemberList'] = () =>
    at.reply(() => names.map((it) => ({ memberId: it, memberName: it, homeOwner: it === owner })));
  // Changes the variable that `getMemberList` reads, so the look after the request can see the new
  // owner.
  at.cloud['setHomeOwner'] = (_: string, memberId: string) =>
    at.reply(() => void (owner = memberId));
  at.cloud['deleteMember'] = (_: string, memberId: string) =>
    at.reply(() => void (names = names.filter((it) => it !== memberId)));
  open(MemberComponent);
  const buttons = [...document.querySelectorAll<HTMLElement>('button')];
  // The button's text names the member, so a handler bound to the wrong row would hit Ben and fail
  // the comparison.
  buttons.find((it) => it.textContent.includes(button))!.click();
  // The async form lets promises settle between the timers, which the chain of request, look and
  // notice needs.
  await vi.advanceTimersByTimeAsync(5000);
  expect({ names, owner, notice }).toEqual(outcome);
});

it('says once that the members could not be read, and asks for them again', () => {
  TestBed.inject(StorageService).setLocalStorageItem('userId', 'Anna');
  at.cloud['getMemberList'] = () => of(null);
  open(MemberComponent);
  // `notice` must stay undefined: the empty page carries the message itself, and a toast would say
  // it twice.
  expect([notice, document.querySelector('[role=alert]')?.textContent]).toEqual([
    undefined,
    'Network request failure',
  ]);
  at.cloud['getMemberList'] = () => at.reply(() => [{ memberId: 'Anna', memberName: 'Anna' }]);
  document.querySelector<HTMLElement>('.empty button')!.click();
  pass();
  expect(document.querySelector('.me b')?.textContent).toBe('Anna');
});

it.each([
  ['nothing is read', false, undefined, [undefined, undefined]],
  ['all is read', true, '', ['3', 'Not Set']],
  ['the home has its place', true, '330106', ['3', 'Zhejiang·Hangzhou·Xihu']],
])('the home’s settings, when %s', (_, isRead, homeAreaCode, expected) => {
  const { homeId } = at.sim;
  const place = { homeProvince: 'Zhejiang', homeCity: 'Hangzhou', homeDistrict: 'Xihu' };
  const home = { homeId, homeName: 'Villa', isOwner: true, homeAreaCode, ...place };
  at.home.setHomeInfo({ homeId, isOwner: true });
  // `NEVER` doesn't answer at all, which stands for a page that is still waiting. Both fields are
  // then undefined, not "0" or "Not Set".
  at.cloud['getHomeList'] = () => (isRead ? at.reply(() => [home]) : NEVER);
  // Only the length of the list matters here, so three empty records give "3".
  at.cloud['getMemberList'] = () => (isRead ? at.reply(() => [{}, {}, {}]) : NEVER);
  open(ManagePage);
  // Takes the first child node only, so other content of the element stays out of the comparison.
  const number = document.querySelector('.count')?.firstChild;
  const address = document.querySelector('app-place-name');
  expect([number?.textContent, address?.textContent.trim()]).toEqual(expected);
});

it('says that the heirs could not be read, and asks for them again', () => {
  at.cloud['getMemberList'] = () => of(null);
  open(TransferComponent);
  at.cloud['getMemberList'] = () => at.reply(() => [{ memberId: 'Ben', memberName: 'Ben' }]);
  document.querySelector<HTMLElement>('.empty button')!.click();
  pass();
  expect(document.querySelector('.person b')?.textContent).toBe('Ben');
  // The message has to go away once the second read succeeds.
  expect(document.querySelector('.empty')).toBeNull();
});

describe('an owner who hands his home over and stays', () => {
  it.each([
    [200, { notice: 'transfer', isOwner: false, heirs: ['Anna', 'Ben'], went: ['/welcome'] }],
    [400, { notice: '2011', isOwner: true, heirs: ['Ben'], went: [] }],
  ])('is answered with %i', async (code, outcome) => {
    const { home, cloud, sim } = at;
    let owner = 'Anna';
    const members = ['Anna', 'Ben', 'Cleo'];
    home.setHomeInfo({ homeId: sim.homeId, isOwner: true });
    cloud['getMemberList'] = () =>
      at.reply(() =>
        members.map((it) => ({ memberId: it, memberName: it, homeOwner: it === owner })),
      );
    cloud['setHomeOwner'] = (_: string, memberId: string) => {
      // With 200 the owner really changes. With 400 the last member, Cleo, disappears from the
      // next list.
      if (code === 200) owner = memberId;
      // The cloud refuses a heir who has left.
      else members.pop();
      return of({ code, body: undefined });
    };
    // Stands in just to show, at the end, that handing the home over doesn't also leave it.
    cloud['exitHome'] = vi.fn();
    open(TransferComponent);
    const buttons = () => [...document.querySelectorAll<HTMLElement>('.person')];
    const heirs = () => buttons().map((it) => it.querySelector('b')?.textContent);
    expect(heirs()).toEqual(['Ben', 'Cleo']);
    // Picks the last heir, Cleo, who is also the one that `members.pop()` takes away in the
    // refused case.
    buttons().at(-1)!.click();
    await vi.advanceTimersByTimeAsync(2000);
    pass();
    // After 200 Cleo owns the home, so the heirs are Anna and Ben and the way leads to the welcome
    // page. After 400 Anna still owns it, only Ben is left to pick, and the page stays.
    expect({ notice, isOwner: home.isHomeOwner(), heirs: heirs(), went }).toEqual(outcome);
    expect(home.getHomeId()).toBe(sim.homeId);
    expect(cloud['exitHome']).not.toHaveBeenCalled();
  });
});

it('refuses who has just got the home once, and not again', () => {
  const { home, cloud, sim } = at;
  // The phone still believes that Ben isn't the owner, while the cloud's list says he is.
  home.setHomeInfo({ homeId: sim.homeId, isOwner: false });
  TestBed.inject(UserInfoService).getUserId = () => 'Ben';
  cloud['getMemberList'] = () =>
    at.reply(() => [{ memberId: 'Ben', memberName: 'Ben', homeOwner: true }]);
  const ownership = TestBed.inject(Ownership);
  // The first question is answered from what the phone knows. In the second that follows, the list
  // can be read, so the next answer is true.
  const answers = [1, 2].map(() => {
    const isOwner = ownership.isOwner();
    vi.advanceTimersByTime(1000);
    return isOwner;
  });
  expect(answers).toEqual([false, true]);
});

it('shows no longer who has left, once the cloud refuses him the home', async () => {
  let members = ['Anna', 'Ben', 'Cleo'];
  TestBed.inject(UserInfoService).getUserId = () => 'Anna';
  at.home.setHomeInfo({ homeId: at.sim.homeId, isOwner: true });
  at.cloud['getMemberList'] = () =>
    at.reply(() => members.map((it) => ({ memberId: it, memberName: it })));
  at.cloud['setHomeOwner'] = () => {
    // The member is gone before the refusal arrives, so only another read of the list can show it.
    members = ['Anna', 'Ben'];
    return of({ code: 400, body: undefined });
  };
  open(MemberComponent);
  const others = () => document.querySelectorAll<HTMLElement>('.person:not(.me)');
  // The second of the others is Cleo, and the first button hands the home over.
  others()[1].querySelector('button')!.click();
  await vi.advanceTimersByTimeAsync(1000);
  pass();
  // Checks both halves: the refusal is still the last notice, and the list has been read again,
  // with only Ben beside Anna.
  expect([notice, others().length]).toEqual(['2011', 1]);
});

// The number is the place of the button within a member's row: 0 hands over, 1 removes.
it.each([
  ['hands the home over', 0, { notice: 'transfer', isOwner: false, members: ['Anna', 'Ben'] }],
  ['removes a member', 1, { notice: 'remove', isOwner: true, members: ['Anna'] }],
])('%s from the list of members, also when only the answer is lost', async (_, button, outcome) => {
  const { home, cloud, sim } = at;
  let [owner, members] = ['Anna', ['Anna', 'Ben']];
  home.setHomeInfo({ homeId: sim.homeId, isOwner: true });
  cloud['getMemberList'] = () =>
    at.reply(() =>
      members.map((it) => ({ memberId: it, memberName: it, homeOwner: it === owner })),
    );
  // The cloud does the work and then gives null, as if the answer got lost on its way. The page
  // has to learn of the success from the list.
  cloud['setHomeOwner'] = (__: string, heir: string) => {
    owner = heir;
    return of(null);
  };
  cloud['deleteMember'] = () => {
    members = ['Anna'];
    return of(null);
  };
  TestBed.inject(UserInfoService).getUserId = () => 'Anna';
  open(MemberComponent);
  const others = () => document.querySelectorAll<HTMLElement>('.person:not(.me)');
  others()[0].querySelectorAll('button').item(button).click();
  await vi.advanceTimersByTimeAsync(5000);
  pass();
  expect({ notice, isOwner: home.isHomeOwner(), members }).toEqual(outcome);
  // One less than the members, because the user himself isn't among the others.
  expect(others()).toHaveLength(members.length - 1);
});
