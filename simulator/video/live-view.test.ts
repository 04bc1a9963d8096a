/*
 * Tests video from a lock against a running simulator: first the whole way to a picture in a real
 * browser, then the refusals. Each test moves a guest in, fetches that user's credentials, and
 * opens the lock's channel with the app's signalling client. In the browser test the offer goes
 * through askLock and execute() to the lock, and the picture comes over WebRTC. The tests share
 * one simulator and one client, whose token is that of the last moveIn.
 */
import { chromium } from '@playwright/test';
import { VideoSignallingClient } from '../../src/app/service/webrtc-signalling.ts';
import { environment } from '../../src/environments/environment.ts';
import { installedBrowser } from '../../tools/browser.mjs';
import { execute } from '../home/commands.ts';
import { startSimulator, type Simulator } from '../simulator.ts';
import { TestClient } from '../test-client.ts';

describe('a video lock', () => {
  let simulator: Simulator;
  let client: TestClient;
  beforeAll(async () => {
    simulator = await startSimulator();
    client = new TestClient(simulator);
    // Set before a signalling client is made, so that it turns to this simulator; host includes
    // the port.
    Object.assign(environment, { videoBase: new URL(simulator.address).host });
  });
  afterAll(() => simulator.close());

  /** The app's own client, with the credentials that the cloud gives to this user. */
  async function signallingClient(change: object = {}) {
    // Needs a moveIn first, as the call uses the token of the last sign-in. The fourth part of the
    // endpoint's name is the region, which the simulator takes from the same place; entries in
    // change win over the real credentials.
    const token = await client.call('GET', 'iot-token-management/generate-iot-token-service');
    const { endpoint, awsAccessKeyId, awsSecretAccessKey, sessionToken } = token.body;
    return new VideoSignallingClient(endpoint.split('.')[3], {
      accessKeyId: awsAccessKeyId,
      secretAccessKey: awsSecretAccessKey,
      sessionToken,
      ...change,
    });
  }

  it('shows its porch in a browser', async () => {
    const { homeId } = await client.moveIn('demo');
    const home = simulator.world.homes.get(homeId)!;
    const lock = home.deviceNamed('Garden gate')!;
    const signalling = await signallingClient();
    const { iceServerConfig } = await signalling.openChannel(lock.id!);
    const iceServers = signalling.iceServers('TURN', iceServerConfig);

    const browser = await chromium.launch({ executablePath: installedBrowser() });
    try {
      const page = await browser.newPage();
      await page.goto(`${simulator.address}/simulator/reachable`);
      await page.exposeFunction(
        'askLock',
        (data: object) =>
          new Promise((resolve) => {
            const command = { serial: lock.id!, topic: 'setting/webrtc/cfg', data: { ...data } };
            // Only the first reply settles the promise, and it has to be the answer to the offer.
            execute(home, command, ({ payload }) => resolve(payload));
          }),
      );
      // Runs inside the page and sees nothing of this scope, hence the servers as an argument.
      const size = await page.evaluate(async (servers) => {
        const phone = new RTCPeerConnection({ iceServers: servers });
        const video = document.body.appendChild(document.createElement('video'));
        phone.ontrack = ({ streams }) => (video.srcObject = streams[0]);
        phone.addTransceiver('video');
        await phone.setLocalDescription();
        // Candidates that the phone finds after this offer aren't sent to the lock.
        const offer = btoa(JSON.stringify(phone.localDescription));
        const { askLock } = window as unknown as {
          askLock(message: object): Promise<{ messagePayload: string }>;
        };
        const answer = await askLock({ action: 'SDP_OFFER', messagePayload: offer });
        await phone.setRemoteDescription(JSON.parse(atob(answer.messagePayload)));
        await video.play();
        return [video.videoWidth, video.videoHeight];
      }, iceServers);
      expect(size).toEqual([480, 360]);
    } finally {
      await browser.close();
    }
  });

  it.each([
    ['who signs with another key', 403, { secretAccessKey: 'guessed' }],
    ['of another home', 404, {}],
  ])('is hidden from those %s', async (_, status, change) => {
    const { homeId } = await client.moveIn('demo');
    const lock = simulator.world.homes.get(homeId)!.deviceNamed('Garden gate')!;
    // The client now signs in as a guest elsewhere, so the signature is right but the lock is out
    // of reach.
    if (status === 404) await client.moveIn('empty');
    const signalling = await signallingClient(change);
    await expect(signalling.openChannel(lock.id!)).rejects.toThrow(String(status));
  });
});
