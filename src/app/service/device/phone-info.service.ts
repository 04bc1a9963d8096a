import { Injectable, inject } from '@angular/core';
import { isPhone } from '../../platform/phone';
import { type PhoneInfo, readPhoneInfo } from '../../platform/phone-info';
import { LogService } from '../log.service';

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

  getDeviceVersion(): string | undefined {
    return isPhone() ? this.deviceInfo.version : undefined;
  }
}
