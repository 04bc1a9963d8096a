import { ChangeDetectionStrategy, Component, input, output, viewChild } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { NameInputDirective } from '../../../directive/name-input.directive';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** The name of a room or a channel, typed where it stands. */
@Component({
  selector: 'app-name-input',
  template: `
    <input
      #box
      appNameInput="room_name"
      [attr.aria-label]="label()"
      [value]="name()"
      [fault]="fault()"
      (valueChange)="isTyped = true; named.emit($event)"
      (focus)="isTyped || box.select()"
      (blur)="left.emit()"
    />
    <button
      type="button"
      [class.unseen]="!name()"
      (mousedown)="$event.preventDefault()"
      (click)="box.focus(); named.emit('')"
    >
      <app-icon name="clear" [size]="20" />
      <span class="sr-only">{{ 'alert.clear' | translate }}</span>
    </button>
  `,
  styleUrl: './name-input.component.scss',
  imports: [IconComponent, NameInputDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameInputComponent {
  readonly name = input.required<string>();
  /** What is being named, for a screen reader. */
  readonly label = input.required<string>();
  readonly fault = input<string>();
  readonly named = output<string>();
  readonly left = output();

  /** Typing takes the place of a proposed name, but not of one that was typed. */
  protected isTyped = false;
  private readonly field = viewChild.required(NameInputDirective);
  // For the page's `appNameError`.
  readonly error = () => this.field().error();
  readonly errorId = () => this.field().errorId();
}
