/*
 * Tests the page that makes a home against a simulated household, with fake timers. Messages and
 * navigation are replaced by functions that write into one list, so their order can be checked
 * along with the homes that exist in the end. Each test starts with the name Cabin typed in and
 * not yet saved.
 */
import type { ComponentFixture } from '@angular/core/testing';
import { TestBed } from '@angular/core/testing';
import { TestHousehold } from '../../../../test-cloud-calls';
import { createPage } from '../../../../test-page';
import { type AlertButton, CustomToastService } from '../../../service/custom-toast.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { CreateHomeComponent } from './create-home.component';

describe('a new home', () => {
  let at: TestHousehold;
  let fixture: ComponentFixture<CreateHomeComponent>;
  /** What the user was told, and where the app went. */
  let told: unknown[];
  let answers: AlertButton[];

  // Renders, lets timers and promises run, then renders what they changed. With 0 ms it still
  // settles pending promises.
  const pass = async (ms = 0) => {
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  const find = <T extends HTMLElement>(selector: string) =>
    (fixture.nativeElement as HTMLElement).querySelector<T>(selector)!;

  beforeEach(async () => {
    vi.useFakeTimers();
    [told, answers] = [[], []];
    at = new TestHousehold();
    at.open();
    const tell = (word: unknown) => void told.push(word);
    Object.assign(TestBed.inject(CustomToastService), {
      showErrorToast: tell,
      showSuccessMessageToast: tell,
      // Keeps the buttons instead of showing them, so a test can press one later.
      showAlertDialog: (header: string, _: string, ...buttons: AlertButton[]) => {
        tell(header);
        answers = buttons;
      },
    });
    Object.assign(TestBed.inject(NavigatorService), { navigateBack: tell, navigateRoot: tell });
    fixture = createPage(CreateHomeComponent);
    fixture.componentInstance.ionViewWillEnter();
    await pass();
    // Typing needs the input event; setting the value alone would not reach the page.
    const field = find<HTMLInputElement>('input');
    field.value = 'Cabin';
    field.dispatchEvent(new Event('input'));
    await pass();
  });

  it.each([
    ['leads on', () => undefined, '/myHome/init'],
    ['leads nobody on who has gone back', () => fixture.componentInstance.onBack(), '/manage'],
  ])('%s', async (_, happens, place) => {
    find('button.button').click();
    await pass(1_000);
    happens();
    // The replaced navigator leaves no page, so the leave hook is called by hand once the way back
    // was taken.
    if (told.includes('/manage')) fixture.componentInstance.ionViewWillLeave();
    // Outlasts the pause before the page leads on, which proves that nothing more comes after
    // going back.
    await pass(10_000);
    expect([told, at.homes()]).toEqual([
      ['create_home', place],
      ['Maple Street', 'Cabin'],
    ]);
  });

  it('is asked for before its name is thrown away', async () => {
    fixture.componentInstance.onBack();
    expect(told).toEqual(['alert.unsave_change']);
    answers[0].handler!();
    await pass(1_000);
    expect(told.at(-1)).toBe('create_home');
  });
});
