/*
 * Checks that callers can't change the manuals DeviceService remembers.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceService } from './device.service';

describe('the device service', () => {
  let service: DeviceService;
  beforeEach(() => {
    service = TestBed.inject(DeviceService);
  });

  it('hands out copies of the manuals', () => {
    service.setDeviceManuals([{ name: 'Lock' }]);
    // Each call returns a fresh structured clone, so this renames only the caller's copy.
    service.getDeviceManuals<{ name: string }>()[0].name = 'changed';

    expect(service.getDeviceManuals()).toEqual([{ name: 'Lock' }]);
  });
});
