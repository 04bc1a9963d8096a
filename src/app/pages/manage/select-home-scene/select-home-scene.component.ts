/*
 * Sets up the same shared screen picker for scenes. It differs from its sibling for devices in the
 * part and the three text keys alone, so a change in behaviour belongs in the base class and
 * reaches both.
 */
import { Component } from '@angular/core';
import { PanelScreenComponent } from '../../../components/panel-screen/panel-screen.component';
import { ShareModule } from '../../share/share.module';
import { type PickerWords, ScreenPicker } from '../touch-panel/screen-picker';

/** The scenes on a touch panel's screen. */
@Component({
  selector: 'app-select-home-scene',
  templateUrl: '../touch-panel/screen-picker.html',
  styleUrl: '../touch-panel/screen-picker.scss',
  imports: [ShareModule, PanelScreenComponent],
})
export class SelectHomeSceneComponent extends ScreenPicker {
  protected readonly part = 'scene';
  protected readonly words: PickerWords = {
    title: 'gateway_manage.add_home_scene',
    none: 'scene.no_scene',
    tooMany: 'over_six_scenes',
  };
}
