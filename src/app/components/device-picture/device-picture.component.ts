import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
} from '@angular/core';
import { rowOf } from '../../service/device/device-types';
import { FingerComponent } from '../finger/finger.component';
import { IconComponent } from '../icon/icon.component';

const threePins = (y: number) =>
  `M11 ${y}h2v3.6h-2zM7.7 ${y + 5.9}l1.8 1-1.7 3-1.8-1zM16.3 ${y + 5.9}l1.7 3-1.8 1-1.7-3z`;

/** The holes of sockets, on a grid of 24. */
const PINS: Partial<Record<string, string>> = {
  plug: threePins(6.5),
  'three-pin': threePins(6.5),
  'five-pin': `M8 4h2v3.6H8zM14 4h2v3.6h-2z${threePins(10)}`,
  usb: `${threePins(4)}M6 17.500h4.500v2H6zM13.500 17.500H18v2h-4.500z`,
};

/**
 * A device as it comes out of its box, as wide as the style `--size` says: wall plates with their keys,
 * every other type by its icon. `<app-device-picture type="Switch_2gang" held />`
 */
@Component({
  selector: 'app-device-picture',
  templateUrl: './device-picture.component.html',
  styleUrl: './device-picture.component.scss',
  imports: [FingerComponent, IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[attr.data-shape]': 'shape()', '[class.many]': 'keys().length > 4' },
})
export class DevicePictureComponent {
  readonly type = input.required<string>();
  /** A finger holds the key that starts the pairing. */
  readonly held = input(false, { transform: booleanAttribute });
  /** What the keys of a switch are for. */
  readonly icons = input<readonly string[]>([]);

  private readonly picture = computed(() => rowOf(this.type())?.picture ?? '');
  private readonly plate = computed(() => /^(\w+)-(\d)$/.exec(this.picture()));

  protected readonly pins = computed(() => PINS[this.picture()]);
  protected readonly shape = computed(() => this.plate()?.[1] ?? (this.picture() || 'other'));
  protected readonly hasHoles = computed(() => !!this.pins() || this.shape() === 'track');
  protected readonly keys = computed(() => Array.from({ length: Number(this.plate()?.[2] ?? 1) }));
  protected readonly heldKey = computed(() => {
    if (!this.held()) return undefined;
    return this.shape() === 'keys' ? 0 : Math.floor(this.keys().length / 2);
  });
}
