import { Component, inject, signal, viewChild } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import type { ViewDidEnter, ViewWillEnter } from '@ionic/angular/common';
import { HeaderBarComponent } from '../../components/header-bar/header-bar.component';
import { RoomPictureComponent } from '../../components/room-picture/room-picture.component';
import { MessageService } from '../../service/helper/message.service';
import { HomeService } from '../../service/home.service';
import type { HomeRecord } from '../../service/model/home';
import { KeptPagesDirective } from '../../service/navigator/kept-pages.directive';
import { ShareModule } from '../share/share.module';
import { DashboardComponent } from './dashboard/dashboard.component';

/** The home by room. On a wide screen the pages of its devices open beside it. */
@Component({
  selector: 'app-home',
  templateUrl: './home.page.html',
  styleUrl: './home.page.scss',
  imports: [
    ShareModule,
    IonRouterOutlet,
    KeptPagesDirective,
    HeaderBarComponent,
    DashboardComponent,
    RoomPictureComponent,
  ],
})
export class HomePage implements ViewWillEnter, ViewDidEnter {
  private readonly home = inject(HomeService);
  private readonly messages = inject(MessageService);

  protected readonly dashboard = viewChild(DashboardComponent);
  readonly homeList = signal<readonly HomeRecord[]>([]);
  readonly homeId = signal('');

  ionViewWillEnter(): void {
    this.homeList.set(this.home.getHomeListFromStorage());
    this.homeId.set(this.home.getHomeId() ?? '');
  }

  ionViewDidEnter(): void {
    this.messages.sendMessage({ source: 'home', action: 'update' });
  }
}
