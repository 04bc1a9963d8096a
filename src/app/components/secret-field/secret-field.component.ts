import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  inject,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';

import { EventBusService } from '../../service/event/event-bus.service';

import { TipFieldComponent } from '../tip-field/tip-field.component';

/**
 * A field for a password, which is typed on the app's own keyboard only:
 * `<app-secret-field tip="login.your_password" [(value)]="password" (leave)="onValidatePassword()" />`.
 */
@Component({
  selector: 'app-secret-field',
  templateUrl: './secret-field.component.html',
  styleUrl: './secret-field.component.scss',
  imports: [TipFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '(document:pointerdown)': 'onTouchStart($event)' },
})
export class SecretFieldComponent {
  readonly value = model('');
  /** What belongs here, and what is wrong with it; keys of the texts. */
  readonly tip = input.required<string>();
  readonly fault = input('');
  /** The password of a Wi-Fi may be longer than others, and hold blanks. */
  readonly isWifiKey = input(false, { transform: booleanAttribute });
  /** The user has finished typing: by the return key, or by turning to something else. */
  readonly leave = output();
  /** By the return key, after `leave`. */
  readonly enter = output();

  private readonly bus = inject(EventBusService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly cursor = viewChild<ElementRef<HTMLElement>>('cursor');

  protected readonly showPassword = signal(false);
  /** The keyboard types into this field. */
  protected readonly pwdAnimate = signal(false);
  /** What stands before the cursor, and after it. */
  protected readonly passwordSlice = signal<[string, string]>(['', '']);
  /** Behind the last character as long as nobody has put it elsewhere. */
  private inputFocusPosition = -1;

  constructor() {
    const subscriptions = [
      this.bus.subscribe('keyboard_value_change', ({ value, slice }) => {
        if (this.pwdAnimate()) this.onKeyForPasswordInput(value, slice);
      }),
      this.bus.subscribe('keyboard_enter_press', () => {
        if (!this.pwdAnimate()) return;
        this.closeKeyboard();
        this.enter.emit();
      }),
      // Whoever else sends the keyboard away, such as a change of the page.
      this.bus.subscribe('keyboard_event', ({ action }) => {
        if (action === 'hide') this.pwdAnimate.set(false);
      }),
    ];
    inject(DestroyRef).onDestroy(() => {
      if (this.pwdAnimate()) this.bus.publish('keyboard_event', { action: 'hide' });
      for (const end of subscriptions) end();
    });
    afterRenderEffect(() => this.moveCursor());
  }

  focus(): void {
    this.field().nativeElement.focus();
  }

  protected openKeyboard(): void {
    this.pwdAnimate.set(true);
    this.bus.publish('keyboard_event', {
      action: 'show',
      message: {
        value: this.value(),
        position: this.inputFocusPosition,
        isWifiKey: this.isWifiKey(),
      },
    });
  }

  /** In a readable text, a tap puts the cursor where it lands. */
  protected onClick(): void {
    if (this.showPassword()) {
      this.inputFocusPosition = this.field().nativeElement.selectionStart ?? -1;
    }
    this.openKeyboard();
  }

  /** Not every phone takes the focus away from a field when something else is touched. */
  protected onTouchStart({ target }: Event): void {
    const isOurs = this.host.contains(target as Node) || isKey(target as Element);
    if (this.pwdAnimate() && !isOurs) this.field().nativeElement.blur();
  }

  protected closeKeyboard(): void {
    if (!this.pwdAnimate()) return;
    this.bus.publish('keyboard_event', { action: 'hide' });
    this.leave.emit();
  }

  private onKeyForPasswordInput(value: string, slice: [string, string]): void {
    this.passwordSlice.set(slice);
    this.inputFocusPosition = slice[0].length;
    this.value.set(value);
  }

  /** The phone draws no cursor in a field that it doesn't type in, and doesn't follow it in a long text. */
  private moveCursor(): void {
    const cursor = this.cursor()?.nativeElement;
    if (!cursor || !this.passwordSlice()) return;
    const field = this.field().nativeElement;
    field.scrollLeft = cursor.offsetWidth - field.clientWidth + 2;
    cursor.style.left = `${-field.scrollLeft}px`;
  }
}

const isKey = (target: Element) => !!target.closest('app-secure-keyboard');
