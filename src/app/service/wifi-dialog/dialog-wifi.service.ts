import { Injectable } from '@angular/core';

/** Sets up locks and sockets over a link of their own. */
@Injectable({ providedIn: 'root' })
export class DialogWifiService {
  /** The phone is linked to a lock's own hotspot: the connectivity manager leaves that link alone. */
  isLockMode = false;
}
