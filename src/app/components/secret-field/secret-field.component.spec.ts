/*
 * Runs two secret fields on one page against the real KeyboardInput, with no keyboard drawn: the
 * tests type by calling the service, and its answers come back to the fields over the event bus.
 * Each test builds its own page with open(), then checks the bound values and the order in which
 * the fields report that they were left.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KeyboardInput } from '../secure-keyboard/keyboard-input';
import { SecretFieldComponent } from './secret-field.component';

@Component({
  template: `
    <app-secret-field
      tip="login.old_password"
      [fault]="fault()"
      [(value)]="old"
      (leave)="left.push('old')"
    />
    <app-secret-field
      tip="login.set_new_password"
      [(value)]="fresh"
      (leave)="left.push('fresh')"
      (enter)="left.push('return')"
    />
  `,
  imports: [SecretFieldComponent],
})
class PasswordsPage {
  readonly fault = signal('');
  old = 'abcd';
  fresh = '';
  /**
   * Both fields write into this one list, so it also shows the order of events between them.
   */
  left: string[] = [];
}

describe('a secret field', () => {
  function open() {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const keyboard = TestBed.inject(KeyboardInput);
    const fixture = TestBed.createComponent(PasswordsPage);
    const view = fixture.nativeElement as HTMLElement;
    // Focus works only on elements in the document, and the field listens for pointerdown there.
    document.body.append(view);
    fixture.autoDetectChanges();
    const [old, fresh] = view.querySelectorAll('input');
    return { keyboard, page: fixture.componentInstance, view, old, fresh };
  }

  it('takes what is typed only while it has the keyboard', () => {
    const { keyboard, page, old, fresh } = open();
    old.focus();
    keyboard.type('e');
    fresh.focus();
    keyboard.type('x');
    // The second field opens the keyboard with its own empty value, so the x doesn't land behind
    // abcde.
    expect(page).toMatchObject({ old: 'abcde', fresh: 'x', left: ['old'] });
    keyboard.enter();
    expect(page.left).toEqual(['old', 'fresh', 'return']);
    expect(keyboard.visible()).toBe(false);
  });

  it('goes on typing where a tap into the readable text has put the cursor', async () => {
    const { keyboard, page, view, old } = open();
    // While the text is hidden, a click ignores this selection; the position stays -1 and the 1
    // goes to the end.
    old.setSelectionRange(2, 2);
    old.click();
    keyboard.type('1');
    expect(page.old).toBe('abcd1');

    view.querySelector('button')?.click();
    await Promise.resolve();
    old.setSelectionRange(2, 2);
    old.click();
    keyboard.type('2');
    // Now readable, abcd1 is split at 2 into ab and cd1, and the 2 goes between.
    expect(page.old).toBe('ab2cd1');
  });

  it('gives the keyboard back when something else is touched', () => {
    const { keyboard, page, view, old } = open();
    old.focus();
    // The page's root is neither inside a field nor part of the keyboard, so the field blurs
    // itself.
    view.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    expect(keyboard.visible()).toBe(false);
    expect(page.left).toEqual(['old']);
  });

  it('keeps its name while it says what is wrong', async () => {
    const { page, old } = open();
    const said = (attribute: string) =>
      document.getElementById(old.getAttribute(attribute) ?? '')?.textContent;
    const name = said('aria-labelledby');
    page.fault.set('login.minimum_length');
    await Promise.resolve();
    TestBed.tick();
    expect(said('aria-labelledby')).toBe(name);
    expect(said('aria-describedby')).toBeTruthy();
    expect(said('aria-describedby')).not.toBe(name);
    expect(old.ariaInvalid ?? old.getAttribute('aria-invalid')).toBe('true');
  });
});
