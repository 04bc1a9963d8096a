import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  inject,
  input,
  model,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { IconComponent } from '../icon/icon.component';

let lastId = 0;

/**
 * A box to type in that says itself what belongs there, or what is wrong with it: inside while it is
 * empty, above it once something is typed. `<app-tip-field tip="login.username" [filled]="!!name"><input …>`.
 */
@Component({
  selector: 'app-tip-field',
  templateUrl: './tip-field.component.html',
  styleUrl: './tip-field.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TipFieldComponent {
  /** A key of the texts. */
  readonly tip = input.required<string>();
  readonly filled = input(false, { transform: booleanAttribute });
  /** What is wrong with it, shown in place of the tip; a key of the texts. */
  readonly fault = input('');
  /** Bound for a password: an eye beside it shows what is typed. */
  readonly showPassword = model<boolean>();

  protected readonly id = `tip-${++lastId}`;

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // A field keeps its name also while the fault is shown instead.
    afterRenderEffect(() => {
      const field = host.querySelector('input');
      field?.setAttribute('aria-labelledby', this.id);
      field?.setAttribute('aria-describedby', this.fault() && `${this.id}-fault`);
      field?.setAttribute('aria-invalid', `${!!this.fault()}`);
    });
  }
}
