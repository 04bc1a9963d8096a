import { Component, inject, signal } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { environment } from '../environments/environment';
import { KeyboardInput } from './components/secure-keyboard/keyboard-input';
import { SecureKeyboardComponent } from './components/secure-keyboard/secure-keyboard.component';
import { ToastWidgetComponent } from './components/toast-widget/toast-widget.component';
import { BackButton } from './root/back-button';
import { StatusBar } from './root/status-bar';
import { LogService } from './service/log.service';
import { KeptPagesDirective } from './service/navigator/kept-pages.directive';
import { NavigatorService } from './service/navigator/navigator.service';
import { PhoneKeyboardService } from './service/phone-keyboard.service';
import { StorageService } from './service/storage.service';
import { TextService } from './service/text.service';
import { UserService } from './service/user.service';

/** The root of all screens: created once, it lives for the whole run. */
@Component({
  selector: 'app-root',
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
  imports: [
    IonApp,
    IonRouterOutlet,
    KeptPagesDirective,
    SecureKeyboardComponent,
    ToastWidgetComponent,
  ],
})
export class AppComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly user = inject(UserService);
  private readonly statusBar = inject(StatusBar);
  protected readonly secureKeyboardVisible = inject(KeyboardInput).visible;
  protected readonly hasPage = signal(false);
  protected readonly statusbarHeight = this.statusBar.height;

  constructor() {
    const log = inject(LogService);
    if (environment.production) console.log = () => undefined;
    inject(StorageService).init();
    log.init();
    log.log('AppComponent apiBase', environment.apiBase);
    inject(PhoneKeyboardService).listen();
    this.statusBar.init();
    inject(BackButton).listen();
    void this.openFirstPage(inject(TextService));
  }

  private async openFirstPage(texts: TextService): Promise<void> {
    await texts.use(this.user.getCurrentLang());
    this.navigator.navigateRoot(
      workshopPage() ?? (this.user.getAccessToken() ? '/welcome' : '/login'),
    );
  }
}

/** Builds with a simulated phone also open at the pages on which widgets and navigation are tried. */
const workshopPage = () =>
  SIMULATED_PHONE ? /^\/(gallery|playground)\b[^;]*/.exec(location.pathname)?.[0] : undefined;
