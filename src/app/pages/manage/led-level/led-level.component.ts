import { Component } from '@angular/core';
import { mdiWeatherNight, mdiWeatherSunny } from '@mdi/js';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** How bright the little lights of a switch or socket are, by day and by night. */
@Component({
  selector: 'app-led-level',
  templateUrl: './led-level.component.html',
  styleUrl: './led-level.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LedLevelComponent extends SettingsPage {
  readonly day = this.level('day');
  readonly night = this.level('night');

  protected readonly halves = [
    { name: 'day', sign: mdiWeatherSunny, level: this.day },
    { name: 'night', sign: mdiWeatherNight, level: this.night },
  ];

  /** Devices take the two only together. */
  private level(time: 'day' | 'night') {
    return this.field(time, {
      send: (level) => {
        const { day = level, night = level } = this.device().payload ?? {};
        return this.configure({ day, night, [time]: level });
      },
    });
  }
}
