import { Directive } from '@angular/core';
import type { Control } from '../../../service/cmd/control.service';
import type { LightPayload } from '../../../service/model/device';
import { SwitchPanel } from '../panel-frame/switch-panel';

/** A light that fades reports where it is on its way. */
const FADE_MS = 2000;

/** A channel that gives light: on and off, colour temperature and brightness, both from 1 to 100. */
@Directive()
export abstract class LightPanel extends SwitchPanel<LightPayload> {
  readonly lightTemp = this.dimming('lightTemp');
  readonly lightLevel = this.dimming('lightLevel');

  /** The first touch already counts: the light still tells of its last change. */
  onSliderTouchStart(): void {
    this.hold(FADE_MS);
  }

  /** Tells the user why, if not. */
  protected canDim(): boolean {
    return this.discover.canDeviceEdit(this.device());
  }

  private dimming(kind: 'lightTemp' | 'lightLevel'): Control<number | undefined> {
    return this.control({
      told: () => {
        const value = this.device().payload?.[kind]?.[this.switchIndex()];
        return value === undefined ? undefined : Math.max(0, value);
      },
      send: (value) => this.sendToChannel(kind, value),
      allowed: () => this.canDim(),
      holdMs: FADE_MS,
    });
  }
}
