import { Injectable, inject } from '@angular/core';
import { parseJson } from '../utils/parse-json';
import { isRecord, list, text } from '../utils/shape';
import { EventBusService } from './event/event-bus.service';
import type { GatewayRange, SecurityRange } from './model/security';

/** Whether the home is armed, and which of its sensors can then set off the alarm. */
@Injectable({ providedIn: 'root' })
export class SecurityService {
  private securityRange: readonly GatewayRange[] = [];

  /** 0 disarmed, 1 armed, 2 in alarm. */
  securityStatus = 0;
  /** The armed range; 999 is the whole house. */
  securityRangeId?: number;
  securityRanges?: SecurityRange[];
  /** The sirens that sound with every alarm, and fall silent with it. */
  audibleAlarmDeviceList?: string[];

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => {
      this.securityStatus = 0;
      this.securityRangeId = undefined;
      this.securityRanges = undefined;
      this.audibleAlarmDeviceList = undefined;
      this.setSecurityRange();
    });
  }

  /** Reads the ranges as a gateway keeps them: JSON text, by their id. */
  formatSecurityRange(ranges: unknown): GatewayRange[] {
    return Object.entries(parseJson(ranges) || {})
      .filter((entry): entry is [string, Record<string, unknown>] => isRecord(entry[1]))
      .map(([id, { devlists, ...range }]) => ({
        ...range,
        id: Number(id),
        devlists: list(text)(typeof devlists === 'string' ? parseJson(devlists) : devlists),
      }));
  }

  setSecurityRange(ranges: readonly GatewayRange[] = []): void {
    this.securityRange = structuredClone(ranges);
  }

  getSecurityRange(): GatewayRange[] {
    return structuredClone([...this.securityRange]);
  }

  /** While it is on, every screen shows that there is an alarm. */
  toggleSecurityAlarmStatus(isOn: boolean): void {
    document.body.classList.toggle('security-alarm', isOn);
  }
}
