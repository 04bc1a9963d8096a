import { TestClient } from '../../simulator/test-client.ts';
import type { App, Guest } from './journey.ts';

/** Somebody who has signed up and has no home. */
export const newcomer = (): Promise<Guest> =>
  new TestClient({ address: process.env['APP_ADDRESS']! }).control('POST', 'accounts');

/** Somebody joins a home of the app's user from a phone that we don't see. */
export async function letIn(
  app: App,
  homeId = app.guest.homeId,
): Promise<Guest & { cloud: TestClient }> {
  const guest = await newcomer();
  const cloud = new TestClient(app);
  await cloud.signIn(guest.userName, guest.password);
  const { body } = await app.cloud.call('GET', 'member-management/get-home-qrcode-service', {
    homeId,
  });
  await cloud.call('POST', 'member-management/join-home-service', body);
  return { ...guest, cloud };
}
