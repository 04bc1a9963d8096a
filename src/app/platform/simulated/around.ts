import { environment } from '../../../environments/environment';
import { decryptText } from '../../utils/salted-text';

/** The phone stands in the home that the app shows: the simulator tells what it can find there. */
export async function lookAround<Found>(what: 'gateways' | 'hotspots' | 'mesh'): Promise<Found[]> {
  const stored = decryptText(localStorage.getItem('home') ?? '', environment.AES_KEY);
  const { homeId } = JSON.parse(stored || '{}') as { homeId?: string };
  const reply = await fetch(`/simulator/homes/${homeId}/${what}`);
  return reply.ok ? ((await reply.json()) as Found[]) : [];
}
