import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { phoneKind } from '../../../platform/phone';
import { ShareModule } from '../../share/share.module';

/** How to join a device's hotspot by hand, with a picture of the phone's list of networks. */
@Component({
  selector: 'app-hotspot-help',
  templateUrl: './hotspot-help.component.html',
  styleUrl: './hotspot-help.component.scss',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HotspotHelpComponent {
  readonly hotspot = input.required<string>();

  protected readonly whereTo = `gateway.please_open_wifi_${phoneKind() === 'ios' ? 'ios' : 'android'}`;
}
