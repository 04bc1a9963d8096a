import {
  Directive,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  model,
  output,
  signal,
} from '@angular/core';
import { CommonService } from '../service/common.service';
import { type NameKind, isPlainName, removeForbidden } from '../utils/input-rules';
import { SecurityDirective } from './security.directive';

let count = 0;

/**
 * A field for a name. It keeps to the rules of its kind, and says what is wrong with it in its `appNameError`:
 * `<input #field="nameInput" appNameInput="room_name" [(value)]="name" /> <p [appNameError]="field"></p>`.
 */
@Directive({
  selector: '[appNameInput]',
  exportAs: 'nameInput',
  hostDirectives: [{ directive: SecurityDirective, inputs: ['appSecurity: appNameInput'] }],
  host: {
    autocomplete: 'off',
    enterkeyhint: 'done',
    '[attr.aria-invalid]': 'error() ? true : null',
    '[attr.aria-describedby]': 'error() ? errorId() : null',
    '(input)': 'onInput($event)',
    '(compositionend)': 'onInput($event)',
    '(keydown.enter)': 'onEnter($event)',
    '(blur)': 'onBlur()',
  },
})
export class NameInputDirective {
  readonly kind = input.required<NameKind>({ alias: 'appNameInput' });
  readonly value = model('');
  /** What the page finds wrong with the name: a text or its key. */
  readonly fault = input<string | undefined>('');
  /** For an installer's names. */
  readonly noBlanks = input(false);
  /** The key that ends the typing, not a composition. */
  readonly enter = output();
  /** Of the element that shows the error; to be set only where several fields share one. */
  readonly errorId = input(`name-error-${++count}`);

  private readonly common = inject(CommonService);
  private readonly cleaning = inject(SecurityDirective);
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  /** The last input held a character that such names don't have, whether it was taken out or not. */
  readonly hadSpecialChar = signal(false);
  readonly error = computed(() =>
    this.hadSpecialChar() ? 'errors.name_input_special_char' : (this.fault() ?? ''),
  );

  constructor() {
    effect(() => {
      const value = this.value();
      // Writing what stands there already would move the caret, and end a composition.
      if (this.field.value === value) return;
      this.field.value = value;
      this.hadSpecialChar.set(false);
    });
  }

  protected onInput(event: Event): void {
    // While a text is put together, the page gets it as it is: on many phones that is each word.
    if (!this.cleaning.isComposing) {
      this.check();
      if ((event as InputEvent).data) this.removeForbidden();
    }
    this.value.set(this.field.value);
  }

  /** What was pasted stays wrong. Of a name that another app has given, nothing is said. */
  protected onBlur(): void {
    if (this.hadSpecialChar()) this.check();
  }

  /** In a form it sends that. */
  protected onEnter(event: Event): void {
    // On iPhones the key that ends a composition comes after its end, under this number.
    const isOfComposition = this.cleaning.isComposing || (event as KeyboardEvent).keyCode === 229;
    if (isOfComposition || this.field.form) return;
    event.preventDefault();
    this.field.blur();
    this.enter.emit();
  }

  private check(): void {
    const isPlain = isPlainName(this.kind());
    this.hadSpecialChar.set(isPlain && this.common.isHasSpecialChar(this.field.value));
  }

  /** Leaves the caret where the user has it. */
  private removeForbidden(): void {
    const { field } = this;
    if (!isPlainName(this.kind())) return;
    const clean = (text: string) =>
      this.noBlanks() ? removeForbidden(text, 'zh') : this.common.afterCurrentLangReg(text);
    const allowed = clean(field.value);
    if (allowed === field.value) return;
    const caret = clean(field.value.slice(0, field.selectionEnd ?? undefined)).length;
    field.value = allowed;
    field.setSelectionRange(caret, caret);
  }
}
