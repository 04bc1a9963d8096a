/*
 * Lays out a power button and two sliders for a `LightPanel` and holds no light state of its own.
 * Each slider gets one of the panel's controls, and the button calls the panel's toggle. Level and
 * tone of the button come from what the sliders show, not from the panel, so the three agree.
 */
import { Component, booleanAttribute, input } from '@angular/core';
import { PowerButtonComponent } from '../../../components/power-button/power-button.component';
import { SliderComponent } from '../../../components/slider/slider.component';
import type { LightPanel } from './light-panel';

/** What sets a light: on and off, brightness, colour temperature. */
@Component({
  selector: 'app-light-controls',
  template: `
    <app-power-button
      [on]="panel().isOn()"
      [offline]="panel().isOffline()"
      [label]="label()"
      [level]="level.shown()"
      [tone]="tone.shown()"
      (press)="panel().onToggleStatus()"
    />
    <app-slider
      #level
      class="sheet"
      label="tracksocket_panel.light_bright"
      [start]="darkest()"
      [end]="brightest()"
      [restMs]="restMs()"
      [disabled]="disabled()"
      [rests]="panel().isOffline()"
      [control]="panel().lightLevel"
      (pointerdown)="panel().onSliderTouchStart()"
    />
    <app-slider
      #tone
      class="sheet"
      kind="temperature"
      label="tracksocket_panel.light_temperature"
      start="tracksocket_panel.warm"
      end="tracksocket_panel.cold"
      [restMs]="restMs()"
      [disabled]="disabled()"
      [rests]="panel().isOffline()"
      [control]="panel().lightTemp"
      (pointerdown)="panel().onSliderTouchStart()"
    />
  `,
  imports: [PowerButtonComponent, SliderComponent],
})
export class LightControlsComponent {
  /**
   * A `pointerdown` on either slider calls `onSliderTouchStart` here, so the panel's hold begins
   * with the touch, before a value is set.
   */
  readonly panel = input.required<LightPanel>();
  readonly label = input.required<string>();
  /**
   * Texts at the ends of the brightness slider, which a host may replace; those of the other
   * slider are fixed.
   */
  readonly darkest = input('1%');
  readonly brightest = input('100%');
  /** The light follows a finger that rests for this long. */
  readonly restMs = input(200);
  /** Whether only the power button works. */
  readonly disabled = input(false, { transform: booleanAttribute });
}
