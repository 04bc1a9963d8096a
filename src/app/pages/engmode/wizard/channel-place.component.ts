import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { PLATE, plateKeys } from '../../../components/icon/wall-plates';
import { getDeviceType } from '../../../service/device/type-lists';
import type { TemplateDevice } from '../../../service/model/template';

/** Which of a device's channels is meant: its key on the wall plate, or the picture of a part that has none. */
@Component({
  selector: 'app-channel-place',
  template: `
    @if (keys().length) {
      <svg viewBox="0 0 24 24" width="36" height="36" fill="currentColor" aria-hidden="true">
        <path [attr.d]="plate" />
        @for (key of keys(); track $index) {
          <path [attr.d]="key.path" [class]="key.isMeant ? 'meant' : 'other'" />
        }
      </svg>
    } @else {
      <app-icon [picture]="device().iconDevice[place()].icon" [size]="36" />
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex: none;
    }
    .meant {
      fill: var(--brand-strong);
    }
    .other {
      fill: var(--track-off);
    }
  `,
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChannelPlaceComponent {
  readonly device = input.required<TemplateDevice>();
  /** In the device's list of channels, from 0. */
  readonly place = input.required<number>();

  protected readonly plate = PLATE;
  protected readonly keys = computed(() => {
    const device = this.device();
    const group = getDeviceType(device);
    // A gateway's list names the gateway itself before its lights.
    const keys = device.iconDevice.filter(
      ({ isGateway }) => isGateway || group === 'switch' || group === 'curtain',
    );
    const meant = keys.indexOf(device.iconDevice[this.place()]);
    if (meant < 0) return [];
    const paths = plateKeys(group === 'curtain' ? 'curtain' : 'switch', keys.length);
    return paths.map((path, index) => ({ path, isMeant: index === meant }));
  });
}
