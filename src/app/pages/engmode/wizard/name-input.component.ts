import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { SecurityDirective } from '../../../directive/security.directive';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { CommonService } from '../../../service/common.service';

/** The name of a room or a channel, typed where it stands. */
@Component({
  selector: 'app-name-input',
  template: `
    <input
      #field
      type="text"
      appSecurity="room_name"
      enterkeyhint="done"
      autocomplete="off"
      [attr.aria-label]="label()"
      [attr.aria-invalid]="isWrong()"
      [value]="name()"
      (input)="common.inputCharEvent($event); named.emit(field.value)"
      (compositionstart)="common.onCompositionStart()"
      (compositionend)="common.onCompositionend($event); named.emit(field.value)"
      (keydown.enter)="field.blur()"
      (blur)="left.emit()"
    />
    <button
      type="button"
      [class.unseen]="!name()"
      (mousedown)="$event.preventDefault()"
      (click)="field.focus(); named.emit('')"
    >
      <app-icon name="clear" [size]="20" />
      <span class="sr-only">{{ 'alert.clear' | translate }}</span>
    </button>
  `,
  styleUrl: './name-input.component.scss',
  imports: [IconComponent, SecurityDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameInputComponent {
  readonly name = input.required<string>();
  /** What is being named, for a screen reader. */
  readonly label = input.required<string>();
  readonly isWrong = input(false);
  readonly named = output<string>();
  readonly left = output();

  protected readonly common = inject(CommonService);
}
