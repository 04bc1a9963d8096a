/*
 * Plays the phone's own video player by recording what it was asked to do.
 */
import type { NativePlayerPlugin } from '../native-player';
import { simulatedPhone } from './phone';

export class SimulatedNativePlayer implements NativePlayerPlugin {
  async setAudioOutput(how: { output: string }): Promise<void> {
    simulatedPhone().do('setAudioOutput', how);
  }

  async play({ url, headers }: { url: string; headers: Record<string, string> }): Promise<void> {
    // Requests the video with the caller's headers first, so a refusal rejects with a code such as
    // `HTTP 404` and nothing is recorded.
    const reply = await fetch(url, { headers });
    if (!reply.ok) throw { code: `HTTP ${reply.status}` };
    simulatedPhone().do('playVideo', { url });
  }
}
