/*
 * Answers signed requests about the signalling channels of video locks. answer() reads the body,
 * has signer() work out whose credentials signed it, and only then parses it and calls the handler
 * for the path. A missing or wrong signature ends in 403, and a handler that returns undefined in
 * 404. The grant from the signature also decides which homes' locks the request can reach.
 */
import { Sha256 } from '@aws-crypto/sha256-js';
import { SignatureV4 } from '@smithy/signature-v4';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { Broker, Grant } from '../broker/broker.ts';
import type { Payload } from '../home/records.ts';
import type { World } from '../home/world.ts';

const TIME_TOLERANCE = 5 * 60 * 1000;

interface Question {
  params: Payload;
  grant: Grant;
  host: string;
}

/** The cloud service through which phones find video locks. Each lock has a channel with its own id. */
export class VideoSignalling {
  constructor(
    private readonly world: World,
    private readonly broker: Broker,
  ) {}

  private readonly answers: Record<string, (question: Question) => object | undefined> = {
    '/describeSignalingChannel': ({ params, grant }) => {
      const name = String(params.ChannelName);
      // An unknown lock and one of another home give the same reply.
      if (!this.isVideoLock(name, grant)) return undefined;
      const channel = { ChannelName: name, ChannelARN: `arn:aws:kinesisvideo:channel/${name}` };
      return { ChannelInfo: { ...channel, ChannelStatus: 'ACTIVE' } };
    },
    '/getSignalingChannelEndpoint': ({ host }) => ({
      ResourceEndpointList: [
        { Protocol: 'HTTPS', ResourceEndpoint: `http://${host}` },
        { Protocol: 'WSS', ResourceEndpoint: `ws://${host}` },
      ],
    }),
    // Nobody listens there: on one machine, phone and lock find each other without help.
    '/v1/get-ice-server-config': () => ({
      IceServerList: [
        { Uris: ['turn:localhost:3478?transport=udp'], Username: 'u', Password: 'p', Ttl: 300 },
      ],
    }),
  };

  /**
   * To be asked before answer(), which calls the handler without looking whether there is one.
   */
  knows(path: string): boolean {
    return path in this.answers;
  }

  async answer(path: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    // Phones with a wrong clock set themselves by it.
    response.setHeader('Access-Control-Expose-Headers', 'Date');
    const reply = (status: number, record: object) => {
      response.writeHead(status, { 'Content-Type': 'application/json' });
      response.end(JSON.stringify(record));
    };
    // The signature covers the body, so it is kept as the text that arrived until the check is
    // done.
    const body = await text(request);
    const grant = await this.signer(request, body);
    if (!grant) return reply(403, { message: 'The signature does not match.' });
    const params = JSON.parse(body) as Payload;
    const answer = this.answers[path]({ params, grant, host: request.headers.host ?? '' });
    return answer ? reply(200, answer) : reply(404, { message: 'There is no such channel.' });
  }

  /** Whose credentials the request is signed with. */
  private async signer(request: IncomingMessage, body: string): Promise<Grant | undefined> {
    const { host = '', authorization = '', ...headers } = request.headers;
    const grant = this.broker.grant(/Credential=([^/]+)/.exec(authorization)?.[1] ?? '');
    // Turns "20250102T030405Z" into "2025-01-02T03:04:05Z", which Date can read.
    const time = String(headers['x-amz-date']).replace(
      /^(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/,
      '$1-$2-$3T$4:$5:$6Z',
    );
    const signingDate = new Date(time);
    // A date that can't be read gives NaN, which compares as false with everything; the negated
    // comparison refuses it, where >= would let it through.
    if (!grant || !(Math.abs(signingDate.getTime() - Date.now()) < TIME_TOLERANCE))
      return undefined;

    const signer = new SignatureV4({
      service: 'kinesisvideo',
      region: grant.endpoint.split('.')[3],
      credentials: {
        accessKeyId: grant.awsAccessKeyId,
        secretAccessKey: grant.awsSecretAccessKey,
        sessionToken: grant.sessionToken,
      },
      sha256: Sha256,
      applyChecksum: false,
    });
    // Signs the same request again with the secret on record. Date, host, path, content type and
    // body must be those the phone signed, or the result differs.
    const expected = await signer.sign(
      {
        method: 'POST',
        protocol: 'https:',
        hostname: host,
        path: request.url ?? '',
        headers: { host, 'content-type': String(headers['content-type']) },
        body,
      },
      { signingDate },
    );
    // The whole header has to match, including its list of signed headers, not just the signature
    // at its end.
    return expected.headers['authorization'] === authorization ? grant : undefined;
  }

  private isVideoLock(id: string, grant: Grant): boolean {
    // Both must hold for the same home: it has this lock, and the grant reaches it.
    return [...this.world.homes.values()].some(
      (home) => home.things[id]?.lock?.type === 'Lock_K481' && grant.mayReach(home.homeId),
    );
  }
}
