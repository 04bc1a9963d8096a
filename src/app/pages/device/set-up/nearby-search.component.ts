import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import type { IconName } from '../../../components/icon/icon.component';
import { ShareModule } from '../../share/share.module';

/** Where the first finds show on the radar: nothing tells where they really are. */
const BLIPS = ['54 -98', '-85 37', '88 69', '-66 -90', '-12 112'];

/** A radar that turns, and below it what has been found. */
@Component({
  selector: 'app-nearby-search',
  templateUrl: './nearby-search.component.html',
  styleUrl: './nearby-search.component.scss',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NearbySearchComponent<Found extends { name?: string }> {
  readonly icon = input.required<IconName>();
  readonly found = input.required<readonly Found[]>();
  readonly notFound = input(false);
  /** Nothing searches any more. */
  readonly isOver = input(false);
  readonly again = output();
  readonly pick = output<Found>();

  protected readonly blips = computed(() => BLIPS.slice(0, this.found().length));
}
