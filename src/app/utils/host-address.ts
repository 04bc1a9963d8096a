/** To a phone, the machine with the simulator is another one. */
const simulator = typeof SIMULATOR === 'string' ? SIMULATOR : '';

const LOOPBACK = /^(?:localhost|.+\.localhost|127(?:\.\d{1,3}){3})$/;

/**
 * The address of a host of ours (with its port, where it has one): plain on this machine, where the
 * simulator runs, and secure everywhere else. The page's own scheme has no say.
 */
export function hostAddress(host: string, protocol: 'http' | 'ws'): string {
  const { hostname } = new URL(`http://${host}`);
  return LOOPBACK.test(hostname) ? `${protocol}://${simulator || host}` : `${protocol}s://${host}`;
}
