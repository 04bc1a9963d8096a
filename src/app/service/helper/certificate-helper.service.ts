import { Injectable } from '@angular/core';

type Answer = (done: boolean) => void;

/** The certificates with which the app shows itself to a gateway on the local network. */
@Injectable({ providedIn: 'root' })
export class CertificateHelperService {
  /** Where the files lie, as a file URL that ends with "/"; null until the phone is ready. */
  readonly directory: string | null = null;

  /**
   * Answers true once the gateway's certificate is on hand.
   * @param removeLocal fetches a new one also when there is one; the old stays until then
   */
  loadCertificate(serialNo: string, removeLocal = false, callback?: Answer): void {
    void [serialNo, removeLocal];
    callback?.(false);
  }
}
