import { Component, computed, inject } from '@angular/core';
import { controlDevice } from '../../../service/cmd/control-device';
import { channelName, ownChannel } from '../../../service/device/channels';
import { isPanelGateway } from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { channelIcons } from '../../../utils/device-icon-util';
import { ShareModule } from '../../share/share.module';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { SwitchPanel } from '../panel-frame/switch-panel';

/** One channel of a wall switch, or one of the lights that a gateway has built in. */
@Component({
  selector: 'app-switch-one-gang',
  templateUrl: './switch-one-gang.component.html',
  styleUrl: './switch-one-gang.component.scss',
  imports: [ShareModule, PanelFrameComponent],
})
export class SwitchOneGangComponent extends SwitchPanel {
  private readonly texts = inject(TextService);

  readonly deviceName = computed(() => {
    const [device, channel] = [this.device(), this.switchIndex()];
    if (!device.id) return '';
    const isBuiltIn = this.uiData.getDeviceParts(device.id).some((part) => !this.isOwnPart(part));
    if (!isBuiltIn) return channelName(device, channel);
    // The list begins with the gateway itself.
    const name = channelIcons(device.icon)?.[channel]?.name;
    return name || `${this.texts.get('device_default_name.Switch_1gang')}${channel}`;
  });
  protected readonly shines = computed(() => this.isOn() && !this.isOffline());
  /** By the picture that the user has chosen: a fan or a pump gets no lamp. */
  protected readonly isLamp = computed(() => {
    const device = this.device();
    const { icon } = channelIcons(device.icon)
      ? (ownChannel(device, this.switchIndex()) ?? {})
      : device;
    return /lamp|light|chandelier/.test(icon ?? '');
  });

  /** A gateway shares its id with its lights. */
  protected override isOwnPart({ type }: Readonly<DeviceRecord>): boolean {
    return !isPanelGateway(type);
  }

  protected override sendStatus(status: 0 | 1): boolean {
    const payload = { status: { [this.switchIndex()]: status } };
    return controlDevice(this.api, this.home, this.device(), payload);
  }
}
