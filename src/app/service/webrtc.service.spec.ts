/*
 * Tests how WebrtcService prepares a video call, with the real signalling client beneath it and
 * only fetch, the token and the reconnection replaced. The fake fetch notes each request before it
 * answers, so tests can check order, content and signatures, or answer by the number of requests
 * so far. Preparation runs in the background; tests wait until servers appear or a reconnection is
 * asked for.
 */
import { Sha256 } from '@aws-crypto/sha256-js';
import { TestBed } from '@angular/core/testing';
import { SignatureV4 } from '@smithy/signature-v4';
import { environment } from '../../environments/environment';
import { DiscoverHelperService } from './helper/discover-helper.service';
import { HomeService } from './home.service';
import type { IotToken } from './model/iot-token';
import type { NatType } from './webrtc-signalling';
import { WebrtcService } from './webrtc.service';

/**
 * The signature check expects the region cn-test-1, which occurs in this token only as a part of
 * the endpoint.
 */
const TOKEN = {
  endpoint: 'a1.ats.iot.cn-test-1.example.com',
  awsAccessKeyId: 'ASIA1',
  awsSecretAccessKey: 'secret-key',
  sessionToken: 'session-token',
};
/**
 * The client's shape doesn't name Ttl, but the first test expects it back: the service's answer
 * has to be kept whole.
 */
const TURN = [
  {
    Uris: ['turn:1.example.com:443?transport=udp'],
    Username: 'u1',
    Password: 'turn-password',
    Ttl: 300,
  },
  { Uris: ['turn:2.example.com:443'], Username: 'u2', Password: 'turn-password', Ttl: 300 },
];
/**
 * The keys below match only while videoBase has no {region} in it, since the client would fill
 * that in before asking.
 */
const service = `http://${environment.videoBase}`;
/**
 * The last key must agree with the HTTPS endpoint above it, from which the client builds its third
 * address. For an address without an entry, Response.json throws, and the preparation fails.
 */
const ANSWERS: Record<string, object> = {
  [`${service}/describeSignalingChannel`]: {
    ChannelInfo: { ChannelARN: 'arn:lock', Version: '1' },
  },
  [`${service}/getSignalingChannelEndpoint`]: {
    ResourceEndpointList: [
      { Protocol: 'HTTPS', ResourceEndpoint: 'https://ask.example.com' },
      { Protocol: 'WSS', ResourceEndpoint: 'wss://talk.example.com' },
    ],
  },
  'https://ask.example.com/v1/get-ice-server-config': { IceServerList: TURN },
};

