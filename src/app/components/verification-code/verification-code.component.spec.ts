/*
 * Drives the four-digit and the six-digit field through their real templates. `create` renders one
 * of them, records what `inputChange` emits and returns helpers: `enter` fills the field as typing
 * would, and `shown` reads the boxes back. The tests compare what was sent with what is drawn,
 * since a code can stand in the boxes without being sent again.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { VerificationCodeSixComponent } from '../verification-code-six/verification-code-six.component';
import { VerificationCodeComponent } from './verification-code.component';

describe('code boxes', () => {
  const create = (kind: Type<VerificationCodeComponent | VerificationCodeSixComponent>) => {
    const fixture = TestBed.createComponent(kind);
    const sent: string[] = [];
    fixture.componentInstance.inputChange.subscribe((code) => sent.push(code));
    fixture.detectChanges();
    const view = fixture.nativeElement as HTMLElement;
    const field = view.querySelector('input')!;
    return {
      fixture,
      sent,
      field,
      enter: (text: string) => {
        field.value = text;
        field.dispatchEvent(new Event('input'));
        fixture.detectChanges();
      },
      /** What the boxes show, the current one in brackets. */
      shown: () =>
        [...view.querySelectorAll('span')]
          .map((box) => {
            const text = box.textContent || '_';
            return box.classList.contains('current') ? `[${text}]` : text;
          })
          .join(''),
    };
  };

  it.each([
    ['each change', '1 12 123 1234 123 1234', '1 12 123 1234 123 1234', '1234'],
    ['no complete code twice in a row', '1234 - 1234', '1234 -', '1234'],
    ['digits only, however they come', 'a 1 1x 12-34-56', '1 1234', '1234'],
  ])('of four digits send %s', (_, typed, sent, shown) => {
    const code = create(VerificationCodeComponent);
    // A lone "-" means an emptied field, as the list is split at spaces; the dashes in "12-34-56"
    // reach the component.
    for (const text of typed.split(' ')) code.enter(text.replace(/^-$/, ''));
    // In the second row the emptying is sent but leaves 1234 remembered, so the next 1234 is held
    // back. In the first row 123 takes its place, and 1234 goes out again.
    expect(code.sent.map((text) => text || '-').join(' ')).toBe(sent);
    expect([code.shown(), code.field.value]).toEqual([shown, shown]);
  });

  it.each([
    ['your code: 56-78', '5678'],
    ['56', '1234'],
  ])('that are full take "%s" from the clipboard as %s', (text, shown) => {
    const code = create(VerificationCodeComponent);
    code.enter('1234');
    const paste = new Event('paste', { cancelable: true });
    // A plain `Event` carries no clipboard, so one is attached before the dispatch.
    Object.assign(paste, { clipboardData: { getData: () => text } });
    code.field.dispatchEvent(paste);
    code.fixture.detectChanges();
    expect([code.shown(), code.sent.at(-1)]).toEqual([shown, shown]);
  });

  it.each([
    ['a slip', 100, '1234'],
    ['the first of a new code', 5000, '5[_]__'],
  ])('that are full take a further digit for %s', (_, ms, shown) => {
    vi.useFakeTimers();
    const code = create(VerificationCodeComponent);
    code.enter('1234');
    // This moves `Date.now()` as well: after 100 ms the 5 is within the 700 ms of a slip and is
    // cut off, after 5000 ms it starts a new code.
    vi.advanceTimersByTime(ms);
    code.enter('12345');
    vi.useRealTimers();
    expect(code.shown()).toBe(shown);
  });

  it('of six digits send no code twice in a row', () => {
    const code = create(VerificationCodeSixComponent);
    expect(code.shown()).toBe('[_]_____');
    for (const text of ['1', '', '1', '12']) code.enter(text);
    expect(code.sent).toEqual(['1', '', '12']);
    expect(code.shown()).toBe('12[_]___');
  });

  it('hide a secret from onlookers and from the screen reader', () => {
    const code = create(VerificationCodeComponent);
    code.fixture.componentRef.setInput('showPassword', false);
    code.enter('12');
    expect([code.shown(), code.field.type]).toEqual(['**[_]_', 'password']);
    // The stars are only drawn; the page still gets the digits.
    expect(code.sent).toEqual(['12']);
  });
});
