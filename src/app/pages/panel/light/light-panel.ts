import { Directive, signal } from '@angular/core';
import type { SliderComponent } from '../../../components/slider/slider.component';
import type { LightPayload } from '../../../service/model/device';
import { SwitchPanel } from '../panel-frame/switch-panel';

export type Dimming = 'lightTemp' | 'lightLevel';

/** A light that fades reports where it is on its way. */
export const FADE_MS = 2000;

/** A channel that gives light: on and off, colour temperature and brightness, both from 1 to 100. */
@Directive()
export abstract class LightPanel extends SwitchPanel<LightPayload> {
  /** What was set last, by the finger or by the device. */
  readonly lightTemp = signal<number | undefined>(undefined);
  readonly lightLevel = signal<number | undefined>(undefined);

  /** The first touch already counts: the light still tells of its last change. */
  onSliderTouchStart(): void {
    this.hold(FADE_MS);
  }

  onChangeLevel(kind: Dimming, value: number, slider: SliderComponent): void {
    if (value === this[kind]()) return;
    if (!this.canDim()) {
      slider.reset();
      return;
    }
    this[kind].set(value);
    this.hold(FADE_MS);
    this.control({ [kind]: value });
  }

  /** Tells the user why, if not. */
  protected canDim(): boolean {
    return this.discover.canDeviceEdit(this.device());
  }

  protected override load(): void {
    super.load();
    for (const kind of ['lightTemp', 'lightLevel'] as const) {
      const value = this.device().payload?.[kind]?.[this.switchIndex()];
      this[kind].set(value === undefined ? undefined : Math.max(0, value));
    }
  }
}
