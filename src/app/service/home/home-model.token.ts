import { InjectionToken, inject } from '@angular/core';
import { TextService } from '../text.service';
import { HomeModel } from './home-model';

/** The one home of the app. */
export const HOME_MODEL = new InjectionToken('HomeModel', {
  providedIn: 'root',
  factory: () => new HomeModel(inject(TextService)),
});
