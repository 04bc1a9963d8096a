import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';

/** The home's Zigbee hub. There is nothing to set: it is there or not. */
@Component({
  selector: 'app-gateway-panel',
  templateUrl: './gateway-panel.component.html',
  styleUrl: './gateway-panel.component.scss',
  imports: [ShareModule, PanelFrameComponent],
})
export class GatewayPanelComponent extends DevicePanel {
  protected override canRejoin(): boolean {
    return false;
  }
}
