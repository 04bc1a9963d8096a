/*
 * Offers the channels of the home's switches as boxes to tick, and writes the ticked ones to the
 * lamps record on the way out. Ticks gets two functions, one for what can be chosen and one for
 * what is stored, and Back asks it whether they differ.
 */
import { Component } from '@angular/core';
import { keyCount, splitChannels } from '../../../service/device/channels';
import { getDeviceType } from '../../../service/device/type-lists';
import { ShareModule } from '../../share/share.module';
import { AlarmPictureComponent } from '../parts/alarm-picture.component';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { TickedDevicesComponent } from '../parts/ticked-devices.component';
import { Ticks } from '../parts/ticks';
import { SecurityScreen } from '../security-screen';

/** The lights that flash in an alarm; the gateway keeps them. Leaving saves. */
@Component({
  selector: 'app-alarm-light',
  templateUrl: './alarm-light.component.html',
  imports: [ShareModule, AlarmPictureComponent, GuardTroubleComponent, TickedDevicesComponent],
})
export class AlarmLightComponent extends SecurityScreen {
  /**
   * Switches whose type has no key count are left out. One device may yield several entries, hence
   * flatMap.
   */
  readonly ticks = new Ticks(
    () =>
      this.uiData
        .getRoster()
        .filter((device) => getDeviceType(device) === 'switch' && keyCount(device.type))
        .flatMap(splitChannels),
    () => this.records.lamps.list().flatMap(({ lamps }) => lamps),
  );

  /**
   * Without a change nothing is written. Otherwise the keys are awaited first, and saveAndLeave
   * takes over from there.
   */
  override onBack(): void {
    if (!this.ticks.isChanged()) return super.onBack();
    void this.keysOf(this.ticks).then((lamps) => this.saveAndLeave(this.records.lamps, { lamps }));
  }
}
