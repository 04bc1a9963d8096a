/*
 * Checks that `deviceReports` finds the reports wherever a message keeps them and returns them
 * keyed by device id. Each row holds a gateway type, the message's data and the expected map. The
 * sender is X1 throughout, so an X1 key there means that the report went under the sender's own
 * id.
 */
import { deviceReports } from './device-reports';

describe('what the things of a home report', () => {
  const light = { payload: { status: { 1: 0 } } };

  it.each<[string, string, object, object]>([
    [
      'a gateway, through the cloud',
      'gateway',
      { state: { reported: { devices: { d1: light, d2: null } } } },
      { d1: light, d2: null },
    ],
    ['a gateway near by', 'gateway', { data: { d1: light } }, { d1: light }],
    ['a gateway itself', 'gateway', { state: { reported: { gateway: light } } }, { X1: light }],
    ['a gateway’s scenes', 'gateway', { state: { reported: { scene: {} } } }, {}],
    ['a lock', 'lock', { lock: { volume: 2 } }, { X1: { volume: 2 } }],
    ['a smart socket', 'ble', { mac: 'X1', gateway: light }, { X1: light }],
    ['a Bluetooth device', 'ble', { mac: 'm1', ...light }, { m1: { mac: 'm1', ...light } }],
    ['a Wi-Fi product', 'WIFI', { socket: { waveEnable: 1 } }, { X1: { waveEnable: 1 } }],
    ['a product’s answer', 'wifi', { error: 0 }, {}],
  ])('%s', (_, gatewayType, data, reports) => {
    // The cast lets a row leave out whatever else a reply event holds.
    const event = { gatewayType, gateway: 'X1', data } as Parameters<typeof deviceReports>[0];
    expect(deviceReports(event)).toEqual(reports);
  });
});
