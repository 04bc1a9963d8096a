import { Injectable } from '@angular/core';
import { environment } from '../../environments/environment';
import { isPhone } from '../platform/phone';
import { type WidgetShare, widgetShare } from '../platform/widget-share';

/** The phone's files, and what the app shares with its home-screen widgets. */
@Injectable({ providedIn: 'root' })
export class FileService {
  private readonly groupId = environment.groupId;

  /** Sets the given entries of the widget share; the others stay. */
  saveDataToWidget(share: Partial<WidgetShare>): void {
    if (!isPhone()) return;
    widgetShare
      .write({ groupId: this.groupId, share })
      .catch((error: unknown) => console.error('FileService saveDataToWidget', error));
  }

  /** The widget share; the empty text outside a phone. Nothing is in it on a phone that never had a home. */
  async loadWidgetSharedData(): Promise<Partial<WidgetShare> | ''> {
    return isPhone() ? (await widgetShare.read({ groupId: this.groupId })).share : '';
  }
}
