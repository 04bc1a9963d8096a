import { Component, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { TranslateService } from '@ngx-translate/core';
import { NavigatorService } from './service/navigator/navigator.service';

@Component({
  selector: 'app-root',
  template: '<ion-app><ion-router-outlet [swipeGesture]="false" /></ion-app>',
  imports: [IonApp, IonRouterOutlet],
})
export class AppComponent {
  constructor() {
    const navigator = inject(NavigatorService);
    inject(TranslateService)
      .use('en')
      .subscribe(() => navigator.navigateRoot('/login'));
  }
}
