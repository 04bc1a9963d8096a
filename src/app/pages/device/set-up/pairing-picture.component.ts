/*
 * Draws a device in one of two ways: types that isWifiDevice accepts get the inline lock, the rest
 * the shared device picture with its held attribute. The host's --size gives the lock its width
 * and the other picture its margin. The keypad is four strokes, 41 units long and dashed 0 20 with
 * round caps, so dots fall at 0, 20 and 40: three keys a row.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import { isWifiDevice } from '../../../service/device/type-lists';

/** A device while it is put into pairing mode: a lock with its keypad lit, all others with a key held. */
@Component({
  selector: 'app-pairing-picture',
  template: `
    @if (isLock()) {
      <svg viewBox="-115 -115 230 230" aria-hidden="true">
        <rect x="-52" y="-110" width="104" height="220" rx="34" fill="var(--ink)" />
        <circle cy="-74" r="17" fill="var(--veil)" />
        <circle cy="-74" r="10" fill="var(--cool)" />
        <circle cx="-3.5" cy="-77.5" r="3" fill="var(--cool-glow)" />
        <path class="keys" d="M-20-34h41M-20-16h41M-20 2h41M-20 20h41" />
        <circle cy="66" r="24" fill="var(--veil)" />
        <rect x="-92" y="55" width="108" height="26" rx="13" fill="var(--ink-faint)" />
        <rect x="-92" y="52" width="108" height="25" rx="12.5" fill="var(--track-off)" />
      </svg>
    } @else {
      <app-device-picture held [type]="type()" />
    }
  `,
  styles: `
    :host {
      --size: min(76vw, 300px, 36vh);

      @media (max-height: 600px) and (orientation: portrait) {
        --size: 27vh;
      }
    }

    // The finger reaches out of it, and is to cover no word below.
    app-device-picture {
      margin-bottom: calc(var(--size) * 0.2);
    }

    svg {
      display: block;
      width: var(--size);
    }

    .keys {
      stroke: var(--glow);
      stroke-width: 8;
      stroke-linecap: round;
      stroke-dasharray: 0 20;
    }
  `,
  imports: [DevicePictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PairingPictureComponent {
  readonly type = input.required<string>();

  /**
   * The list of Wi-Fi types decides what counts as a lock here, so a type that joins that list
   * also gets the keypad drawing.
   */
  protected readonly isLock = computed(() => isWifiDevice(this.type()));
}
