/*
 * Gathers the providers with which the app is started: HTTP with its interceptor, the Ionic
 * settings, the router and the translations. The router gets the route list but doesn't navigate
 * by itself; the root component does that. The reuse and location strategies given here take the
 * place of Angular's defaults.
 */
import { LocationStrategy } from '@angular/common';
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import type { ApplicationConfig } from '@angular/core';
import {
  RouteReuseStrategy,
  provideRouter,
  withDisabledInitialNavigation,
  withPreloading,
} from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { provideTranslateHttpLoader } from '@ngx-translate/http-loader';
import { routes } from './app-routing.module';
import { phoneKind } from './platform/phone';
import { cloudInterceptor } from './service/api/my-http-interceptor';
import { myTransitionAnimation, overlayTransitions } from './service/common/transitions';
import { BrowserBackStrategy } from './service/navigator/browser-back';
import { PagePerAddress } from './service/navigator/page-per-address';
import { PreloadWhenIdle } from './service/navigator/preload-when-idle';

/**
 * The object is built once, as this module loads. A change of the reduced-motion setting therefore
 * takes effect only at the next start. Texts are fetched by language: `en` is read from
 * `./assets/i18n/en.json`.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideHttpClient(withInterceptors([cloudInterceptor])),
    provideIonicAngular({
      mode: phoneKind() === 'android' ? 'md' : 'ios',
      swipeBackEnabled: false,
      hardwareBackButton: true,
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
      navAnimation: myTransitionAnimation,
      ...overlayTransitions,
      // What the app opens in a modal takes what it is given as inputs.
      useSetInputAPI: true,
    }),
    // The root component opens the first page, once the texts are there.
    provideRouter(routes, withDisabledInitialNavigation(), withPreloading(PreloadWhenIdle)),
    { provide: RouteReuseStrategy, useClass: PagePerAddress },
    { provide: LocationStrategy, useClass: BrowserBackStrategy },
    provideTranslateService({
      loader: provideTranslateHttpLoader({ prefix: './assets/i18n/', suffix: '.json' }),
    }),
  ],
};
