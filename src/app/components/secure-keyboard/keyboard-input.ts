import { Injectable, inject, signal } from '@angular/core';
import { EventBusService } from '../../service/event/event-bus.service';
import { LogService } from '../../service/log.service';

const MAX_LENGTH = 25;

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

  /** The text before the caret, and the text after it. */
  private valueSlice: [string, string] = ['', ''];

  constructor() {
    this.bus.subscribe('keyboard_event', (event) => {
      if (event?.action === 'show') this.show(event.message?.value, event.message?.position);
      else if (event) this.hide();
    });
  }

  /** Goes on with the value. A caret that doesn't lie within it stands at its end. */
  show(value = '', position = value.length): void {
    const caret = position >= 0 && position < value.length ? position : value.length;
    this.log.log('KeyboardInput show', caret);
    this.shown.set(true);
    this.change(value.slice(0, caret), value.slice(caret));
  }

  hide(): void {
    this.shown.set(false);
    this.valueSlice = ['', ''];
  }

  type(character: string): void {
    const [before, after] = this.valueSlice;
    const isFull = before.length + after.length >= MAX_LENGTH;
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
