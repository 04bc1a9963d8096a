import { environment } from '../../../environments/environment';
import { decryptText } from '../../utils/salted-text';

function homeAddress(path: string): string {
  const stored = decryptText(localStorage.getItem('home') ?? '', environment.AES_KEY);
  const { homeId } = JSON.parse(stored || '{}') as { homeId?: string };
  return `/simulator/homes/${homeId}/${path}`;
}

/** The phone stands in the home that the app shows: the simulator tells what it can find there. */
export async function lookAround<Found>(what: 'gateways' | 'hotspots' | 'mesh'): Promise<Found[]> {
  const reply = await fetch(homeAddress(what));
  return reply.ok ? ((await reply.json()) as Found[]) : [];
}

/** Its gateways lose sight of the phone. */
export async function leaveHotspots(): Promise<void> {
  await fetch(homeAddress('hotspots/links'), { method: 'DELETE' });
}

/** A device of that home loses its network, or finds one. */
export async function setOnline(id: string, isOnline: boolean): Promise<void> {
  const body = JSON.stringify({ alive: Number(isOnline) });
  await fetch(homeAddress(`devices/${id}`), { method: 'PUT', body });
}
