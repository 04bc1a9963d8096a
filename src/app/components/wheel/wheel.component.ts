import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterNextRender,
  inject,
  input,
  model,
} from '@angular/core';

const KEY_STEPS: Readonly<Partial<Record<string, number>>> = { ArrowUp: -1, ArrowDown: 1 };

/**
 * One of a row of numbers, chosen by turning: `<app-wheel label="Hour" [max]="23" [(value)]="hour" />`.
 * It opens at its value, so make it when it comes into sight.
 */
@Component({
  selector: 'app-wheel',
  template: `
    @for (number of numbers; track number) {
      <!-- eslint-disable-next-line @angular-eslint/template/click-events-have-key-events -- the list has the keys -->
      <div
        tabindex="-1"
        role="option"
        [attr.aria-selected]="number === value()"
        (click)="turnTo(number)"
      >
        {{ textOf(number) }}
      </div>
    }
  `,
  styleUrl: './wheel.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    role: 'listbox',
    tabindex: '0',
    '[attr.aria-label]': 'label()',
    '(scroll)': 'onScroll()',
    '(keydown)': 'onKey($event)',
  },
})
export class WheelComponent {
  readonly value = model.required<number>();
  readonly min = input(0);
  readonly max = input.required<number>();
  /** Fills up with zeros. */
  readonly digits = input(1);
  readonly unit = input('');
  /** Stand in place of the numbers, by their value. */
  readonly words = input<readonly string[]>([]);
  readonly label = input.required<string>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    // A dialog moves what it holds as it opens, and that forgets the position.
    afterNextRender(() => requestAnimationFrame(() => this.turnTo(this.value())));
  }

  protected get numbers(): number[] {
    return Array.from({ length: this.max() - this.min() + 1 }, (_, place) => this.min() + place);
  }

  protected textOf(number: number): string {
    return this.words()[number] ?? String(number).padStart(this.digits(), '0') + this.unit();
  }

  protected turnTo(number: number): void {
    this.take(number);
    this.element.scrollTop = (this.value() - this.min()) * this.rowHeight;
  }

  protected onScroll(): void {
    if (this.rowHeight) this.take(this.min() + Math.round(this.element.scrollTop / this.rowHeight));
  }

  protected onKey(event: KeyboardEvent): void {
    const step = KEY_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    this.turnTo(this.value() + step);
  }

  private take(number: number): void {
    this.value.set(Math.min(this.max(), Math.max(this.min(), number)));
  }

  private get rowHeight(): number {
    return (this.element.firstElementChild as HTMLElement).offsetHeight;
  }
}
