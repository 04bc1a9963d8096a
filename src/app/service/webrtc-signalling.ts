import { environment } from '../../environments/environment';
import { type AwsCredentials, signPost } from '../utils/aws-signature';
import { hostAddress } from '../utils/host-address';
import { list, record, type Shape, type Shaped, text } from '../utils/shape';

export const NAT_TYPES = ['STUN/TURN', 'TURN', 'STUN'] as const;
/** Which servers help the phone to find a way to the lock. */
export type NatType = (typeof NAT_TYPES)[number];

const channelReply = record({ ChannelInfo: record({ ChannelARN: text }) });
const endpointReply = record({
  ResourceEndpointList: list(record({ Protocol: text, ResourceEndpoint: text })),
});
const iceServerConfig = record({
  IceServerList: list(record({ Uris: list(text), Username: text, Password: text })),
});
/** The service's whole answer; the lock gets it, too. */
export type IceServerConfig = Shaped<typeof iceServerConfig>;

/** What a viewer needs to call a video lock. */
export interface SignallingChannel {
  channelARN: string;
  /** By protocol: "WSS", "HTTPS". */
  endpointsByProtocol: Record<string, string>;
  iceServerConfig: IceServerConfig;
}

/** A phone whose clock is further off than this signs requests that the service refuses. */
const TOLERATED_SKEW = 5 * 60 * 1000;

/** The cloud's video-signalling service, in one region and with one set of credentials. */
export class VideoSignallingClient {
  /** How far the service's clock is ahead of the phone's, in milliseconds. */
  clockOffset = 0;

  constructor(
    readonly region: string,
    private readonly credentials: AwsCredentials,
  ) {}

  /** Finds the lock's channel, where to reach it, and the servers that help with the connection. */
  async openChannel(deviceId: string): Promise<SignallingChannel> {
    const service = hostAddress(inRegion(environment.videoBase, this.region), 'http');
    const { ChannelInfo } = await this.ask(
      `${service}/describeSignalingChannel`,
      { ChannelName: deviceId },
      channelReply,
    );
    const { ChannelARN } = ChannelInfo;
    const { ResourceEndpointList } = await this.ask(
      `${service}/getSignalingChannelEndpoint`,
      {
        ChannelARN,
        SingleMasterChannelEndpointConfiguration: { Protocols: ['WSS', 'HTTPS'], Role: 'VIEWER' },
      },
      endpointReply,
    );
    const endpointsByProtocol = Object.fromEntries(
      ResourceEndpointList.map((endpoint) => [endpoint.Protocol, endpoint.ResourceEndpoint]),
    );
    return {
      channelARN: ChannelARN,
      endpointsByProtocol,
      iceServerConfig: await this.ask(
        `${endpointsByProtocol['HTTPS']}/v1/get-ice-server-config`,
        { ChannelARN },
        iceServerConfig,
      ),
    };
  }

  /** The servers for the phone's side of the connection. */
  iceServers(natType: NatType, { IceServerList }: IceServerConfig): RTCIceServer[] {
    const stun = { urls: `stun:${inRegion(environment.stunBase, this.region)}:443` };
    const turn = IceServerList.map(({ Uris, Username, Password }) => ({
      urls: Uris,
      username: Username,
      credential: Password,
    }));
    return { 'STUN/TURN': [stun, ...turn], STUN: [stun], TURN: turn }[natType] ?? [];
  }

  private async ask<T>(address: string, question: object, shape: Shape<T>): Promise<T> {
    const body = JSON.stringify(question);
    const send = () => {
      const { region, credentials } = this;
      const now = new Date(Date.now() + this.clockOffset);
      const headers = signPost(address, body, {
        service: 'kinesisvideo',
        region,
        credentials,
        now,
      });
      return fetch(address, { method: 'POST', headers, body });
    };
    let response = await send();
    if (!response.ok && this.correctClock(response)) response = await send();
    if (!response.ok) throw new Error(`${new URL(address).pathname} answers ${response.status}`);
    return shape(await response.json());
  }

  /** True when the clock was so wrong that another try is worth it. */
  private correctClock(response: Response): boolean {
    const offset = Date.parse(response.headers.get('date') ?? '') - Date.now();
    if (!(Math.abs(offset - this.clockOffset) > TOLERATED_SKEW)) return false;
    this.clockOffset = offset;
    return true;
  }
}

const inRegion = (host: string, region: string): string => host.replace('{region}', region);
