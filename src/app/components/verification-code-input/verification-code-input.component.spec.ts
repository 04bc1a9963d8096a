/*
 * Tests the code entry against a `UserService` whose `sendCode` answers as each test wants, with a
 * toast function that only records the message. `start` puts both in place before it creates the
 * component, and sets the inputs before the first rendering. Time is faked, the clock included,
 * and `pass` counts in seconds. The mocks and the list of entered codes are shared by all tests,
 * so they are emptied before each.
 */
import type { ComponentFixture } from '@angular/core/testing';
import { TestBed } from '@angular/core/testing';
import { Subject, of, throwError } from 'rxjs';
import { CustomToastService } from '../../service/custom-toast.service';
import { UserService } from '../../service/user.service';
import { VerificationCodeInputComponent } from './verification-code-input.component';

describe('the entry of a code sent by SMS', () => {
  let fixture: ComponentFixture<VerificationCodeInputComponent>;
  let view: HTMLElement;
  const sendCode = vi.fn();
  const notice = vi.fn();
  const entered: string[] = [];

  const start = (inputs: Record<string, string>, phoneNumber = '13800138000') => {
    Object.assign(TestBed.inject(UserService), { phoneNumber, sendCode });
    TestBed.inject(CustomToastService).showToast = ({ message }) => notice(message);
    fixture = TestBed.createComponent(VerificationCodeInputComponent);
    view = fixture.nativeElement as HTMLElement;
    fixture.componentInstance.enterComplete.subscribe((code) => entered.push(code));
    set(inputs);
  };
  const set = (inputs: Record<string, string>) => {
    // Everything is set before the one rendering, so inputs that belong together arrive together.
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    fixture.detectChanges();
  };
  const pass = (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    fixture.detectChanges();
  };
  const type = (code: string) => {
    const field = view.querySelector('input')!;
    field.value = code;
    // Setting `value` from code fires no event, so the typing has to be announced by hand.
    field.dispatchEvent(new Event('input'));
    fixture.detectChanges();
  };
  const tip = () => view.querySelector('[role=status]')!.textContent!.trim();
  // Takes the button if there is one, else the last element, so the countdown and the offer to
  // resend are read alike.
  const resend = () => (view.querySelector('button') ?? view.lastElementChild)!.textContent!.trim();

  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    sendCode.mockReset().mockReturnValue(of({ code: '200' }));
    notice.mockReset();
    // Emptied in place, as the subscriptions push into this very array.
    entered.length = 0;
  });

  it('asks for a code, and for the next one a minute later', () => {
    start({ inputContent: 'verificationCode', inputTips: 'your_phone_number' });
    expect([tip(), resend()]).toEqual(['Enter verification code', '60s resend']);
    type('12');
    pass(59);
    expect(resend()).toBe('1s resend');
    expect(sendCode).toHaveBeenCalledTimes(1);
    pass(1);
    expect(resend()).toBe('Resend');
    view.querySelector('button')!.click();
    fixture.detectChanges();
    expect([view.querySelector('input')!.value, resend()]).toEqual(['', '60s resend']);
    // Two in all, one on opening and one for the click: the end of the minute sends nothing by
    // itself.
    expect(sendCode.mock.calls).toEqual([['13800138000'], ['13800138000']]);
  });

  it('counts the time that the phone has spent elsewhere', () => {
    start({ inputContent: 'verificationCode' });
    // The clock jumps without firing a timer. With the second that follows, 41 s are gone and 60 -
    // 41 = 19 are left; counting ticks alone would give 59.
    vi.setSystemTime(Date.now() + 40_000);
    pass(1);
    expect(resend()).toBe('19s resend');
  });

  it('hands on each new code once, and says what the page says about it', () => {
    start({ inputContent: 'verificationCode', inputTips: 'enter_verification_code' });
    // One digit is too few, and clearing the field doesn't make the same four digits new.
    for (const code of ['1', '1234', '', '1234']) type(code);
    expect(entered).toEqual(['1234']);
    set({ inputTips: 'verification_code_error' });
    expect(tip()).toBe('Verification code error');
    type('123');
    expect(tip()).toBe('Enter verification code');
    // Unlike above, the page has called the code wrong in between, so the same digits are handed
    // on again.
    type('1234');
    expect(entered).toEqual(['1234', '1234']);
  });

  // A refusal from the cloud starts the minute all the same; an empty answer or a failed request
  // lets the user resend at once. 601 has words of its own, while 9999 shows the message that came
  // with it.
  it.each([
    [
      of({ code: 601, message: 'slow down' }),
      'Send verification code too frequently',
      '60s resend',
    ],
    [of({ code: 9999, message: 'slow down' }), 'slow down', '60s resend'],
    [of(null), 'Network requests failure', 'Resend'],
    [throwError(() => new Error('offline')), 'Network requests failure', 'Resend'],
  ])('shows why the cloud sent none (%#)', (reply, message, next) => {
    sendCode.mockReturnValue(reply);
    start({ inputContent: 'verificationCode' });
    pass(0);
    expect(notice.mock.calls).toEqual([[message]]);
    expect(resend()).toBe(next);
  });

  it('says nothing to who has left', () => {
    // Answers only when told to, here after the component has gone. A null brings a notice in the
    // table above, so the silence is due to the leaving.
    const answer = new Subject<null>();
    sendCode.mockReturnValue(answer);
    start({ inputContent: 'verificationCode' });
    fixture.destroy();
    answer.next(null);
    expect(notice).not.toHaveBeenCalled();
  });

  // Without a number the countdown still runs, from 60 to 59 after a second; without its step it
  // stands at 60.
  it.each([
    [
      'a phone number',
      { inputContent: 'verificationCode' },
      '',
      'Enter verification code',
      '59s resend',
    ],
    ['its step', {}, '13800138000', 'Your phone number', '60s resend'],
  ])('sends nothing without %s', (_, inputs, phoneNumber, said, left) => {
    start(inputs, phoneNumber);
    pass(1);
    expect(sendCode).not.toHaveBeenCalled();
    expect([tip(), resend()]).toEqual([said, left]);
  });
});
