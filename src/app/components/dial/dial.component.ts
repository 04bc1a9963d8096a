import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { DegreeComponent } from '../degree/degree.component';

/** The track, in degrees of arc; the rest of the circle is the gap at its foot. */
const SWEEP = 270;
/** A finger this near to the knob takes hold of it, and the knob doesn't jump under the finger. */
const GRASP = 12;

interface Turn {
  pointerId: number;
  /** Where the finger was last. */
  finger: number;
  /** Where it has taken the knob. That may be beyond an end, so that crossing the gap doesn't lead to the other. */
  knob: number;
}

/**
 * A temperature that the finger turns; it hears nothing while it is held, and otherwise shows `value` alone:
 * `<app-dial label="…" [min]="16" [max]="30" [value]="target()" (settle)="target.set($event)" />`.
 * What stands inside is shown above the figures, and with the attribute `below` under them.
 */
@Component({
  selector: 'app-dial',
  templateUrl: './dial.component.html',
  styleUrl: './dial.component.scss',
  host: { '[class]': 'kind()', '[class.held]': 'held() !== undefined' },
  imports: [DegreeComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialComponent {
  readonly label = input.required<string>();
  readonly min = input.required<number>();
  readonly max = input.required<number>();
  /** One notch. */
  readonly step = input(0.5);
  /** Without one there is nothing to turn. */
  readonly value = input<number>();
  /** The word for no value. */
  readonly unknown = input('scene_panel.unknown');
  /** What it gives: warmth, cool air, or nothing just now. */
  readonly kind = input<'glow' | 'cool' | 'rest'>('glow');
  readonly disabled = input(false, { transform: booleanAttribute });

  /** The finger has gone, and has left another value than the one that was shown. */
  readonly settle = output<number>();

  protected readonly held = signal<number | undefined>(undefined);
  protected readonly shown = computed(() => this.held() ?? this.value());
  protected readonly canTurn = computed(() => !this.disabled() && this.value() !== undefined);
  /** Where the knob is, from 0 to 1. */
  protected readonly at = computed(() =>
    within(((this.shown() ?? this.min()) - this.min()) / (this.max() - this.min())),
  );

  private turn?: Turn;

  protected grasp(event: PointerEvent): void {
    if (!this.canTurn() || this.turn || event.button) return;
    const finger = angleOf(event);
    if (finger < -GRASP || finger > SWEEP + GRASP) return;
    const knob = this.at() * SWEEP;
    const isOnKnob = Math.abs(finger - knob) <= GRASP;
    this.turn = { pointerId: event.pointerId, finger, knob: isOnKnob ? knob : finger };
    this.held.set(isOnKnob ? this.value() : this.valueAt(finger));
    (event.currentTarget as HTMLElement).setPointerCapture(event.pointerId);
  }

  protected follow(event: PointerEvent): void {
    const { turn } = this;
    if (turn?.pointerId !== event.pointerId) return;
    const finger = angleOf(event);
    turn.knob += ((finger - turn.finger + 540) % 360) - 180;
    turn.finger = finger;
    this.held.set(this.valueAt(turn.knob));
  }

  protected release(event: PointerEvent): void {
    if (this.turn?.pointerId !== event.pointerId) return;
    const held = this.held();
    this.turn = undefined;
    this.held.set(undefined);
    if (event.type === 'pointerup' && this.canTurn()) this.tell(held);
  }

  /** By keyboard or screen reader. */
  protected type(event: Event): void {
    const field = event.target as HTMLInputElement;
    const value = field.valueAsNumber;
    // A step that is not taken over is no change for the binding.
    field.value = String(this.value());
    this.tell(value);
  }

  private tell(value: number | undefined): void {
    if (value !== undefined && value !== this.value()) this.settle.emit(value);
  }

  private valueAt(angle: number): number {
    const notches = (within(angle / SWEEP) * (this.max() - this.min())) / this.step();
    return this.min() + Math.round(notches) * this.step();
  }
}

const within = (share: number): number => Math.max(0, Math.min(1, share));

/** Clockwise from the track's start; the gap is half before it and half after its end. */
function angleOf({ clientX, clientY, currentTarget }: PointerEvent): number {
  const { left, top, width } = (currentTarget as HTMLElement).getBoundingClientRect();
  const fromTop = Math.atan2(clientX - left - width / 2, top + width / 2 - clientY);
  return (fromTop * 180) / Math.PI + SWEEP / 2;
}
