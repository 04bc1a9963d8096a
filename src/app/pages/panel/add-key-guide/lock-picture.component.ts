import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { mdiFingerprint } from '@mdi/js';
import { PRESSES } from '../../../service/lock/enrolment';

export type LockFace = 'video' | 'keypad' | 'older';

/** The keys that open a lock's menu. */
const MENU_KEYS: Record<LockFace, string> = { video: '', keypad: '*#', older: '#' };
const PRINT_STEPS = 5;

/** A lock from the front: its keypad, or with `presses` its sensor, which fills as the finger is learned. */
@Component({
  selector: 'app-lock-picture',
  templateUrl: './lock-picture.component.html',
  styleUrl: './lock-picture.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LockPictureComponent {
  readonly face = input.required<LockFace>();
  readonly presses = input<number>();

  protected readonly PRINT = mdiFingerprint;
  protected readonly ARCS = Array.from({ length: PRESSES }, (_, press) => (press * 360) / PRESSES);
  protected readonly fingerprintStep = computed(() =>
    Math.round(((this.presses() ?? 0) * PRINT_STEPS) / PRESSES),
  );
  protected readonly keys = computed(() =>
    [...'123456789*0#'].map((sign, place) => ({
      sign,
      at: `translate(${103 + (place % 3) * 62} ${134 + Math.floor(place / 3) * 58})`,
      isLit: MENU_KEYS[this.face()].includes(sign),
    })),
  );
}
