import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { hasTwoPanes, onTwoPanesChange } from '../../../platform/screen';
import { type AppMessage, MessageService } from '../../../service/helper/message.service';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { CardGridComponent } from '../card-grid/card-grid.component';
import { type Card, CardList } from '../card-list';
import { FavouritesHintComponent } from '../favourites-hint/favourites-hint.component';
import { homeChange } from '../home-change';

/** The favourites beside the home page. Where there is no room for them, they are one of its slides. */
@Component({
  selector: 'app-common-device',
  templateUrl: './common-device.component.html',
  styleUrl: './common-device.component.scss',
  imports: [ShareModule, CardGridComponent, FavouritesHintComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: 'scroller' },
})
export class CommonDeviceComponent implements ViewWillEnter, ViewWillLeave {
  private readonly messages = inject(MessageService);
  private readonly list = new CardList();
  private visit = new Visit();

  readonly equipments = signal<readonly Card[]>([]);
  protected readonly isShown = signal(hasTwoPanes());

  constructor() {
    inject(DestroyRef).onDestroy(
      onTwoPanesChange((twoPanes) => {
        this.isShown.set(twoPanes);
        this.initData();
      }),
    );
  }

  ionViewWillEnter(): void {
    this.visit = new Visit();
    this.initData();
    this.visit.add(this.messages.getMessage().subscribe((message) => this.onMessage(message)));
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  initData(): void {
    if (this.isShown()) this.equipments.set(this.list.getFavouritesPage());
  }

  private onMessage(message: AppMessage): void {
    const change = this.isShown() && homeChange(message);
    const cards = change === 'device' && this.list.refresh();
    if (cards) this.equipments.set(cards);
    else if (change) this.initData();
  }
}
