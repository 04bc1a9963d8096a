import { Injectable } from '@angular/core';

type Callback = () => void;

/** Loads what the cloud, or the phone, knows of everything in the home. */
@Injectable({ providedIn: 'root' })
export class ThingLoader {
  getThingShadowByHttp(onDone?: Callback, onFail?: Callback, hideToast?: Callback): void {
    void [onDone, onFail, hideToast];
  }

  getShadowFromCache(onDone?: Callback, onFail?: Callback): void {
    void [onDone, onFail];
  }
}
