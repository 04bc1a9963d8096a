import { environment } from '../../../environments/environment';
import { hostAddress } from '../../utils/host-address';

const CLOUD = hostAddress(environment.apiBase, 'http');

/** The headers for one address of a clip, which is the playlist, a segment of it, or a part of either. */
export function accessHeaders(
  address: string,
  playlist: string,
  token: string,
): Record<string, string> {
  if (!shouldAddAuthHeader(address, playlist)) return {};
  return {
    Accept: 'application/octet-stream',
    Authorization: `Bearer ${token}`,
    'x-api-key': environment.xApiKey,
  };
}

/**
 * Whether the address gets to see the user's login: only over a secure line, only with the cloud or
 * a host of the settings, and never when it is signed, since a signature speaks for itself.
 */
function shouldAddAuthHeader(address: string, playlist: string): boolean {
  const url = new URL(address, playlist);
  if (url.searchParams.has('X-Amz-Algorithm')) return false;
  const isSafe = url.protocol === 'https:' && environment.clipHosts.includes(url.host);
  return isSafe || url.origin === CLOUD;
}
