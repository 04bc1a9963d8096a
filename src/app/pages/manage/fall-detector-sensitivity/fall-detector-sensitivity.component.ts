/*
 * Shows and changes how closely a fall detector watches, with an on/off state and a level that
 * both rest on one number. The number is read from the device's payload and sent back through
 * configure, and the state and the label are worked out from it, so neither can drift from what
 * the device reports.
 */
import { Component, computed } from '@angular/core';
import type { Setting } from '../../../components/setting-rows/setting';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import { SENSITIVITY_LEVELS } from '../../../service/device/capabilities';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

const OFF = 0;
/**
 * The first level in the list is the one that switching on chooses.
 */
const [{ value: LOW }] = SENSITIVITY_LEVELS;

/** Whether a fall detector watches for falls, and how closely: one value tells both. */
@Component({
  selector: 'app-fall-detector-sensitivity',
  templateUrl: './fall-detector-sensitivity.component.html',
  imports: [ShareModule, SettingsFrameComponent, WheelPickerComponent],
})
export class FallDetectorSensitivityComponent extends SettingsPage {
  protected override readonly trackedAs = 'FallDetector';
  protected readonly SENSITIVITY_LEVELS = SENSITIVITY_LEVELS;
  protected readonly levels = [
    { value: false, label: 'scene_panel.off' },
    { value: true, label: 'scene_panel.on' },
  ];

  readonly sensitivity = this.setting<number>({
    read: ({ payload }) => numberOf(payload?.sensitivity),
    send: (sensitivity) => this.configure({ sensitivity }),
  });
  readonly selectLevel = computed(() => labelOf(this.sensitivity()));
  readonly isOn: Setting<boolean> = Object.assign(() => isOn(this.sensitivity()), {
    // Choosing the state it already has passes nothing on, so a second "on" can't drop a higher
    // level to the first one. From an unknown level, where the state is undefined, both choices
    // are passed on.
    set: (on: boolean) => on !== this.isOn() && this.sensitivity.set(on ? LOW : OFF),
  });
}

const labelOf = (level?: number) => SENSITIVITY_LEVELS.find(({ value }) => value === level)?.label;

/** Nothing for a level that the app doesn't know. */
const isOn = (level?: number) => (level === OFF ? false : labelOf(level) ? true : undefined);
