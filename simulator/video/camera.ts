import { readFile } from 'node:fs/promises';
import type { MediaStreamTrack, RTCPeerConnection } from 'werift';

/** What a viewer and a lock send each other while they look for a connection. */
export interface SignallingMessage {
  /** On the way to the lock: "SDP_OFFER", "ICE_CANDIDATE". */
  action?: string;
  /** On the way to the viewer: "SDP_ANSWER". */
  messageType?: string;
  /** JSON text in Base64. */
  messagePayload?: string;
}

const FRAME_TIME = 100;
/** The clock of video packets, in ticks per millisecond. */
const TICKS = 90;
const PACKET_SIZE = 1100;

/** The camera of a video lock. It shows its porch to the viewer who called last. */
export class Camera {
  private connection?: RTCPeerConnection;
  private playing?: NodeJS.Timeout;

  async receive(
    message: SignallingMessage,
    answer: (message: SignallingMessage) => void,
  ): Promise<void> {
    const content = () => JSON.parse(atob(message.messagePayload ?? ''));
    if (message.action === 'SDP_OFFER') {
      const description = await this.connect(content());
      answer({ messageType: 'SDP_ANSWER', messagePayload: btoa(JSON.stringify(description)) });
    }
    if (message.action === 'ICE_CANDIDATE') await this.connection?.addIceCandidate(content());
  }

  close(): void {
    clearInterval(this.playing);
    void this.connection?.close();
  }

  private async connect(offer: { type: 'offer'; sdp: string }) {
    this.close();
    // Takes a moment to load, and few ever ring at this door.
    const { MediaStreamTrack, RTCPeerConnection } = await import('werift');
    const connection = new RTCPeerConnection({ iceServers: [] });
    this.connection = connection;
    const picture = new MediaStreamTrack({ kind: 'video' });
    connection.addTransceiver(picture, { direction: 'sendonly' });
    connection.connectionStateChange.subscribe((state) => {
      if (state === 'connected') void this.play(picture);
      if (state === 'disconnected' || state === 'failed') this.close();
    });
    await connection.setRemoteDescription(offer);
    await connection.setLocalDescription(await connection.createAnswer());
    return { type: 'answer', sdp: connection.localDescription?.sdp };
  }

  private async play(picture: MediaStreamTrack): Promise<void> {
    const { RtpHeader, RtpPacket } = await import('werift');
    const frames = await porch();
    let sequenceNumber = 0;
    let shown = 0;
    clearInterval(this.playing);
    this.playing = setInterval(() => {
      const frame = frames[shown % frames.length];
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
