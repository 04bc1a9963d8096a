/*
 * Stores a reply for each of two gateways, clears B and an unknown name, and checks that B lost
 * only its device list, that A's stored reply is unchanged and that the unknown name is logged.
 */
import { TestBed } from '@angular/core/testing';
import { LogService } from './log.service';
import { OfflineCacheService } from './offline-cache.service';
import { StorageService } from './storage.service';

it("clears a gateway's own cached devices and nothing else", async () => {
  const store = TestBed.inject(StorageService);
  const cache = TestBed.inject(OfflineCacheService);
  const log = vi.spyOn(TestBed.inject(LogService), 'log').mockReturnValue();
  // Must match the key the service builds for user 7, or its reads would find nothing.
  const key = (name: string) =>
    `7_thing-management/assembly-thing-service_{"gatewayName":"${name}"}`;
  const reply = (id: string) => ({
    code: 200,
    body: { state: { reported: { id, devices: [1] } } },
  });
  store.setLocalStorageItem('userId', '7');
  await store.setItem(key('A'), reply('A'));
  await store.setItem(key('B'), reply('B'));

  // Puts A's reply in memory, so that B is cleared while another gateway's reply is held there.
  await cache.getLocalStorage('A');
  await cache.clearOnlineCache('B');
  await cache.clearOnlineCache('unknown');

  expect(await store.getItem(key('A'))).toEqual(reply('A'));
  expect(await store.getItem(key('B'))).toEqual({
    code: 200,
    body: { state: { reported: { id: 'B' } } },
  });
  expect(log).toHaveBeenCalledWith('OfflineCacheService getLocalStorage Cache data loss');
});
