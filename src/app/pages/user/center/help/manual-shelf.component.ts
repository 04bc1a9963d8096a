import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IconComponent } from '../../../../components/icon/icon.component';
import type { ManualEntry } from './manuals';

/** Manuals as booklets, two and two. */
@Component({
  selector: 'app-manual-shelf',
  template: `
    @for (entry of entries(); track $index) {
      <button type="button" (click)="opened.emit($index)">
        <app-icon [picture]="entry.icon" [size]="56" />
        <app-icon class="book" name="book" [size]="18" />
        {{ breakable(entry.name) }}
      </button>
    }
  `,
  styleUrl: './manual-shelf.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ManualShelfComponent {
  readonly entries = input.required<readonly ManualEntry[]>();
  /** The place of the one that was tapped. */
  readonly opened = output<number>();

  /** "K241/K251/K265" may break after a slash, rather than within a model's name. */
  protected readonly breakable = (name: string) => name.replaceAll('/', '/\u200b');
}
