import { TestBed } from '@angular/core/testing';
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
});
