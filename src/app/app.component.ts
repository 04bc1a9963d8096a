/*
 * Starts the app's services and then opens the first page. The constructor sets up storage,
 * logging and the listeners, and lastly calls `openFirstPage`, which waits for the texts before it
 * navigates. As the router's own initial navigation is disabled in the app config, no route opens
 * until then. What happens meanwhile reaches the template through signals.
 */
import { Component, inject, signal } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { environment } from '../environments/environment';
import { KeyboardInput } from './components/secure-keyboard/keyboard-input';
import { ToastWidgetComponent } from './components/toast-widget/toast-widget.component';
import { EventBusService } from './service/event/event-bus.service';
import { LogService } from './service/log.service';
import { KeptPagesDirective } from './service/navigator/kept-pages.directive';
import { NavigatorService, type PageParams } from './service/navigator/navigator.service';
import { FirstPage } from './service/navigator/preload-when-idle';
import { PhoneKeyboardService } from './service/phone-keyboard.service';
import { StorageService } from './service/storage.service';
import { TextService } from './service/text.service';
import { UserService } from './service/user.service';
import { BackButton } from './shell/back-button';
import { Background } from './shell/background';
import { DeepLinks } from './shell/deep-links';
import { PageFocus } from './shell/page-focus';
import { RootListenersComponent } from './shell/root-listeners.component';
import { StatusBar } from './shell/status-bar';

/** The root of all screens: created once, it lives for the whole run. */
@Component({
  selector: 'app-root',
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
  imports: [
    IonApp,
    IonRouterOutlet,
    KeptPagesDirective,
    RootListenersComponent,
    ToastWidgetComponent,
  ],
})
export class AppComponent {
  /**
   * Field initialisers run before the constructor body, so these services already exist when
   * `StorageService.init()` is called there.
   */
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly user = inject(UserService);
  private readonly statusBar = inject(StatusBar);

  protected readonly secureKeyboardVisible = inject(KeyboardInput).visible;
  protected readonly statusbarHeight = this.statusBar.height;
  protected readonly statusbarRoom = this.statusBar.room;
  protected readonly hasFirstPage = signal(false);
  /** `app_ready` has come, perhaps before those who act on it were loaded. */
  protected readonly isAppReady = signal(false);

  /**
   * `inject` works only while the component is being created. Code that runs later, such as
   * `openFirstPage` after its `await` or the `openPage` listener, therefore uses the fields.
   */
  constructor() {
    const log = inject(LogService);
    // This replaces the function for the whole window, libraries included. The other console
    // methods still write.
    if (environment.production) console.log = () => undefined;
    inject(StorageService).init();
    inject(DeepLinks).listen();
    log.init();
    log.log('AppComponent apiBase', environment.apiBase);
    inject(PhoneKeyboardService).listen();
    this.statusBar.init();
    inject(Background).listen();
    inject(BackButton).listen();
    inject(PageFocus).listen();
    inject(EventBusService).subscribe('app_ready', () => this.isAppReady.set(true));
    void inject(FirstPage).painted.then(() => this.hasFirstPage.set(true));
    // Runs at once up to its first `await`, so the language is read while the constructor is still
    // busy. It stays below the calls that set up storage and the listeners.
    void this.openFirstPage();
    // The event's detail is an argument list: `['/gallery', params]` becomes
    // `navigateForward('/gallery', params)`.
    if (SIMULATED_PHONE) {
      // The way to the installer's pages that no screen opens.
      document.addEventListener('openPage', (event) =>
        this.navigator.navigateForward(...(event as CustomEvent<[string, PageParams]>).detail),
      );
    }
  }

  private async openFirstPage(): Promise<void> {
    // Navigating before this has finished would open a page whose texts are not there yet.
    await this.texts.use(this.user.getCurrentLang());
    // On a simulated phone the address in the browser wins: `/gallery/buttons;size=2` opens
    // `/gallery/buttons`, as the match ends at the semicolon. `/galleryx` doesn't match, and then
    // the access token decides.
    this.navigator.navigateRoot(
      workshopPage() ?? (this.user.getAccessToken() ? '/welcome' : '/login'),
    );
  }
}

/** Builds with a simulated phone also open at the pages on which widgets and navigation are tried. */
const workshopPage = () =>
  SIMULATED_PHONE ? /^\/(gallery|playground)\b[^;]*/.exec(location.pathname)?.[0] : undefined;
