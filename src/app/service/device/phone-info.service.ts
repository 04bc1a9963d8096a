import { Injectable, inject } from '@angular/core';
import { type Observable, from, map, of, timeout } from 'rxjs';
import { isPhone } from '../../platform/phone';
import { type PhoneInfo, readPhoneInfo } from '../../platform/phone-info';
import { LogService } from '../log.service';

/** A login doesn't wait any longer for the phone to tell its id. */
const PATIENCE_MS = 3000;

/** The phone that the app runs on. */
@Injectable({ providedIn: 'root' })
export class PhoneInfoService {
  private readonly log = inject(LogService);

  /** Empty until the phone has answered, and in a browser. */
  deviceInfo: Partial<PhoneInfo> = {};

  async initDevice(): Promise<void> {
    if (!isPhone()) return;
    try {
      this.deviceInfo = await readPhoneInfo();
      this.log.log('PhoneInfoService initDevice');
    } catch (error) {
      this.log.error('PhoneInfoService initDevice', error);
    }
  }

  /** The id under which this phone signs in: its own, or in a browser a new one each time. */
  getUUID(): string | undefined {
    return isPhone() ? this.deviceInfo.uuid : crypto.randomUUID();
  }

  /**
   * The same, once the phone has told it. One that can't takes any: without an id, nobody has a road through the
   * cloud.
   */
  idForLogin(): Observable<string> {
    const known = this.getUUID();
    if (known) return of(known);
    return from(this.initDevice()).pipe(
      timeout({ first: PATIENCE_MS, with: () => of(undefined) }),
      map(() => this.getUUID() || crypto.randomUUID()),
    );
  }

  getDeviceVersion(): string | undefined {
    return isPhone() ? this.deviceInfo.version : undefined;
  }
}
