import { Sha256 } from '@aws-crypto/sha256-js';
import { SignatureV4 } from '@smithy/signature-v4';
import { signPost, signUrl } from './aws-signature';

describe('a signature', () => {
  // `/`, `+` and `=` change when percent-encoded, so a token put into the query as it is would
  // show up.
  const credentials = { accessKeyId: 'ASIA1', secretAccessKey: 's/e+c', sessionToken: 't/o+k=en' };
  // Signed as 20260304T050607Z, without the milliseconds; the first eight digits go into the
  // scope.
  const now = new Date('2026-03-04T05:06:07.890Z');

  it.each([
    [
      'the video service',
      'kinesisvideo',
      '/',
      { 'X-Amz-ChannelARN': "arn:aws:x/lock(1)!*'" },
      false,
    ],
    ['the message broker', 'iotdevicegateway', '/mqtt', {}, true],
  ])(
    'in an address for %s is the one that an independent signer makes',
    async (_, service, path, query, beside) => {
      // The port is part of the signed host.
      const host = 'a.b.c.cn-test-1.example.com:8443';
      // The library would sign a token that it knows of, so for the broker it gets none, and the
      // expectation below adds it.
      const signer = new SignatureV4({
        service,
        region: 'cn-test-1',
        credentials: beside ? { ...credentials, sessionToken: undefined } : credentials,
        sha256: Sha256,
      });
      const expected = await signer.presign(
        { method: 'GET', protocol: 'wss:', hostname: host, path, query, headers: { host } },
        { signingDate: now, expiresIn: 299 },
      );

      // `URLSearchParams` leaves `*` bare, while the signature needs %2A: `signUrl` has to encode
      // the fields anew.
      const address = `wss://${host}${path}?${new URLSearchParams(query)}`;
      const signed = new URL(
        signUrl(address, {
          service,
          region: 'cn-test-1',
          credentials,
          expires: 299,
          tokenBeside: beside,
          now,
        }),
      );

      expect(Object.fromEntries(signed.searchParams)).toEqual({
        ...expected.query,
        'X-Amz-Security-Token': credentials.sessionToken,
      });
      expect(signed.host + signed.pathname).toBe(host + path);
    },
  );

  it('in the headers of a request is the one that an independent signer makes', async () => {
    const host = 'video.cn-test-1.example.com';
    // The ü takes two bytes in UTF-8, so the hash of the body depends on the right encoding.
    const body = '{"ChannelName":"Tür 1"}';
    const options = { service: 'kinesisvideo', region: 'cn-test-1', credentials };
    // Otherwise the library would add and sign a checksum header that `signPost` does not send.
    const signer = new SignatureV4({ ...options, sha256: Sha256, applyChecksum: false });
    const { headers } = await signer.sign(
      {
        method: 'POST',
        protocol: 'https:',
        hostname: host,
        path: '/v1/ask',
        headers: { host, 'content-type': 'application/json' },
        body,
      },
      { signingDate: now },
    );

    const signed = signPost(`https://${host}/v1/ask`, body, { ...options, now });
    // `signPost` signs the host but does not return it, so it is added for the comparison.
    expect({ host, ...signed }).toEqual(headers);
  });
});
