import { Directive } from '@angular/core';
import { DevicePanel } from '../panel-frame/device-panel';

/** The panel of a switch whose keys are bound to something else in the home. */
@Directive()
export abstract class KeyPanel extends DevicePanel {
  /** Where the user binds a key, counted from 1, if the switch can be reached. */
  protected openBinding(key: number): void {
    if (!this.discover.canDeviceEdit(this.device())) return;
    this.navigator.open('/manage/bind-device', { deviceId: this.deviceId(), index: key });
  }
}
