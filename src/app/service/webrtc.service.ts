import { Injectable, inject } from '@angular/core';
import { DiscoverHelperService } from './helper/discover-helper.service';
import { HomeService } from './home.service';
import { LogService } from './log.service';
import { type IceServerConfig, type NatType, VideoSignallingClient } from './webrtc-signalling';

/** The helping servers' passwords last no longer. */
export const PREPARED_FOR_MS = 5 * 60 * 1000;

/** The servers that help a phone and a lock to find each other. */
export interface IceSetup {
  /** For the phone. */
  iceServers: RTCIceServer[];
  /** For the lock. */
  iceServerConfig: IceServerConfig;
}

/**
 * Prepares a video lock's live view before the user opens it. What is prepared is usable while
 * `kinesisVideoClient` is set and `iceServers` is not empty; whoever clears the client asks for a fresh start.
 */
@Injectable({ providedIn: 'root' })
export class WebrtcService {
  private readonly home = inject(HomeService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly log = inject(LogService);

  natType: NatType = 'STUN/TURN';
  iceServers: RTCIceServer[] = [];
  kinesisVideoClient: VideoSignallingClient | null = null;
  channelARN = '';
  endpointsByProtocol: Record<string, string> = {};
  /** The lock gets it, too. */
  getIceServerConfigResponse: IceServerConfig | null = null;
  private preparedFor = { deviceId: '', until: 0 };

  /** Returns at once; the fields show when it is done. */
  initWebRTCClient(deviceId: string, natType: NatType): void {
    this.natType = natType;
    this.iceServers = [];
    this.preparedFor = { deviceId, until: Date.now() + PREPARED_FOR_MS };
    this.kinesisVideoClient = this.newClient();
    if (this.kinesisVideoClient) void this.prepare(this.kinesisVideoClient, deviceId);
  }

  /** What is prepared for this lock, else what the service says now. */
  async iceSetup(deviceId: string, natType: NatType): Promise<IceSetup> {
    const { iceServers, getIceServerConfigResponse: prepared, preparedFor } = this;
    const isOwn = preparedFor.deviceId === deviceId && Date.now() < preparedFor.until;
    if (isOwn && this.kinesisVideoClient && iceServers.length && prepared) {
      return { iceServers, iceServerConfig: prepared };
    }
    const client = this.newClient();
    if (!client) throw new Error('No credentials');
    const { iceServerConfig } = await client.openChannel(deviceId);
    return { iceServers: client.iceServers(natType, iceServerConfig), iceServerConfig };
  }

  private newClient(): VideoSignallingClient | null {
    const token = this.home.getIotToken();
    if (!token) return null;
    return new VideoSignallingClient(token.endpoint.split('.')[3] ?? '', {
      accessKeyId: token.awsAccessKeyId,
      secretAccessKey: token.awsSecretAccessKey,
      sessionToken: token.sessionToken,
    });
  }

  private async prepare(client: VideoSignallingClient, deviceId: string): Promise<void> {
    // A newer preparation, or the live view itself, may have taken over meanwhile.
    const isCurrent = () => this.kinesisVideoClient === client;
    try {
      const channel = await client.openChannel(deviceId);
      if (!isCurrent()) return;
      this.channelARN = channel.channelARN;
      this.endpointsByProtocol = channel.endpointsByProtocol;
      this.getIceServerConfigResponse = channel.iceServerConfig;
      this.iceServers = client.iceServers(this.natType, channel.iceServerConfig);
      this.log.log(
        'WebrtcService initWebRTCClient',
        this.channelARN,
        this.endpointsByProtocol,
        this.iceServers.map((server) => server.urls),
      );
    } catch (error) {
      if (!isCurrent()) return;
      this.log.error('WebrtcService startViewer error:', error);
      // The credentials may be too old; a new link to the cloud fetches others.
      this.discover.connectToNetwork(true);
    }
  }
}
