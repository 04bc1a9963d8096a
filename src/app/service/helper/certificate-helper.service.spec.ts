/*
 * Runs CertificateHelperService on a simulated Android phone, with a fake API that answers with
 * the current reply and notes each requested serial number in asked. The tests set reply before
 * they load, then compare the answer with the requests made or the files left behind.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { fileExists, writeBase64 } from '../../platform/files';
import { simulatedPhone } from '../../platform/simulated/phone';
import { HttpApiService } from '../api/http-api.service';
import { LogService } from '../log.service';
import { CertificateHelperService } from './certificate-helper.service';

/**
 * The line break in p12 has to be taken out before the file is written: AAECAw then has 6 digits
 * and is filled up to 8, as AAECAw==.
 */
const GOOD = { code: 200, body: { CA: '-----BEGIN', p12: 'AAEC\nAw' } };

describe('the certificate of a gateway', () => {
  let serial: string;
  let asked: string[];
  let reply: Observable<unknown>;
  const log = { log: () => undefined, warn: () => undefined, error: () => undefined };

  const load = (serialNo = serial, refresh = false) =>
    new Promise<boolean>((resolve) => {
      TestBed.inject(CertificateHelperService).loadCertificate(serialNo, refresh, resolve);
    });

  beforeEach(() => {
    simulatedPhone().kind = 'android';
    // A new number for each test keeps files of an earlier one from being found. The dot has to
    // go, because the service accepts just word characters and hyphens.
    serial = `GW${Math.random()}`.replace('.', '');
    asked = [];
    const getCertificate = (serialNo: string) => (asked.push(serialNo), reply);
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpApiService, useValue: { getCertificate } },
        { provide: LogService, useValue: log },
      ],
    });
  });

  it('is fetched once, and again when asked to', async () => {
    reply = of(GOOD);
    expect([await load(), await load(), await load(serial, true)]).toEqual([true, true, true]);
    // Three loads make two requests, since the second load finds the p12 file.
    expect(asked).toEqual([serial, serial]);
  });

  it.each<[string, Observable<unknown>]>([
    ['the cloud refuses', of({ code: 500, body: {} })],
    ['the cloud is out of reach', throwError(() => new Error('offline'))],
    ['there is no reply', of(null)],
    ['a part is missing', of({ code: 200, body: { CA: '', p12: 'AAEC' } })],
    ['it is no certificate', of({ code: 200, body: { CA: '-----BEGIN', p12: 'AAEC<' } })],
  ])('stays when a new one can’t be had: %s', async (_, failure) => {
    await writeBase64(`${serial}.p12`, 'AAEC');
    reply = failure;
    expect(await load(serial, true)).toBe(false);
    expect(await fileExists(`${serial}.p12`)).toBe(true);
  });

  it('comes with that of the authority, which an older app has not kept', async () => {
    await writeBase64(`${serial}.p12`, 'AAEC');
    reply = of(GOOD);
    // The p12 file satisfies the first load without a request; the missing crt file then forces
    // another, which fetches both.
    expect(await TestBed.inject(CertificateHelperService).certificateFiles(serial)).toEqual({
      certificate: `/LIBRARY_NO_CLOUD/${serial}.p12`,
      authority: `/LIBRARY_NO_CLOUD/${serial}.crt`,
    });
  });

  it.each(['', '../GW1', 'a/b', 'a\\b'])('never leaves its folder: "%s"', async (serialNo) => {
    reply = of(GOOD);
    expect(await load(serialNo)).toBe(false);
    // The number is refused before a request is made, not after a reply.
    expect(asked).toEqual([]);
  });
});
