import { TestBed } from '@angular/core/testing';
import { DeviceService } from './device.service';

describe('the device service', () => {
  let service: DeviceService;
  beforeEach(() => {
    service = TestBed.inject(DeviceService);
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
  });

  it.each([
    [5, 4, [17, 28]],
    [5, '4', [17, 28]],
    ['5', 3, [18, 30]],
    [5, 8, [18, 30]],
    [5, 7, [18, 30]],
    [11, 4, [16, 30]],
    [undefined, 3, [12, 35]],
  ])('sets air conditioners of make %s in mode %s to %s °C', (brand, mode, [min, max]) => {
    expect(service.getTPRange(brand, mode)).toEqual({ min, max });
  });

  it.each([
    ['[]', []],
    ['{"a":1}', { a: 1 }],
    ['3', false],
    ['null', false],
    ['Hall', false],
    [3, false],
  ])('reads %o as %o', (text, expected) => {
    expect(service.parseJSON(text)).toEqual(expected);
  });

  it('hands out copies of the manuals', () => {
    service.setDeviceManuals([{ name: 'Lock' }]);
    service.getDeviceManuals<{ name: string }>()[0].name = 'changed';

    expect(service.getDeviceManuals()).toEqual([{ name: 'Lock' }]);
  });
});
