import { Directive, ElementRef, inject, input } from '@angular/core';
import { CommonService } from '../service/common.service';

/**
 * Cleans a text field while the user types: `<input appSecurity="device_name">` takes markup out, and
 * keeps the name within the length of its kind. Without a kind any length will do.
 */
@Directive({ selector: '[appSecurity]' })
export class SecurityDirective {
  readonly type = input('', { alias: 'appSecurity' });

  private readonly common = inject(CommonService);
  private readonly regExp = /<[^>]+>/;
  /** An input method is putting a text together, which must not be disturbed. */
  isComposing = false;

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Before the page and its two-way binding hear of the text, also when the field lies inside its host.
    const listen = (name: string, receive: (event: Event) => void) =>
      host.addEventListener(name, receive, { capture: true });
    listen('input', (event) => this.onInput(event));
    listen('compositionstart', () => this.compositionstart());
    listen('compositionend', (event) => this.compositionend(event));
  }

  private onInput(event: Event): void {
    if (!this.isComposing) this.verifyValue(event.target as HTMLInputElement);
  }

  private compositionstart(): void {
    this.isComposing = true;
  }

  private compositionend(event: Event): void {
    this.isComposing = false;
    this.verifyValue(event.target as HTMLInputElement);
  }

  private verifyValue(field: HTMLInputElement): void {
    const [tag] = this.regExp.exec(field.value) ?? [];
    if (tag) remove(field, field.value.indexOf(tag), tag);
    // One character is enough: typing adds one at a time.
    const [last] = /.$/su.exec(field.value) ?? [];
    if (last && !this.common.nameLengthLegal(field.value, this.type())) {
      remove(field, field.value.length - last.length, last);
    }
  }
}

/** Leaves the caret where the user has it. */
const remove = (field: HTMLInputElement, start: number, text: string): void =>
  field.setRangeText('', start, start + text.length, 'preserve');
