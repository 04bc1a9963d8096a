/*
 * Adds a condition to the dimming of a light channel: its work mode must not be 0. `LightPanel`
 * builds both its controls with `canDim` as their `allowed` check, so this one override covers
 * brightness and colour temperature.
 */
import { Component, computed, inject } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { getDeviceDisplayName } from '../../../utils/device-icon-util';
import { ShareModule } from '../../share/share.module';
import { LightControlsComponent } from '../light/light-controls.component';
import { LightPanel } from '../light/light-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';

/** One channel of a dimmer on the wall. Its work mode tells whether the lamp there can be dimmed. */
@Component({
  selector: 'app-dimmer-switch',
  templateUrl: './dimmer-switch.component.html',
  styleUrl: './dimmer-switch.component.scss',
  imports: [ShareModule, PanelFrameComponent, LightControlsComponent],
})
export class DimmerSwitchComponent extends LightPanel {
  private readonly toast = inject(CustomToastService);

  readonly deviceName = computed(() => getDeviceDisplayName(this.device()));
  /**
   * A channel that has not reported a mode counts as 0.
   */
  readonly workModel = computed(() => this.device().payload?.workMode?.[this.switchIndex()] ?? 0);

  protected override canDim(): boolean {
    // The mode comes first, so with mode 0 the check on editing is not even asked.
    if (this.workModel()) return super.canDim();
    this.toast.showMessageToast('open_smart_light_mode', 3000, 'alert');
    return false;
  }
}
