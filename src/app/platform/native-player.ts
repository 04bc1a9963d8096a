import { phoneKind, phonePlugin } from './phone';

/** The system's own video player, for iPhones before iOS 17.1, whose web view brings no headers to an HLS playlist. */
export interface NativePlayerPlugin {
  setAudioOutput(options: { output: 'earpiece' | 'speaker' }): Promise<void>;
  /** Settles when the user has closed the player. */
  play(options: { url: string; headers: Record<string, string> }): Promise<void>;
}

const player = phonePlugin<NativePlayerPlugin>(
  'NativePlayer',
  SIMULATED_PHONE &&
    (() => import('./simulated/native-player').then((m) => new m.SimulatedNativePlayer())),
);

export const needsNativePlayer = (): boolean =>
  phoneKind() === 'ios' && !('MediaSource' in window || 'ManagedMediaSource' in window);

export async function playNatively(url: string, headers: Record<string, string>): Promise<void> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const hasHeadset = devices.filter(({ kind }) => kind === 'audioinput').length > 1;
  await player.setAudioOutput({ output: hasHeadset ? 'earpiece' : 'speaker' });
  await player.play({ url, headers });
}
