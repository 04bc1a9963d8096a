/*
 * Exercises the serial bus methods of DeviceService through the injected service: adding, removing
 * and loading a gateway's report. Each test starts from the three devices that beforeEach adds,
 * and most compare the ports through the short form that addresses() gives.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceService } from '../device.service';
import type { RS485Device } from '../model/device';

const device = (rs485_addr: string): RS485Device => ({
  rs485_addr,
  type: 'curtain',
  name: '',
  icon: null,
  room_id: 'unassigned',
});

describe('the serial buses of the wired gateway', () => {
  let service: DeviceService;
  const addresses = () =>
    service.getRS485Configs().map(({ port, devices }) => [port, devices.map((d) => d.rs485_addr)]);

  // Port 3 is filled before port 1 on purpose: the expected lists show that ports keep the order
  // in which they were first used, not that of their numbers.
  beforeEach(() => {
    service = TestBed.inject(DeviceService);
    service.addRS485Device(device('a'), 3, 'libcurtain_lib');
    service.addRS485Device(device('b'), 3, 'libcurtain_lib');
    service.addRS485Device(device('c'), 1, 'libthermostat_lib');
  });

  it('refuse a device that speaks another protocol than its port', () => {
    // The refusal is reported on the console; the mock records it and keeps it out of the test
    // output.
    const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    service.addRS485Device(device('d'), 3, 'libthermostat_lib');

    expect(addresses()).toEqual([
      [3, ['a', 'b']],
      [1, ['c']],
    ]);
    expect(error).toHaveBeenCalled();
  });

  it('forget a port with its last device', () => {
    // The address exists, but on port 3, so a removal must match both address and port.
    expect(service.removeRS485Device('a', 1)).toBe(false);
    expect(service.removeRS485Device('a', 3)).toBe(true);
    expect(service.removeRS485Device('b', 3)).toBe(true);

    expect(addresses()).toEqual([[1, ['c']]]);
  });

  // Device 7 comes back with the defaults for name, icon and room filled in. Port 4 is dropped
  // because it names no protocol, and the ports from beforeEach are gone.
  it('take what a gateway reports in place of all before, as far as it can be addressed', () => {
    service.loadRS485Configs([
      { port: 2, lib: 'libcurtain_lib', devices: [{ rs485_addr: '7', type: 'curtain' }, {}, null] },
      { port: 4, devices: [device('8')] },
      null,
    ]);

    expect(service.getRS485Configs()).toEqual([
      { port: 2, lib: 'libcurtain_lib', devices: [device('7')] },
    ]);
    // A report that is no list empties the buses instead of leaving the old ones in place.
    service.loadRS485Configs(undefined);
    expect(service.getRS485Configs()).toEqual([]);
  });
});
