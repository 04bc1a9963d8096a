import { readFile } from 'node:fs/promises';
import type { MediaStreamTrack, RTCPeerConnection } from 'werift';

/** What a viewer and a lock send each other while they look for a connection. */
export interface SignallingMessage {
  /** On the way to the lock: "SDP_OFFER", "ICE_CANDIDATE". */
  action?: string;
  /** On the way to the viewer: "SDP_ANSWER", "ICE_CANDIDATE". */
  messageType?: string;
  /** JSON text in Base64. */
  messagePayload?: string;
  /** Names the call; the lock says it back. */
  correlationId?: string;
}

const FRAME_TIME = 100;
/** The clock of video packets, in ticks per millisecond. */
const TICKS = 90;
const PACKET_SIZE = 1100;

/** The sound is G.711: 8000 samples of one byte in a second. */
const SAMPLES = 8 * FRAME_TIME;
/** What the samples of a voice exceed, out of 127. */
const AUDIBLE = 48;
/** A viewer who is silent sends sound, too. */
const GONE_AFTER = 3000;

/** The camera of a video lock. It shows its porch to the viewer who called last, and listens to him. */
export class Camera {
  private connection?: RTCPeerConnection;
  private playing?: NodeJS.Timeout;
  private call?: string;
  private heard = 0;
  private lastPacket = 0;

  /** @param isLossy whether its candidates travel singly only, and the first of them is lost */
  constructor(private readonly isLossy = () => false) {}

  /** `heard` counts the packets in which the viewer has said something. */
  get state(): { isWatched: boolean; heard: number } {
    return { isWatched: Date.now() - this.lastPacket < GONE_AFTER, heard: this.heard };
  }

  /** What it doesn't understand, it passes over. */
  async receive(
    { action, messagePayload = '', correlationId }: SignallingMessage,
    answer: (message: SignallingMessage) => void,
  ): Promise<void> {
    const say = (messageType: string, content: object) =>
      answer({ messageType, messagePayload: btoa(JSON.stringify(content)), correlationId });
    try {
      const content = JSON.parse(atob(messagePayload));
      if (action === 'SDP_OFFER') {
        this.call = correlationId;
        const sdp = await this.connect(content);
        const isLossy = this.isLossy();
        const told = isLossy ? sdp.replace(/^a=(candidate:|end-of-candidates).*\r?\n/gm, '') : sdp;
        say('SDP_ANSWER', { type: 'answer', sdp: told });
        for (const candidate of [...new Set(sdp.match(/candidate:.*/g))].slice(isLossy ? 1 : 0)) {
          say('ICE_CANDIDATE', { candidate, sdpMLineIndex: 0 });
        }
      } else if (action === 'ICE_CANDIDATE' && correlationId === this.call) {
        await this.connection?.addIceCandidate(content);
      }
    } catch (error) {
      console.warn('camera', action, error);
    }
  }

  close(): void {
    clearInterval(this.playing);
    void this.connection?.close();
    this.connection = undefined;
  }

  private async connect(offer: { type: 'offer'; sdp: string }): Promise<string> {
    // Takes a moment to load, and few ever ring at this door.
    const { MediaStreamTrack, RTCPeerConnection, usePCMU, useVP8 } = await import('werift');
    this.close();
    const codecs = { audio: [usePCMU()], video: [useVP8()] };
    const connection = new RTCPeerConnection({
      iceServers: [],
      codecs,
      // A second way to it, also on a machine with one address.
      iceAdditionalHostAddresses: ['127.0.0.1'],
    });
    this.connection = connection;
    const picture = new MediaStreamTrack({ kind: 'video' });
    const sound = new MediaStreamTrack({ kind: 'audio' });
    connection.addTransceiver(picture, { direction: 'sendonly' });
    if (offer.sdp.includes('m=audio')) {
      const { onTrack } = connection.addTransceiver(sound, { direction: 'sendrecv' });
      onTrack.subscribe(({ onReceiveRtp }) =>
        onReceiveRtp.subscribe((it) => this.hear(it.payload)),
      );
    }
    connection.connectionStateChange.subscribe((state) => {
      if (connection !== this.connection) return;
      if (state === 'connected') void this.play(picture, sound);
      if (state === 'disconnected' || state === 'failed') this.close();
    });
    await connection.setRemoteDescription(offer);
    await connection.setLocalDescription(await connection.createAnswer());
    return connection.localDescription?.sdp ?? '';
  }

  private hear(samples: Buffer): void {
    this.lastPacket = Date.now();
    if (samples.some((sample) => (~sample & 0x7f) > AUDIBLE)) this.heard++;
  }

  private async play(picture: MediaStreamTrack, sound: MediaStreamTrack): Promise<void> {
    const { RtpHeader, RtpPacket } = await import('werift');
    const frames = await porch();
    let sequenceNumber = 0;
    let shown = 0;
    clearInterval(this.playing);
    this.playing = setInterval(() => {
      const frame = frames[shown % frames.length];
      const ofSound = { sequenceNumber: shown & 0xffff, timestamp: shown * SAMPLES };
      sound.writeRtp(new RtpPacket(new RtpHeader(ofSound), garden(shown)));
      const timestamp = shown++ * FRAME_TIME * TICKS;
      for (let start = 0; start < frame.length; start += PACKET_SIZE) {
        const header = new RtpHeader({
          sequenceNumber: sequenceNumber++ & 0xffff,
          timestamp,
          marker: start + PACKET_SIZE >= frame.length,
        });
        const beginsFrame = Buffer.from([start === 0 ? 0x10 : 0]);
        const part = frame.subarray(start, start + PACKET_SIZE);
        picture.writeRtp(new RtpPacket(header, Buffer.concat([beginsFrame, part])));
      }
    }, FRAME_TIME);
  }
}

/** A bird that chirps every two seconds. */
function garden(frame: number): Buffer {
  const loudness = frame % 20 < 2 ? 70 : 0;
  const samples = Array.from({ length: SAMPLES }, (_, at) => Math.sin(at * (1.6 + at / 4000)));
  return Buffer.from(samples.map((it) => ~((it < 0 ? 0x80 : 0) | (Math.abs(it) * loudness))));
}

/** The frames of the film: VP8 in an IVF file. */
async function porch(): Promise<Buffer[]> {
  const film = await readFile(new URL('porch.ivf', import.meta.url));
  const frames: Buffer[] = [];
  for (let at = 32; at < film.length;) {
    const start = at + 12;
    at = start + film.readUInt32LE(at);
    frames.push(film.subarray(start, at));
  }
  return frames;
}
