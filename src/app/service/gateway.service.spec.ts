/*
 * Pins down which notes of a set-up GatewayService drops and which it carries on, and how it reads
 * the cloud's answer about the master. The service is the real one; HttpApiService is replaced, so
 * no request goes out. TestBed has to be configured before the first inject, because its providers
 * are fixed from then on.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { HttpApiService } from './api/http-api.service';
import { GatewayService } from './gateway.service';

describe('the set-up of a gateway', () => {
  it('forgets what was answered for the gateway before', () => {
    TestBed.configureTestingModule({ providers: [{ provide: HttpApiService, useValue: {} }] });
    const setup = TestBed.inject(GatewayService);
    Object.assign(setup, { checkKeep: 1, keep: 2, ssid: 'Maple' });

    setup.setNumber('one-time', 'GW2');

    const { checkKeep, keep, ssid, serialNo } = setup;
    expect({ checkKeep, keep, ssid, serialNo }).toEqual({
      checkKeep: 0,
      keep: undefined,
      ssid: 'Maple',
      serialNo: 'GW2',
    });
  });

  it('takes nothing but the Wi-Fi from an abandoned replacement into the next add', () => {
    TestBed.configureTestingModule({ providers: [{ provide: HttpApiService, useValue: {} }] });
    const setup = TestBed.inject(GatewayService);
    const wifi = { ssid: 'Maple', key: 'corvant1' };
    // The spread copies the fields as they are at the start and leaves the class's methods out.
    // With the Wi-Fi laid over them, this is what beginAdd must lead back to.
    const fresh = { ...setup, ...wifi };
    setup.setNumber('one-time', 'GW2');
    setup.setOldSerialNo('GW1');
    setup.setConnectType('wired');
    Object.assign(setup, wifi, { formPage: 'replace_gateway', keep: 2, isAdding: true });

    setup.beginAdd();

    expect({ ...setup }).toEqual(fresh);
  });

  it.each([
    [true, 1],
    ['1', 1],
    [0, 0],
    [undefined, 0],
  ])('asks the user how the gateway joins when the cloud says %j', async (said, checkKeep) => {
    // Skips three arguments and runs the fourth, the reader, on the raw body. So the service's own
    // shape does the converting: '1' becomes 1, and a missing value 0.
    const httpRequest = (...[, , , read]: Parameters<HttpApiService['httpRequest']>) =>
      of({ code: 200, body: read!({ checkKeep: said }) });
    TestBed.configureTestingModule({
      providers: [{ provide: HttpApiService, useValue: { httpRequest } }],
    });
    const asked = TestBed.inject(GatewayService).getCheckKeepVal({ homeId: 'h', serialNo: 'GW1' });
    expect((await firstValueFrom(asked))?.body).toEqual({ checkKeep });
  });
});
