/*
 * Takes a socket's power and energy ready made from its host and computes neither. A wish to
 * measure anew goes out through refresh, while the way to the consumption page is taken here, with
 * the device id as its only parameter.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { NavigatorService } from '../../../service/navigator/navigator.service';

const WORDS = {
  power: 'device_panel.current_power',
  powerUnit: 'device_panel.tile',
  energy: 'device_panel.electricity_consumption',
  energyUnit: 'device_panel.degree',
};

/** A socket's power and today's energy, which leads to the chart. What stands inside comes below the two. */
@Component({
  selector: 'app-power-readings',
  templateUrl: './power-readings.component.html',
  styleUrl: './power-readings.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PowerReadingsComponent {
  private readonly navigator = inject(NavigatorService);

  readonly deviceId = input.required<string>();
  /**
   * Text as well as a number, because a host without a reading passes '-'.
   */
  readonly power = input.required<string | number>();
  readonly energy = input.required<string>();
  /**
   * A host with its own words has to pass all four, since nothing merges them with the default.
   */
  readonly words = input(WORDS);

  /** The user wants it measured anew. */
  readonly refresh = output();

  protected toElectricityConsumption(): void {
    this.navigator.navigateForward('/device/sps-electricity-consumption', { id: this.deviceId() });
  }
}
