/*
 * Draws one network as a row: the name takes the free width and may break anywhere, and the icon
 * after it shows a lock for a `security` above 0, an open network otherwise.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { ModuleNetworkRecord } from '../../service/wifi-dialog/module-network';
import { IconComponent } from '../icon/icon.component';

/** What stands in the row of a network: its name, and whether it has a password. */
@Component({
  selector: 'app-wifi-device',
  template: `
    @if (device(); as network) {
      <b>{{ network.name }}</b>
      <app-icon [name]="network.security > 0 ? 'wifi_security' : 'wifi_open'" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--space-3);
    }

    b {
      flex: 1;
      font: var(--text-strong);
      overflow-wrap: anywhere;
    }

    app-icon {
      color: var(--ink-soft);
    }
  `,
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WifiDeviceComponent {
  /**
   * May be left undefined: the template then renders neither name nor icon.
   */
  readonly device = input<ModuleNetworkRecord>();
}
