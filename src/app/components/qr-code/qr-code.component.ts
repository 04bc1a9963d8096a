import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { encode } from 'uqr';

/** A text as a QR code on a white card, as wide as its host makes it. Without a text the card is empty. */
@Component({
  selector: 'app-qr-code',
  template: `
    @if (drawing(); as drawing) {
      <svg [attr.viewBox]="drawing.box" shape-rendering="crispEdges" aria-hidden="true">
        <path [attr.d]="drawing.path" />
      </svg>
    }
  `,
  styles: `
    :host {
      display: block;
      aspect-ratio: 1;
      border-radius: var(--radius-card);
      background: var(--card);
      box-shadow: var(--shadow);
    }
    svg {
      display: block;
      fill: var(--ink);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QrCodeComponent {
  readonly text = input.required<string>();

  protected readonly drawing = computed(() => this.text() && draw(this.text()));
}

function draw(text: string): { box: string; path: string } {
  const { size, data } = encode(text, { border: 4, ecc: 'M' });
  const squares = data.flatMap((row, y) =>
    row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : '')),
  );
  return { box: `0 0 ${size} ${size}`, path: squares.join('') };
}
