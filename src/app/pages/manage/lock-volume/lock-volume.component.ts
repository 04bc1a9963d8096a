/*
 * Lets the user choose how loud a lock speaks, and goes back when the command is done. Locks
 * number their volumes differently, so a report is turned into a word by `lockWords` and then into
 * one of the page's levels. `volume` wraps this setting and shares its `set`.
 */
import { Component, computed } from '@angular/core';
import type { Setting } from '../../../components/setting-rows/setting';
import { isK251Lock, isK481Lock } from '../../../service/device/type-lists';
import { numberOf } from '../../../utils/number-of';
import { lockWords } from '../equip-detail/device-facts';
import { ShareModule } from '../../share/share.module';
import { LockFigureComponent } from '../lock-settings/lock-figure.component';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

const LEVELS = [
  { name: 'high', value: 4 },
  { name: 'middle', value: 2 },
  { name: 'low', value: 1 },
  { name: 'mute', value: 0 },
].map((level) => ({
  ...level,
  label: `device.lock_panel.${level.name}`,
  icon: `volume-${level.name}`,
}));

/** How loud a lock speaks. */
@Component({
  selector: 'app-lock-volume',
  templateUrl: './lock-volume.component.html',
  imports: [ShareModule, SettingsFrameComponent, LockFigureComponent],
})
export class LockVolumeComponent extends LockSettingsPage {
  protected override readonly trackedAs = 'lockVolume';
  /** The waves on each side of the drawing: how far out, and the volume from which each is heard. */
  protected readonly WAVES = [
    { path: 'M82-57a100 100 0 0 1 0 114M-82-57a100 100 0 0 0 0 114', from: 1 },
    { path: 'M112-62a128 128 0 0 1 0 124M-112-62a128 128 0 0 0 0 124', from: 2 },
    { path: 'M139-71a156 156 0 0 1 0 142M-139-71a156 156 0 0 0 0 142', from: 4 },
  ];

  readonly levels = computed(() => {
    const canBeMute = isK251Lock(this.device()) || isK481Lock(this.device());
    // Only mute has the falsy value 0, so the other levels pass for every lock.
    return LEVELS.filter(({ value }) => value || canBeMute);
  });

  private readonly told = this.setting<number>({
    read: ({ volume }) => {
      if (volume === undefined) return undefined;
      // The word depends on the lock as well as on the number: where a reported 0 is "low", the
      // result is 1. A volume without a matching word stays the number it is.
      const word = lockWords({ ...this.device(), volume }).volume;
      return LEVELS.find(({ name }) => name === word)?.value ?? numberOf(volume);
    },
    otherwise: LEVELS[0].value,
    // `content` is 0 for a volume; the language page sends 1.
    send: (volume) =>
      this.api.deviceConfig(this.device().id, this.lockCommand({ content: 0, volume })),
    success: false,
    done: () => this.onBack(),
  });

  /** Nothing is marked for a lock whose scale is unknown. */
  readonly volume: Setting<number> = Object.assign(
    () => (lockWords(this.device()).volume ? this.told() : undefined),
    { set: this.told.set },
  );
}
