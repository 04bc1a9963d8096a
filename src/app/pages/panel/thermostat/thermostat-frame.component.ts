import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { DialComponent } from '../../../components/dial/dial.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { toTenth } from '../../../utils/to-tenth';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { TargetPanel } from './target-panel';
import type { ThermostatPanel } from './thermostat-panel';

/**
 * The page of a thermostat: what it gives above, its keys below, under the thumb. What stands inside is
 * shown on the dial, over the figures; for a panel without a target, it takes the dial's place.
 */
@Component({
  selector: 'app-thermostat-frame',
  templateUrl: './thermostat-frame.component.html',
  styleUrl: './thermostat-frame.component.scss',
  imports: [NgTemplateOutlet, DialComponent, IconComponent, PanelFrameComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ThermostatFrameComponent {
  readonly panel = input.required<ThermostatPanel>();

  protected readonly dial = computed(() => {
    const panel = this.panel();
    return panel instanceof TargetPanel ? panel : undefined;
  });
  protected readonly measured = computed(() => toTenth(this.dial()?.measured() ?? 0));
  protected readonly kind = computed(() => (this.panel().rests() ? 'rest' : this.panel().kind()));
}
