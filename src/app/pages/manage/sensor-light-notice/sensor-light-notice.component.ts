/*
 * Explains the light threshold through fixed example brightnesses and does nothing else but go
 * back.
 */
import { Component, inject } from '@angular/core';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';

/** What a presence detector's light threshold means, with rooms to compare it with. */
@Component({
  selector: 'app-sensor-light-notice',
  templateUrl: './sensor-light-notice.component.html',
  imports: [ShareModule],
})
export class SensorLightNoticeComponent {
  private readonly navigator = inject(NavigatorService);

  /**
   * In rising order of lux, from 10 to 1000, which is also the top of the threshold slider. The
   * labels are keys in the text tables.
   */
  protected readonly examples = [
    { lux: 10, icon: 'nighttime', label: 'device_setting.lux_night' },
    { lux: 150, icon: 'Light_1gang', label: 'device_setting.lux_lamp' },
    { lux: 500, icon: 'home', label: 'device_setting.lux_day' },
    { lux: 1000, icon: 'daytime', label: 'device_setting.lux_window' },
  ];

  onBack(): void {
    this.navigator.pop();
  }
}
