import { environment } from '../../../environments/environment';
import { accessHeaders } from './clip-access';

describe('the login goes with the parts of a clip', () => {
  const PLAYLIST = 'https://media.example.com/clip/index.m3u8';

  it.each([
    ['to the host of the playlist', 'https://media.example.com/clip/1.ts', true],
    ['to the cloud', `http://${environment.apiBase}/clip/1.ts`, true],
    ['not to anybody else', 'https://elsewhere.example.com/clip/1.ts', false],
    ['not over an open line', 'http://media.example.com/clip/1.ts', false],
    ['not with a signature', `${PLAYLIST}?X-Amz-Algorithm=AWS4-HMAC-SHA256`, false],
  ])('%s', (_, address, goes) => {
    const headers = accessHeaders(address, PLAYLIST, 'token');
    expect(headers).toEqual(
      goes
        ? {
            Accept: 'application/octet-stream',
            Authorization: 'Bearer token',
            'x-api-key': environment.xApiKey,
          }
        : {},
    );
  });
});
