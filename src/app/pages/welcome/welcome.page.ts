import { Component, inject } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { ShareModule } from '../share/share.module';

@Component({
  selector: 'app-welcome',
  template: `<ion-content
    ><h1>{{ 'welcome.default' | translate }}</h1></ion-content
  >`,
  imports: [ShareModule],
})
export class WelcomePage implements ViewDidEnter {
  private readonly navigator = inject(NavigatorService);

  ionViewDidEnter(): void {
    this.navigator.navigateRoot('/myHome');
  }
}
