import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { fileExists, systemPath, writeBase64, writeText } from '../../platform/files';
import { isPhone } from '../../platform/phone';
import { HttpApiService } from '../api/http-api.service';
import { LogService } from '../log.service';

/**
 * The certificates with which app and gateway know each other on the local network: "<serial>.p12" is
 * the app's own, with its key, and "<serial>.crt" that of the authority behind the gateway's.
 */
@Injectable({ providedIn: 'root' })
export class CertificateHelperService {
  private readonly api = inject(HttpApiService);
  private readonly log = inject(LogService);

  /**
   * Answers true once the gateway's certificate is on hand.
   * @param removeLocal fetches a new one also when there is one, which stays until then
   */
  loadCertificate(serialNo: string, removeLocal = false, callback?: (done: boolean) => void): void {
    void this.load(serialNo, removeLocal).then(callback);
  }

  /** Where both files lie, fetched if need be; null when they can't be had. */
  async certificateFiles(
    serialNo: string,
  ): Promise<{ certificate: string; authority: string } | null> {
    if (!(await this.load(serialNo, false))) return null;
    const authority = `${serialNo}.crt`;
    if (!(await fileExists(authority)) && !(await this.load(serialNo, true))) return null;
    return {
      certificate: await systemPath(`${serialNo}.p12`),
      authority: await systemPath(authority),
    };
  }

  private async load(serialNo: string, refresh: boolean): Promise<boolean> {
    if (!isPhone()) return false;
    if (!isFileName(serialNo)) {
      this.log.error('CertificateHelperService loadCertificate: no serial number', serialNo);
      return false;
    }
    if (!refresh && (await fileExists(`${serialNo}.p12`))) return true;
    try {
      return await this.getCertificateFromServer(serialNo);
    } catch (error) {
      this.log.error('CertificateHelperService loadCertificate', serialNo, error);
      return false;
    }
  }

  private async getCertificateFromServer(serialNo: string): Promise<boolean> {
    const reply = await firstValueFrom(this.api.getCertificate(serialNo));
    const { CA, p12 } = (reply?.code === 200 && reply.body) || {};
    const certificate = p12 && toBase64(p12);
    if (!CA || !certificate) {
      this.log.warn('CertificateHelperService invalid certificate data', serialNo, reply?.code);
      return false;
    }
    await writeBase64(`${serialNo}.p12`, certificate);
    await writeText(`${serialNo}.crt`, CA);
    this.log.log('CertificateHelperService saved', serialNo);
    return true;
  }
}

/** A serial number comes from outside, and must not lead to another folder. */
const isFileName = (serialNo: string): boolean => /^[\w-]+$/.test(serialNo);

/** The text as the file system takes it: without blanks, and filled up at its end; null for anything else. */
function toBase64(text: string): string | null {
  const digits = text.replace(/\s/g, '').replace(/={1,2}$/, '');
  if (!/^[A-Za-z0-9+/]+$/.test(digits) || digits.length % 4 === 1) return null;
  return digits.padEnd(Math.ceil(digits.length / 4) * 4, '=');
}
