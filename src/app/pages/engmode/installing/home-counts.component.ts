/*
 * Shows four labelled numbers, building each translation key from the name of its count.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/**
 * Until counts are there, each number is a dash; a real 0 stays 0, because ?? replaces only null
 * and undefined. A new kind needs its entry in kinds, too.
 */
export type HomeCounts = Record<'room' | 'device' | 'scene' | 'auto', number>;

/** How much an installed home holds. */
@Component({
  selector: 'app-home-counts',
  template: `
    <dl class="group">
      @for (kind of kinds; track kind) {
        <div>
          <dt>{{ 'engmode.num_of_' + kind | translate }}</dt>
          <dd>{{ counts()?.[kind] ?? '–' }}</dd>
        </div>
      }
    </dl>
  `,
  styleUrl: './home-counts.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HomeCountsComponent {
  /** Missing until the gateway has told. */
  readonly counts = input.required<HomeCounts | undefined>();
  protected readonly kinds = ['room', 'device', 'scene', 'auto'] as const;
}
