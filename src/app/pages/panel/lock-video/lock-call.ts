import type { IceSetup } from '../../../service/webrtc.service';
import { robotVoice } from './robot-voice';

/** What a viewer and a lock send each other while they look for a connection. */
export interface SignallingMessage {
  /** On the way to the lock. */
  action?: 'ICE_SERVER_CONFIG' | 'SDP_OFFER' | 'ICE_CANDIDATE';
  /** On the way to the viewer: "SDP_ANSWER", "ICE_CANDIDATE". */
  messageType?: unknown;
  /** JSON text in Base64. */
  messagePayload?: unknown;
  senderClientId?: string;
  /** Names the call; the lock says it back. */
  correlationId?: unknown;
}

export interface CallPartner {
  clientId: string;
  send(message: SignallingMessage): void;
  onConnected(): void;
  onDisconnected(): void;
}

let calls = 0;

/** One connection to a video lock: its picture and sound, and the user's voice. A retry makes another. */
export class LockCall {
  /** The lock's picture and sound. */
  readonly remoteStream = new MediaStream();

  private readonly id = `${Date.now()}-${++calls}`;
  private readonly connection: RTCPeerConnection;
  private microphone?: MediaStream;
  private sender?: RTCRtpSender;
  private robot?: ReturnType<typeof robotVoice>;
  private isTalking = false;
  /** Candidates that have overtaken the lock's answer. */
  private early: RTCIceCandidateInit[] = [];

  constructor(
    private readonly setup: IceSetup,
    private readonly partner: CallPartner,
  ) {
    const connection = new RTCPeerConnection({ iceServers: setup.iceServers });
    this.connection = connection;
    connection.addTransceiver('video', { direction: 'sendrecv' });
    connection.addEventListener('track', ({ track }) => this.remoteStream.addTrack(track));
    connection.addEventListener('icecandidate', ({ candidate }) => {
      const line = candidate?.candidate ?? '';
      if (line.includes('udp') && !line.includes('host')) this.send('ICE_CANDIDATE', candidate);
    });
    connection.addEventListener('iceconnectionstatechange', () => {
      if (connection.iceConnectionState === 'connected') partner.onConnected();
      if (connection.iceConnectionState === 'disconnected') partner.onDisconnected();
    });
  }

  private get isClosed(): boolean {
    return this.connection.signalingState === 'closed';
  }

  get hasMicrophone(): boolean {
    return !!this.microphone;
  }

  /** Fails without one. */
  async openMicrophone(): Promise<void> {
    const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
    const [track] = microphone.getAudioTracks();
    // Meanwhile the call may have ended, or a second tap have opened it.
    if (this.isClosed || this.microphone) return track.stop();
    this.microphone = microphone;
    this.talk(this.isTalking);
    if (this.sender) await this.sender.replaceTrack(track);
    else this.sender = this.connection.addTrack(track, microphone);
  }

  async dial(): Promise<void> {
    if (this.isClosed) return;
    // Who can't talk yet may want to later.
    this.sender ??= this.connection.addTransceiver('audio').sender;
    this.send('ICE_SERVER_CONFIG', this.setup.iceServerConfig);
    const wishes = { offerToReceiveAudio: true, offerToReceiveVideo: true };
    await this.connection.setLocalDescription(await this.connection.createOffer(wishes));
    this.send('SDP_OFFER', this.connection.localDescription);
  }

  /** Fails for a message that is of no use, and the call goes on without it. */
  async receive({ messageType, messagePayload, correlationId }: SignallingMessage): Promise<void> {
    // The answer to an earlier call, or to another phone's.
    if (this.isClosed || (correlationId && correlationId !== this.id)) return;
    const { connection } = this;
    const content = () => JSON.parse(atob(String(messagePayload)));
    if (messageType === 'SDP_ANSWER' && connection.signalingState === 'have-local-offer') {
      await connection.setRemoteDescription(content());
      await Promise.all(this.early.splice(0).map((it) => connection.addIceCandidate(it)));
    } else if (messageType === 'ICE_CANDIDATE') {
      if (connection.remoteDescription) await connection.addIceCandidate(content());
      else this.early.push(content());
    }
  }

  talk(isTalking: boolean): void {
    this.isTalking = isTalking;
    for (const track of this.microphone?.getAudioTracks() ?? []) track.enabled = isTalking;
    if (this.robot) this.robot.track.enabled = isTalking;
  }

  mute(isMute: boolean): void {
    for (const track of this.remoteStream.getAudioTracks()) track.enabled = !isMute;
  }

  /** When this fails, the plain voice is sent. */
  async changeVoice(isRobot: boolean): Promise<void> {
    if (!this.microphone || this.isClosed || isRobot === !!this.robot) return;
    this.robot?.close();
    this.robot = isRobot ? robotVoice(this.microphone) : undefined;
    this.talk(this.isTalking);
    await this.sender?.replaceTrack(this.robot?.track ?? this.microphone.getAudioTracks()[0]);
  }

  close(): void {
    this.robot?.close();
    this.robot = undefined;
    for (const track of this.microphone?.getTracks() ?? []) track.stop();
    this.connection.close();
  }

  private send(action: SignallingMessage['action'], content: unknown): void {
    if (this.isClosed) return;
    this.partner.send({
      action,
      messagePayload: btoa(JSON.stringify(content)),
      senderClientId: this.partner.clientId,
      correlationId: this.id,
    });
  }
}
