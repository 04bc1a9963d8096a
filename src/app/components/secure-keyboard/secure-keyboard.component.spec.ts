/*
 * Tests the drawn keyboard from both of its ends: opens it over the event bus, as a page does,
 * presses its buttons or sends key events, and compares what the bus then reports. The list of
 * what was heard holds each change with a bar at the caret, and the return key as its own entry.
 * Opening publishes a change too, so the first entry is the text as it was shown, before any key.
 */
import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../../service/event/event-bus.service';
import { SecureKeyboardComponent } from './secure-keyboard.component';

describe('the secure keyboard', () => {
  let bus: EventBusService;
  let view: HTMLElement;
  let heard: string[];
  let draw: () => void;

  beforeEach(() => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const fixture = TestBed.createComponent(SecureKeyboardComponent);
    view = fixture.nativeElement as HTMLElement;
    draw = () => fixture.detectChanges();
    bus = TestBed.inject(EventBusService);
    heard = [];
    bus.subscribe('keyboard_value_change', ({ value, slice }) => {
      expect(slice.join('')).toBe(value);
      heard.push(slice.join('|'));
    });
    bus.subscribe('keyboard_enter_press', (pressed) => heard.push(`enter ${pressed}`));
  });

  const show = (value?: string, position?: number) => {
    bus.publish('keyboard_event', { action: 'show', message: { value, position } });
    draw();
  };
  const key = (label: string) =>
    [...view.querySelectorAll('button')].find((button) => button.textContent?.trim() === label);
  // Draws after each key, because the next label may exist only in the layout that this one
  // switches to. The pointerup stops a held backspace before it repeats.
  const press = (labels: string) => {
    for (const label of labels.split(' ')) {
      key(label)!.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
      document.dispatchEvent(new MouseEvent('pointerup'));
      draw();
    }
  };

  // A caret at 7 or -1 lies outside abc and moves to its end. Backspace at 0 reports the unchanged
  // text. With 25 characters the first b is dropped; only after an erase to 24 does the second one
  // fit. Shift stays on until it is pressed again, and single braces are typed as characters.
  it.each([
    ['abcd', 2, 'x ⌫', ['ab|cd', 'abx|cd', 'ab|cd']],
    ['abc', 3, 'd', ['abc|', 'abcd|']],
    ['abc', 7, 'd', ['abc|', 'abcd|']],
    ['abc', -1, 'd', ['abc|', 'abcd|']],
    ['abc', 0, '⌫ d', ['|abc', '|abc', 'd|abc']],
    [
      'a'.repeat(25),
      25,
      'b ⌫ b',
      [25, 25, 24, 25].map((n) => `${'a'.repeat(n)}|`).with(3, `${'a'.repeat(24)}b|`),
    ],
    ['', 0, '⇧ Q W ⇧ e return', ['|', 'Q|', 'QW|', 'QWe|', 'enter true']],
    ['', 0, '123 " #+= { } 123 ABC q', ['|', '"|', '"{|', '"{}|', '"{}q|']],
  ])('edits "%s" at %i with %s', (value, position, keys, expected) => {
    show(value, position);
    press(keys);
    expect(heard).toEqual(expected);
  });

  it('takes blanks and up to 63 characters for the password of a Wi-Fi only', () => {
    const type = (message: object, keys: number) => {
      bus.publish('keyboard_event', { action: 'show', message });
      draw();
      // A click from code has a detail of 0, so it counts as a press without a finger.
      for (let left = keys; left; left--) view.querySelector<HTMLElement>('.space')!.click();
      press('a');
      return heard.at(-1);
    };
    expect(type({ value: 'our', isWifiKey: true }, 1)).toBe('our a|');
    // 61 characters and two blanks make 63, so the third blank and the a are dropped.
    expect(type({ value: 'b'.repeat(61), isWifiKey: true }, 3)).toBe(`${'b'.repeat(61)}  |`);
    expect(type({ value: 'our' }, 1)).toBe('oura|');
  });

  it('forgets the text when it is sent away, and keeps its layout', () => {
    show('secret');
    press('123');
    bus.publish('keyboard_event', { action: 'hide' });
    draw();
    expect(view.querySelector('button')).toBeNull();
    show();
    press('7');
    // The second opening starts empty, yet finds the 7 without switching to the numbers again.
    expect(heard).toEqual(['secret|', '|', '7|']);
  });

  it('is pressed by a screen reader too, and types no key twice after a finger', () => {
    show();
    key('a')!.dispatchEvent(new MouseEvent('click', { detail: 0 }));
    // A detail of 1 means that a finger came first, and its pointerdown has already typed the key.
    key('b')!.dispatchEvent(new MouseEvent('click', { detail: 1 }));
    expect(heard).toEqual(['|', 'a|']);
  });

  it('takes the keys of a real keyboard for a secret field, and for no other', () => {
    const field = document.body.appendChild(document.createElement('input'));
    // Tells for each key whether the keyboard took it: dispatchEvent returns false once the
    // default is prevented.
    const type = (keys: string[]) =>
      keys.map((name) => {
        const event = new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true });
        return !field.dispatchEvent(event);
      });
    show();
    expect(type(['a'])).toEqual([false]);
    field.readOnly = true;
    // Z counts although the small letters are showing, as the keys of all layouts are accepted; é
    // is in none of them.
    expect(type(['Z', 'é', 'Tab', 'Backspace', 'Enter'])).toEqual([true, false, false, true, true]);
    bus.publish('keyboard_event', { action: 'hide' });
    expect(type(['a'])).toEqual([false]);
    expect(heard).toEqual(['|', 'Z|', '|', 'enter true']);
    field.remove();
  });

  it('tells nobody but the page', () => {
    const lines = ['log', 'warn', 'error'].map((level) =>
      vi.spyOn(console, level as 'log').mockImplementation(() => undefined),
    );
    // Parsing fails here, and the message of such an error can quote the text that was typed.
    bus.subscribe('keyboard_value_change', ({ value }) => JSON.parse(`{${value}`));
    show('hunter2');
    press('k');
    const written = lines.flatMap((line) => line.mock.calls.flat().map(String)).join(' ');
    // Makes sure that something was logged at all, or the next check would prove nothing.
    expect(written).toContain('keyboard_value_change');
    expect(written + view.innerHTML).not.toContain('unter2');
  });
});
