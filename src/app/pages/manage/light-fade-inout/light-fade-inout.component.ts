import { Component, computed } from '@angular/core';
import { mdiPower } from '@mdi/js';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

const LIT_FROM = 152;
const LIT_UNTIL = 206;
const widthOf = (seconds = 0) => Math.max(0, Math.min(10, seconds)) * 13;

/** How long a light takes to come on and to go out. */
@Component({
  selector: 'app-light-fade-inout',
  templateUrl: './light-fade-inout.component.html',
  styleUrl: './light-fade-inout.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LightFadeInoutComponent extends SettingsPage {
  protected readonly POWER = mdiPower;

  readonly onGradient = this.fade('onGradient');
  readonly offGradient = this.fade('offGradient');

  /** The light over time: where it is switched on, and the curve up to where it is dark again. */
  protected readonly curve = computed(() => {
    const on = LIT_FROM - widthOf(this.onGradient());
    const dark = LIT_UNTIL + widthOf(this.offGradient());
    const [rise, fall] = [(on + LIT_FROM) / 2, (LIT_UNTIL + dark) / 2];
    const line =
      `M${on} 158C${rise} 158 ${rise} 46 ${LIT_FROM} 46` +
      `H${LIT_UNTIL}C${fall} 46 ${fall} 158 ${dark} 158`;
    return { line, signs: [`translate(${on} 158)`, `translate(${LIT_UNTIL} 46)`] };
  });

  /** In seconds; the device counts in ms. */
  private fade(field: 'onGradient' | 'offGradient') {
    return this.setting<number>({
      read: ({ payload }) => {
        const ms = numberOf(payload?.[field]?.[1]);
        return ms && ms / 1000;
      },
      send: (seconds) => this.configure({ [field]: { 1: seconds * 1000 } }),
      otherwise: 0,
      same: (chosen, known) => chosen === Math.round(known),
      error: 2014,
    });
  }
}
