import { TranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import en from './assets/i18n/en.json';

/** What every unit test has from the start: the app as it speaks English. */
export default [
  provideTranslateService({
    lang: 'en',
    loader: { provide: TranslateLoader, useValue: { getTranslation: () => of(en) } },
  }),
];
