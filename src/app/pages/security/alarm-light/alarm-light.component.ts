import { Component, computed, inject } from '@angular/core';
import { filter } from 'rxjs';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { keyCount, splitChannels } from '../../../service/device/channels';
import { getDeviceType } from '../../../service/device/type-lists';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import type { SecurityAutomation } from '../../../service/model/scene';
import { flashingLamps, withFlashing } from '../../../service/security/bindings';
import { ShareModule } from '../../share/share.module';
import { AlarmPictureComponent } from '../parts/alarm-picture.component';
import { TickedDevicesComponent } from '../parts/ticked-devices.component';
import { Ticks, keyOf } from '../parts/ticks';
import { CONFIRM_MS, SecurityScreen } from '../security-screen';

/** The lights that flash in an alarm; the gateway keeps them. Leaving saves. */
@Component({
  selector: 'app-alarm-light',
  templateUrl: './alarm-light.component.html',
  imports: [ShareModule, AlarmPictureComponent, TickedDevicesComponent],
})
export class AlarmLightComponent extends SecurityScreen {
  private readonly api = inject(CmdApiService);
  private readonly automation = computed<SecurityAutomation | undefined>(() =>
    this.uiData.getSecurityAutomation(),
  );

  readonly ticks = new Ticks(
    () =>
      this.uiData
        .getRoster()
        .filter((device) => getDeviceType(device) === 'switch' && keyCount(device.type))
        .flatMap(splitChannels),
    () => flashingLamps(this.automation()?.action).map(keyOf),
  );

  override onBack(): void {
    if (!this.ticks.isChanged()) return super.onBack();
    const automation = this.automation();
    if (!automation) return this.presentAlertMessage();
    const actions = withFlashing(automation.action, this.ticks.chosen());
    this.commands.confirm(this.visit, {
      send: () => this.api.editSecurityAutomation(actions),
      reply: CmdMgrEvent.AutomationEditRsp,
      effect: this.heard('update_security').pipe(filter(() => !this.ticks.isChanged())),
      ms: CONFIRM_MS,
      error: () => undefined,
      failed: () => this.presentAlertMessage(),
      done: () => this.navigator.pop(),
    });
  }
}
