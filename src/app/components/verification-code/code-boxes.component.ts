import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  computed,
  input,
  model,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';

/** So soon behind the last digit, one too many is a slip. Later it begins a new code. */
const SLIP_MS = 700;

/**
 * A short numeric code: one box for each digit, and one invisible field over all of them, so that the
 * phone can fill in the whole code, and a screen reader meets a single field.
 */
@Component({
  selector: 'app-code-boxes',
  templateUrl: './code-boxes.component.html',
  styleUrl: './code-boxes.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.wrong]': 'wrong()' },
})
export class CodeBoxesComponent {
  readonly digits = input.required<number>();
  readonly code = model('');
  /** A first digit that is given, in a box before the others. */
  readonly prefix = input('');
  /** Otherwise each digit shows as "*". */
  readonly showPassword = input(true);
  readonly wrong = input(false);
  /** What a screen reader calls the field. */
  readonly label = input<string>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  protected readonly boxes = computed(() =>
    Array.from({ length: this.digits() }, (_, index) => {
      const digit = this.code().charAt(index);
      return digit && !this.showPassword() ? '*' : digit;
    }),
  );
  protected readonly name = computed(
    () =>
      this.label() ??
      (this.showPassword() ? 'login.enter_verification_code' : 'device.lock_panel.password'),
  );

  private typedAt = 0;

  focus(): void {
    this.field().nativeElement.focus();
  }

  protected onInput(): void {
    const field = this.field().nativeElement;
    const typed = field.value.replace(/\D/g, '');
    const code = (this.isNew(typed) ? typed.slice(this.digits()) : typed).slice(0, this.digits());
    if (field.value !== code) field.value = code;
    if (code !== this.code()) this.typedAt = Date.now();
    this.code.set(code);
  }

  /** A code that was refused needn't be deleted first. */
  private isNew(typed: string): boolean {
    const isBehindFull =
      this.code().length === this.digits() &&
      typed.length > this.digits() &&
      typed.startsWith(this.code());
    return isBehindFull && (this.wrong() || Date.now() - this.typedAt > SLIP_MS);
  }

  /** A whole code takes the place of what stands there; the field itself would have no room for it. */
  protected onPaste(event: ClipboardEvent): void {
    const pasted = event.clipboardData?.getData('text').replace(/\D/g, '') ?? '';
    if (pasted.length < this.digits()) return;
    event.preventDefault();
    this.code.set(pasted.slice(0, this.digits()));
  }

  /** Nobody sees where the caret stands, so it always stands at the end. */
  protected moveCaret(): void {
    const field = this.field().nativeElement;
    const { selectionStart, selectionEnd, value } = field;
    if (selectionStart === selectionEnd) field.setSelectionRange(value.length, value.length);
  }
}
