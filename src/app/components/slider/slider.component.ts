import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { Setting } from '../setting-rows/setting';

/** From the track's end to the middle of the knob. */
const INSET = 18;
/** A finger this near to the knob takes hold of it, and the knob doesn't jump under the finger. */
const GRASP = 22;
/** Less than this is a tap, or the start of scrolling the page. */
const SLACK = 4;

interface Drag {
  /** Of the finger that holds the knob: another one beside it moves nothing. */
  pointerId: number;
  from: number;
  /** From the finger to the knob. */
  offset: number;
  before: number | null | undefined;
}

/**
 * A value that the finger sets; it hears nothing while it is held. A device's value is given as its control or setting,
 * `<app-slider label="…" [control]="level" />`, any other as `[value]="level" (settle)="save($event)"`:
 * then the knob stays where the finger has put it until `value` changes.
 */
@Component({
  selector: 'app-slider',
  templateUrl: './slider.component.html',
  styleUrl: './slider.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SliderComponent {
  readonly label = input.required<string>();
  /** What stands under the ends. */
  readonly start = input('');
  readonly end = input('');
  readonly min = input(1);
  readonly max = input(100);
  readonly step = input(1);
  readonly unit = input('%');
  readonly kind = input<'level' | 'temperature' | 'plain'>('level');
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Where the knob is may be true no more, so it is drawn faintly, and says no value until it is moved. */
  readonly rests = input(false, { transform: booleanAttribute });
  readonly value = input<number | null>();
  readonly control = input<Setting<number>>();
  /** A finger that rests for this long on its way has settled, too; so a light can follow it. */
  readonly restMs = input(0);

  /** Each new value under the finger. */
  readonly move = output<number>();
  /** The finger has gone, and the value is another than the one told before. */
  readonly settle = output<number>();

  private readonly given = computed(() => this.control()?.() ?? this.value());
  protected readonly isMoving = signal(false);
  /** Where the knob is, also under the finger: for a picture that follows it. */
  readonly shown = linkedSignal<number | null | undefined, number | null | undefined>({
    source: this.given,
    computation: (value, shown) => (this.drag ? shown?.value : value),
  });
  /** The value under a moving finger, for a picture that follows it. */
  readonly held = computed(() => (this.isMoving() ? (this.shown() ?? undefined) : undefined));
  protected readonly text = computed(() => {
    const shown = this.shown();
    if (this.rests() && !this.isMoving()) return '';
    return typeof shown === 'number' ? `${shown}${this.unit()}` : '';
  });
  /** Where the knob is, from 0 to 1. */
  protected readonly at = computed(() => {
    const share = ((this.shown() ?? this.min()) - this.min()) / (this.max() - this.min());
    return Math.max(0, Math.min(1, share));
  });

  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  private drag?: Drag;
  private rest?: ReturnType<typeof setTimeout>;
  private told?: number | null;

  /** Puts the knob back to `value`, even from under the finger: what was set can't be. */
  reset(): void {
    this.letGo();
    this.shown.set(this.given());
  }

  protected grasp(event: PointerEvent): void {
    if (this.disabled() || this.drag || event.button) return;
    const { left, width } = this.lane();
    const offset = left + this.at() * width - event.clientX;
    this.drag = {
      pointerId: event.pointerId,
      from: event.clientX,
      offset: Math.abs(offset) <= GRASP ? offset : 0,
      before: this.shown(),
    };
    this.told = this.drag.before;
    this.track().nativeElement.setPointerCapture(event.pointerId);
  }

  protected follow({ clientX, pointerId }: PointerEvent): void {
    if (this.drag?.pointerId !== pointerId) return;
    if (!this.isMoving() && Math.abs(clientX - this.drag.from) < SLACK) return;
    this.isMoving.set(true);
    this.put(this.valueAt(clientX + this.drag.offset));
  }

  protected release({ clientX, pointerId }: PointerEvent): void {
    if (this.drag?.pointerId !== pointerId) return;
    const { offset } = this.drag;
    if (this.isMoving() || !offset) this.put(this.valueAt(clientX + offset));
    this.letGo();
    this.tell();
  }

  /** The page scrolls instead. */
  protected cancel({ pointerId }: PointerEvent): void {
    if (this.drag?.pointerId !== pointerId) return;
    const { before } = this.drag;
    if (typeof before === 'number') this.put(before);
    else this.shown.set(before);
    this.letGo();
    this.tell();
  }

  /** By keyboard or screen reader. */
  protected nudge(event: Event): void {
    if (!this.rest) this.told = this.shown();
    const field = event.target as HTMLInputElement;
    this.put(field.valueAsNumber);
    if (!this.restMs()) this.tell();
    // A step that was taken back at once is no change for the binding.
    field.value = String(this.shown() ?? this.min());
  }

  private put(value: number): void {
    if (value === this.shown()) return;
    this.shown.set(value);
    this.move.emit(value);
    clearTimeout(this.rest);
    if (this.restMs()) this.rest = setTimeout(() => this.tell(), this.restMs());
  }

  private tell(): void {
    this.rest = undefined;
    const value = this.shown();
    const control = this.control();
    if (typeof value === 'number' && value !== this.told) {
      this.told = value;
      this.settle.emit(value);
      if (control?.set(value) === false) this.reset();
    }
    // It may have sprung back under the finger.
    if (control && !this.drag) this.shown.set(this.given());
  }

  private letGo(): void {
    clearTimeout(this.rest);
    this.rest = undefined;
    this.drag = undefined;
    this.isMoving.set(false);
  }

  private valueAt(x: number): number {
    const { left, width } = this.lane();
    const share = Math.max(0, Math.min(1, (x - left) / width));
    return this.min() + Math.round((share * (this.max() - this.min())) / this.step()) * this.step();
  }

  /** Where the middle of the knob can be. */
  private lane(): { left: number; width: number } {
    const { left, width } = this.track().nativeElement.getBoundingClientRect();
    return { left: left + INSET, width: width - 2 * INSET };
  }
}
