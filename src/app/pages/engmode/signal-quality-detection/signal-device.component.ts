import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { SIGNAL_TEXTS } from './signal-help.component';
import type { SignalNode } from './signal-tree';

const SCENE_PANELS = [
  'SceneController',
  'SceneSwitch_2gang',
  'SceneSwitch_4gang',
  'SceneSwitch_6gang',
];

/** A device of the signal tree with the line that leads to it, and all that hang on it. */
@Component({
  selector: 'signal-device',
  templateUrl: './signal-device.component.html',
  styleUrl: './signal-device.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { role: 'listitem', '[class]': 'device().signal()', '[class.linked]': '!isPlain()' },
})
export class SignalDeviceComponent {
  private readonly navigator = inject(NavigatorService);

  readonly device = input.required<SignalNode>();
  /** In a list: without a line, and nothing to tap. */
  readonly isPlain = input(false);
  /** The name of this device was tapped, or of one below it. */
  readonly called = output<SignalNode>();

  protected readonly signalText = computed(() => SIGNAL_TEXTS[this.device().signal()]);
  protected readonly canNavigate = computed(() => SCENE_PANELS.includes(this.device().type));

  protected goToSubSignalPage(): void {
    const { place, name, icon, children } = this.device();
    const list = children().map(({ icon, name, signal, place, deviceId }) => ({
      icon,
      name,
      signal: signal(),
      place,
      deviceId,
    }));
    this.navigator.navigateForward('/engmode/sub-signal', {
      title: `${place}-${name}`,
      deviceName: name,
      deviceIcon: icon,
      list: JSON.stringify(list),
    });
  }
}
