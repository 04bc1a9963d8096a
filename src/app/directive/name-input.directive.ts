import { Directive, ElementRef, inject, output } from '@angular/core';
import { CommonService } from '../service/common.service';

/**
 * Keeps a field to the characters of names, and tells whether the last input lost one:
 * `<input appNameInput [(ngModel)]="name" (specialChar)="warns.set($event)">`.
 */
@Directive({
  selector: 'input[appNameInput]',
  host: {
    '(input)': 'onInput($event)',
    '(compositionstart)': 'common.onCompositionStart()',
    '(compositionend)': 'onCompositionEnd($event)',
  },
})
export class NameInputDirective {
  readonly specialChar = output<boolean>();

  protected readonly common = inject(CommonService);
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected onInput(event: Event): void {
    if (!this.common.inputZhStatus) this.clean(() => this.common.inputCharEvent(event));
  }

  protected onCompositionEnd(event: Event): void {
    this.clean(() => this.common.onCompositionend(event));
  }

  private clean(remove: () => void): void {
    const hadSpecialChar = this.common.isHasSpecialChar(this.field.value);
    remove();
    this.specialChar.emit(hadSpecialChar);
  }
}
