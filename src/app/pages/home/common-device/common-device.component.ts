/*
 * Offers the favourites as cards while the screen has two panes, and an empty list otherwise. The
 * screen listener writes one signal from which the list is computed, so with one pane CardList
 * isn't even asked.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  signal,
} from '@angular/core';
import { hasTwoPanes, onTwoPanesChange } from '../../../platform/screen';
import { ShareModule } from '../../share/share.module';
import { CardGridComponent } from '../card-grid/card-grid.component';
import { CardList } from '../card-list';
import { FavouritesHintComponent } from '../favourites-hint/favourites-hint.component';

/** The favourites beside the home page. Where there is no room for them, they are one of its slides. */
@Component({
  selector: 'app-common-device',
  templateUrl: './common-device.component.html',
  styleUrl: './common-device.component.scss',
  imports: [ShareModule, CardGridComponent, FavouritesHintComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: 'scroller' },
})
export class CommonDeviceComponent {
  private readonly list = inject(CardList);

  protected readonly isShown = signal(hasTwoPanes());
  readonly equipments = computed(() => (this.isShown() ? this.list.getFavouritesPage() : []));

  constructor() {
    // onTwoPanesChange returns the function that ends the listening. Without it, the listener
    // would go on writing to a component that is gone.
    inject(DestroyRef).onDestroy(onTwoPanesChange((twoPanes) => this.isShown.set(twoPanes)));
  }
}
