/*
 * Hands a setting's value down to a slider and writes the settled value back through `set`. The
 * setting has the last word: it is read again right after the write, and the slider goes back when
 * it holds something else.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SliderComponent } from '../slider/slider.component';
import type { Setting } from './setting';

/** A number on a sheet of its own: `<app-slider-row label="…" [max]="10" unit=" s" [setting]="fadeIn" />` */
@Component({
  selector: 'app-slider-row',
  template: `
    <app-slider
      #slider
      class="sheet"
      [label]="label()"
      [start]="start()"
      [end]="end()"
      [min]="min()"
      [max]="max()"
      [unit]="unit()"
      [kind]="kind()"
      [value]="setting()()"
      (settle)="settle($event, slider)"
    />
  `,
  styles: ':host { display: block; }',
  imports: [SliderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SliderRowComponent {
  readonly label = input.required<string>();
  readonly setting = input.required<Setting<number>>();
  readonly start = input('');
  readonly end = input('');
  readonly min = input(0);
  readonly max = input(100);
  readonly unit = input('%');
  readonly kind = input<'level' | 'temperature'>('level');

  protected settle(value: number, slider: SliderComponent): void {
    const setting = this.setting();
    setting.set(value);
    // The slider leaves the knob where the finger put it until its `value` changes. A refused 80
    // over a stored 50 changes nothing there, so the knob must be put back by hand.
    if (setting() !== value) slider.reset();
  }
}
