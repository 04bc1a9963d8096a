/*
 * Draws one button for each name and marks the one at `index`. That is a two-way model: the
 * parent's value sets the mark, and a tap writes the new position back to the parent.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

/** Names side by side, of which one is chosen. They scroll sideways, from edge to edge of the page. */
@Component({
  selector: 'app-name-strip',
  template: `
    @for (name of names(); track $index) {
      <button
        #button
        type="button"
        [attr.aria-pressed]="$index === index()"
        (click)="choose($index, button)"
      >
        {{ name }}
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      margin: 0 calc(-1 * var(--space-4)) var(--space-2);
      padding: 0 9px;
      overflow-x: auto;
      scrollbar-width: none;
      scroll-padding: 0 var(--touch);
    }
    button {
      flex: none;
      min-width: var(--touch);
      min-height: var(--touch);
      padding: 0 11px;
      outline-offset: -3px;
      color: var(--ink-soft);
    }
    [aria-pressed='true'] {
      font: var(--text-title);
      font-weight: 700;
      color: var(--ink);
    }
  `,
  host: { role: 'group' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameStripComponent {
  readonly names = input.required<readonly string[]>();
  readonly index = model.required<number>();

  protected choose(index: number, button: HTMLElement): void {
    this.index.set(index);
    // With 'nearest', a button in full view stays put and one cut off moves just far enough. The
    // host's scroll-padding keeps a touch's width free beside it, so a neighbour remains in reach.
    button.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }
}
