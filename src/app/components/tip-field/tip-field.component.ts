import { ChangeDetectionStrategy, Component, booleanAttribute, input, model } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { IconComponent } from '../icon/icon.component';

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
  readonly wrong = input(false, { transform: booleanAttribute });
  /** Bound for a password: an eye beside it shows what is typed. */
  readonly showPassword = model<boolean>();
}
