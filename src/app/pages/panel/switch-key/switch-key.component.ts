import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** A key of a switch without a load of its own, with what it is bound to; without an icon, it is free. */
@Component({
  selector: 'app-switch-key',
  template: `
    <button
      type="button"
      [class.free]="!icon()"
      [class.on]="on()"
      [disabled]="icon() && !pressable()"
      [attr.aria-pressed]="on()"
      (click)="press.emit()"
    >
      <app-icon [picture]="icon() || 'add'" [size]="icon() ? 40 : 32" />
      <span>
        @if (icon()) {
          {{ room() }} <b>{{ name() }}</b>
        } @else {
          {{ 'device.not_bind' | translate }}
        }
      </span>
    </button>
  `,
  styleUrl: './switch-key.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SwitchKeyComponent {
  readonly icon = input<string>();
  readonly name = input<string>();
  readonly room = input<string>();
  /** Undefined for what is neither on nor off. */
  readonly on = input<boolean>();
  /** Whether pressing does something once the key is bound. */
  readonly pressable = input(true);
  readonly press = output();
}
