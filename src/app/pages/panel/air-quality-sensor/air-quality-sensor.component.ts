import { Component, computed, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { airScore } from './air-score';

/** The texts are those of "air_quality_sensor_panel". */
const TILES = [
  { field: 'CO2MeasuredValue', icon: 'co2', text: 'carbon', unit: 'ppm' },
  { field: 'Temperature', icon: 'thermometer', text: 'temperature', unit: 'degree' },
  { field: 'PM25MeasuredValue', icon: 'dust', text: 'pm', unit: 'pollution' },
  { field: 'Humidity', icon: 'humidity', text: 'humidity', unit: undefined },
] as const;
const GRADES: Readonly<Partial<Record<number, string>>> = { 1: 'good', 5: 'normal', 10: 'bad' };

/** Where so many ticks stand around a circle, in degrees from twelve o'clock. */
const around = (count: number) => Array.from({ length: count }, (_, tick) => (tick * 360) / count);

/** The air of a room: a dial for how pleasant it is, and what is measured. */
@Component({
  selector: 'app-air-quality-sensor',
  templateUrl: './air-quality-sensor.component.html',
  styleUrl: './air-quality-sensor.component.scss',
  imports: [ShareModule, PanelFrameComponent],
})
export class AirQualitySensorComponent extends DevicePanel {
  private readonly api = inject(CmdApiService);

  protected readonly TILES = TILES;
  protected readonly OUTER = around(60);
  protected readonly INNER = around(40);

  readonly score = computed(() => {
    const { CO2MeasuredValue, PM25MeasuredValue } = this.device().payload ?? {};
    return airScore(numberOf(CO2MeasuredValue), numberOf(PM25MeasuredValue));
  });
  /** The device's own opinion, which owes nothing to the score. */
  readonly grade = computed(() => GRADES[Number(this.device().payload?.AQI)]);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.onReload();
  }

  protected override onReload(): void {
    if (this.device().id) this.api.queryDevice(this.deviceId());
  }
}
