import { Injectable, inject, signal } from '@angular/core';
import { EventBusService } from '../../service/event/event-bus.service';
import { LogService } from '../../service/log.service';

const MAX_LENGTH = 25;
/** A router takes such a long one, with blanks. */
const MAX_WIFI_KEY = 63;

/**
 * What is typed on the secure keyboard. A page with a secret field asks for the keyboard by
 * `keyboard_event`, and hears of each change by `keyboard_value_change`. The keyboard is drawn later,
 * by a component that is loaded on its own and never gets to see the text.
 */
@Injectable({ providedIn: 'root' })
export class KeyboardInput {
  private readonly bus = inject(EventBusService);
  private readonly log = inject(LogService);
  private readonly shown = signal(false);
  readonly visible = this.shown.asReadonly();
  /** Only the password of a Wi-Fi may hold blanks. */
  readonly takesBlanks = signal(false);

  /** The text before the caret, and the text after it. */
  private valueSlice: [string, string] = ['', ''];

  constructor() {
    this.bus.subscribe('keyboard_event', (event) => {
      const { value, position, isWifiKey = false } = event?.message ?? {};
      if (event?.action === 'show') this.show(value, position, isWifiKey);
      else if (event) this.hide();
    });
  }

  /** Goes on with the value. A caret that doesn't lie within it stands at its end. */
  show(value = '', position = value.length, isWifiKey = false): void {
    const caret = position >= 0 && position < value.length ? position : value.length;
    this.log.log('KeyboardInput show', caret);
    this.takesBlanks.set(isWifiKey);
    this.shown.set(true);
    this.change(value.slice(0, caret), value.slice(caret));
  }

  hide(): void {
    this.shown.set(false);
    this.valueSlice = ['', ''];
  }

  type(character: string): void {
    const [before, after] = this.valueSlice;
    const longest = this.takesBlanks() ? MAX_WIFI_KEY : MAX_LENGTH;
    const isFull = before.length + after.length >= longest;
    this.change(isFull ? before : before + character, after);
  }

  erase(): void {
    const [before, after] = this.valueSlice;
    this.change(before.slice(0, -1), after);
  }

  enter(): void {
    this.bus.publish('keyboard_enter_press', true);
  }

  private change(before: string, after: string): void {
    this.valueSlice = [before, after];
    this.bus.publish('keyboard_value_change', { value: before + after, slice: [before, after] });
  }
}
