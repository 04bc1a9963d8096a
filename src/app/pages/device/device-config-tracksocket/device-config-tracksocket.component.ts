/*
 * Turns two yes-or-no answers into a load setting and hands it, with the type and room, to the tip
 * page.
 */
import { Component, computed, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ShareModule } from '../../share/share.module';
import { SetUpPage } from '../set-up/set-up-page';

/** Asks what the circuit of a track socket can carry: only a thick wire with a strong breaker allows 8 kW. */
@Component({
  selector: 'app-device-config-tracksocket',
  templateUrl: './device-config-tracksocket.component.html',
  styleUrls: ['../set-up/set-up.scss', './device-config-tracksocket.component.scss'],
  imports: [ShareModule, FormsModule],
})
export class DeviceConfigTracksocketComponent extends SetUpPage {
  protected readonly hasThickWire = signal(false);
  protected readonly hasStrongBreaker = signal(false);
  protected readonly carries8kW = computed(() => this.hasThickWire() && this.hasStrongBreaker());

  /**
   * Both answers go back to no at each showing, so an earlier 8 kW choice doesn't carry over.
   */
  protected override onShow(): void {
    this.hasThickWire.set(false);
    this.hasStrongBreaker.set(false);
  }

  /**
   * The set-up over Bluetooth sends `condition` to the socket as it stands, so these strings are
   * commands, not display text.
   */
  protected confirm(): void {
    this.navigator.navigateForward('/device/device-config-tip', {
      roomId: this.roomId(),
      type: this.type(),
      condition: this.carries8kW() ? 'Power Set 8KW' : 'Power Set 4KW',
    });
  }
}
