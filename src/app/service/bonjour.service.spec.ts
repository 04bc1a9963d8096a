/*
 * Checks what reaches the callback of `watch`: announcements, a null for a failure, and nothing
 * once the search has ended. The simulated phone searches by way of `fetch`, so mocking that
 * decides what is found.
 */
import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../platform/simulated/phone';
import { BonjourService, type GatewayAnnouncement } from './bonjour.service';
import { LogService } from './log.service';

describe('the search for gateways', () => {
  const gateway = { SN: 'GW1', MAC: '18:FE', wifi_mode: 'STA', address: '127.0.0.5' };
  const log = { log: () => undefined, error: () => undefined };
  let heard: (GatewayAnnouncement | null)[];
  let bonjour: BonjourService;

  beforeEach(() => {
    simulatedPhone().kind = 'android';
    TestBed.configureTestingModule({ providers: [{ provide: LogService, useValue: log }] });
    bonjour = TestBed.inject(BonjourService);
    heard = [];
  });
  const search = () => bonjour.watch((result) => heard.push(result));

  it('tells of each, until it is ended', async () => {
    vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json([gateway]));
    search();
    // Announcements with other actions may come first; only a resolved one is sure to carry the
    // `txtRecord`.
    await vi.waitFor(() => expect(heard.at(-1)?.action).toBe('resolved'));
    const { SN, MAC, wifi_mode } = gateway;
    expect(heard.at(-1)?.service.txtRecord).toEqual({ SN, MAC, wifi_mode });

    heard = [];
    search();
    bonjour.unwatch();
    // `close` calls back once browsing has stopped, which gives a late announcement its chance to
    // show up.
    await new Promise<void>((closed) => bonjour.close(closed));
    expect(heard).toEqual([]);
  });

  it('tells when it fails, but not in a browser, which can’t search', async () => {
    vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('no network'));
    search();
    await vi.waitFor(() => expect(heard).toEqual([null]));

    simulatedPhone().kind = 'web';
    search();
    // Lets pending promise callbacks run first, so a second null would be in the list by now.
    await new Promise((resolve) => setTimeout(resolve));
    expect(heard).toEqual([null]);
  });
});
