import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { Setting } from './setting';

/** On or off, in a group: `<app-switch-row label="device.quiet_mode" [setting]="quiet" />` */
@Component({
  selector: 'app-switch-row',
  template: `
    <label class="row">
      <ng-content />
      <span class="row-label">{{ name() || (label() | translate) }}</span>
      <input
        #box
        type="checkbox"
        role="switch"
        class="switch"
        [checked]="!!setting()()"
        [disabled]="disabled()"
        (change)="toggle(box)"
      />
    </label>
  `,
  styles: ':host { display: block; }',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SwitchRowComponent {
  readonly label = input('');
  /** In place of the label, shown as it is: a name that somebody gave. */
  readonly name = input('');
  readonly setting = input.required<Setting<boolean>>();
  readonly disabled = input(false, { transform: booleanAttribute });

  protected toggle(box: HTMLInputElement): void {
    const setting = this.setting();
    setting.set(box.checked);
    // The browser has moved the switch, also when the setting stays as it was.
    box.checked = !!setting();
  }
}
