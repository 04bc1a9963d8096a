import { Component, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { ToastWidgetComponent } from './components/toast-widget/toast-widget.component';
import { BackButton } from './root/back-button';
import { LogService } from './service/log.service';
import { KeptPagesDirective } from './service/navigator/kept-pages.directive';
import { NavigatorService } from './service/navigator/navigator.service';
import { StorageService } from './service/storage.service';
import { TextService } from './service/text.service';
import { UserService } from './service/user.service';

/** The root of all screens: created once, it lives for the whole run. */
@Component({
  selector: 'app-root',
  templateUrl: './app.component.html',
  imports: [IonApp, IonRouterOutlet, KeptPagesDirective, ToastWidgetComponent],
})
export class AppComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly user = inject(UserService);

  constructor() {
    inject(StorageService).init();
    inject(LogService).init();
    inject(BackButton).listen();
    inject(TextService)
      .use(this.user.getCurrentLang())
      .then(() => this.navigator.navigateRoot(this.user.getAccessToken() ? '/welcome' : '/login'));
  }
}
