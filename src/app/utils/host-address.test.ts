/*
 * Checks that `hostAddress` drops the `s` for loopback hosts and keeps their port. Names that
 * merely contain `localhost` or begin like a loopback address must still come out secure.
 */
import { hostAddress } from './host-address';

describe('the address of a host', () => {
  it.each([
    ['localhost:4200', 'http://localhost:4200'],
    ['dev.ats.iot.cn-test-1.localhost:4200', 'http://dev.ats.iot.cn-test-1.localhost:4200'],
    ['127.0.0.2', 'http://127.0.0.2'],
    ['api.example.com', 'https://api.example.com'],
    ['192.168.1.1', 'https://192.168.1.1'],
    ['127.0.0.1.example.com', 'https://127.0.0.1.example.com'],
    ['localhost.example.com', 'https://localhost.example.com'],
    ['notlocalhost', 'https://notlocalhost'],
  ])('is plain on the own machine only: %s', (host, address) => {
    expect(hostAddress(host, 'http')).toBe(address);
    expect(hostAddress(host, 'ws')).toBe(address.replace('http', 'ws'));
  });
});
