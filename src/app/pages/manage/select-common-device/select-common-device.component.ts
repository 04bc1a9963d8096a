/*
 * Sets up the shared screen picker for devices. The base class and the shared template do the
 * work; this class supplies the part to be picked and the texts for the title, an empty list and
 * too many choices.
 */
import { Component } from '@angular/core';
import { PanelScreenComponent } from '../../../components/panel-screen/panel-screen.component';
import { ShareModule } from '../../share/share.module';
import { type PickerWords, ScreenPicker } from '../touch-panel/screen-picker';

/** The favourite devices on a touch panel's screen. */
@Component({
  selector: 'app-select-common-device',
  templateUrl: '../touch-panel/screen-picker.html',
  styleUrl: '../touch-panel/screen-picker.scss',
  imports: [ShareModule, PanelScreenComponent],
})
export class SelectCommonDeviceComponent extends ScreenPicker {
  protected readonly part = 'device';
  protected readonly words: PickerWords = {
    title: 'gateway_manage.add_common_device',
    none: 'scene.no_device',
    tooMany: 'over_eight_devices',
  };
}