describe('preparing the live view of a video lock', () => {
  let webrtc: WebrtcService;
  let asked: { address: string; headers: Record<string, string>; body: string }[];
  let answer: (address: string) => Response | Promise<Response>;
  let token: IotToken | undefined;
  const reconnect = vi.fn();

  beforeEach(() => {
    asked = [];
    answer = (address) => Response.json(ANSWERS[address]);
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, options) => {
      const { headers, body } = options as { headers: Record<string, string>; body: string };
      asked.push({ address: address as string, headers, body });
      return answer(address as string);
    });
    // One mock serves all tests. Calls left from an earlier one would let failed() pass at once.
    reconnect.mockClear();
    TestBed.configureTestingModule({
      providers: [
        { provide: DiscoverHelperService, useValue: { connectToNetwork: reconnect } },
        { provide: HomeService, useValue: { getIotToken: () => token } },
      ],
    });
    token = TOKEN;
    webrtc = TestBed.inject(WebrtcService);
  });

  const prepared = () => vi.waitFor(() => expect(webrtc.iceServers).not.toEqual([]));
  const failed = () => vi.waitFor(() => expect(reconnect).toHaveBeenCalledWith(true));

  /** The signature that an independent signer gives to what was sent, at the time that it names. */
  async function independentSignature({ address, headers, body }: (typeof asked)[number]) {
    const { host, hostname, pathname } = new URL(address);
    // With applyChecksum on, the signer would add a checksum header to the signed ones, and the
    // signature would no longer fit the headers listed below.
    const signer = new SignatureV4({
      service: 'kinesisvideo',
      region: 'cn-test-1',
      credentials: {
        accessKeyId: TOKEN.awsAccessKeyId,
        secretAccessKey: TOKEN.awsSecretAccessKey,
        sessionToken: TOKEN.sessionToken,
      },
      sha256: Sha256,
      applyChecksum: false,
    });
    // The header writes the time without separators, a form that Date doesn't parse; the
    // replacement puts them in.
    const time = headers['x-amz-date'].replace(
      /(....)(..)(..)T(..)(..)(..)Z/,
      '$1-$2-$3T$4:$5:$6Z',
    );
    // The protocol isn't part of the signature, so https does for the http addresses, too.
    const request = { method: 'POST', protocol: 'https:', hostname, path: pathname, body };
    const signed = await signer.sign(
      { ...request, headers: { host, 'content-type': 'application/json' } },
      { signingDate: new Date(time) },
    );
    return signed.headers['authorization'];
  }

  it('finds the channel, its endpoints and the helping servers, with signed requests', async () => {
    webrtc.initWebRTCClient('lock1', 'STUN/TURN');
    await prepared();

    // The order counts: the ARN from the first answer goes into the second and third questions.
    expect(asked.map(({ address, body }) => [address, JSON.parse(body)])).toEqual([
      [`${service}/describeSignalingChannel`, { ChannelName: 'lock1' }],
      [
        `${service}/getSignalingChannelEndpoint`,
        {
          ChannelARN: 'arn:lock',
          SingleMasterChannelEndpointConfiguration: { Protocols: ['WSS', 'HTTPS'], Role: 'VIEWER' },
        },
      ],
      ['https://ask.example.com/v1/get-ice-server-config', { ChannelARN: 'arn:lock' }],
    ]);
    for (const request of asked) {
      expect(request.headers['authorization']).toBe(await independentSignature(request));
    }
    expect(webrtc).toMatchObject({
      channelARN: 'arn:lock',
      endpointsByProtocol: { WSS: 'wss://talk.example.com', HTTPS: 'https://ask.example.com' },
      getIceServerConfigResponse: { IceServerList: TURN },
    });
  });

  it.each<[NatType, (string | string[])[]]>([
    ['STUN/TURN', [`stun:${environment.stunBase}:443`, TURN[0].Uris, TURN[1].Uris]],
    ['STUN', [`stun:${environment.stunBase}:443`]],
    ['TURN', [TURN[0].Uris, TURN[1].Uris]],
  ])('chooses the servers for %s', async (natType, urls) => {
    webrtc.initWebRTCClient('lock1', natType);
    await prepared();
    expect(webrtc.iceServers.map((server) => server.urls)).toEqual(urls);
    // TURN servers come after the STUN server, so the last one has a password unless STUN alone
    // was chosen.
    expect(webrtc.iceServers.at(-1)?.credential).toBe(
      natType === 'STUN' ? undefined : 'turn-password',
    );
  });

  it('keeps to the latest choice when an earlier preparation ends late', async () => {
    let endFirst: (response: Response) => void = () => undefined;
    // Leaves the first request open until the test calls endFirst.
    answer = () => new Promise((resolve) => (endFirst = resolve));
    webrtc.initWebRTCClient('lock1', 'TURN');
    // This can be swapped at once because the first request goes out before initWebRTCClient
    // returns. If the service waited for something beforehand, both preparations would get these
    // answers and endFirst would end nothing.
    answer = (address) => Response.json(ANSWERS[address]);
    webrtc.initWebRTCClient('lock1', 'STUN');
    await prepared();

    // Without a date header the client doesn't try again, so the older preparation fails here.
    endFirst(new Response(null, { status: 500 }));
    // A timer runs after the pending promise steps, so the late failure has had its effect before
    // the checks.
    await new Promise((resolve) => setTimeout(resolve));

    // One server means the STUN choice has stayed; TURN would give two.
    expect(webrtc.iceServers).toHaveLength(1);
    expect(reconnect).not.toHaveBeenCalled();
  });

  it('hands what is prepared to the live view of that lock only', async () => {
    webrtc.initWebRTCClient('lock1', 'TURN');
    await prepared();
    // Emptied so that any request made by iceSetup itself would show.
    asked = [];
    expect((await webrtc.iceSetup('lock1', 'TURN')).iceServers).toHaveLength(2);
    expect(asked).toEqual([]);
    await webrtc.iceSetup('lock2', 'TURN');
    expect(JSON.parse(asked[0].body)).toEqual({ ChannelName: 'lock2' });
  });

  it('signs by the clock of the service when the phone has a wrong one', async () => {
    // One hour, well over the five minutes that the client tolerates, so the refusal leads to a
    // second try.
    const ahead = 3_600_000;
    const date = new Date(Date.now() + ahead).toUTCString();
    answer = (address) =>
      asked.length === 1
        ? new Response(null, { status: 403, headers: { date } })
        : Response.json(ANSWERS[address]);
    webrtc.initWebRTCClient('lock1', 'STUN');
    await prepared();

    // One refused request, its repetition, and the two that follow.
    expect(asked).toHaveLength(4);
    expect(asked[1].headers['authorization']).toBe(await independentSignature(asked[1]));
    // The date header has whole seconds only and the test takes time itself, so the offset can't
    // be exactly an hour.
    expect(Math.abs(webrtc.kinesisVideoClient!.clockOffset - ahead)).toBeLessThan(5000);
  });

  it('asks for a new link to the cloud when the service refuses', async () => {
    const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    // No date header, hence no correction of the clock: the first refusal is final.
    answer = () => new Response(null, { status: 403 });
    webrtc.initWebRTCClient('lock1', 'STUN');
    await failed();
    expect(webrtc.iceServers).toEqual([]);
    expect(String(logged.mock.calls[0])).toContain('WebrtcService startViewer error:');
  });

  it('does nothing without credentials, and keeps secrets out of the log', async () => {
    const logged = vi.spyOn(console, 'log').mockImplementation(() => undefined);
    webrtc.initWebRTCClient('lock1', 'TURN');
    await prepared();
    // Shows that the servers were logged at all; with an empty log the next check would prove
    // nothing.
    expect(JSON.stringify(logged.mock.calls)).toContain('turn:1.example.com');
    expect(JSON.stringify(logged.mock.calls)).not.toMatch(/secret-key|session-token|turn-password/);

    token = undefined;
    asked = [];
    webrtc.initWebRTCClient('lock1', 'TURN');
    // Checked without waiting: the servers of the earlier preparation must be gone when the call
    // returns.
    expect(webrtc.iceServers).toEqual([]);
    expect(asked).toEqual([]);
  });
});
