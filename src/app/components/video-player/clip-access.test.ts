/*
 * Checks for which addresses `accessHeaders` hands out the login headers, and that the others get
 * an empty object rather than part of them.
 */
import { environment } from '../../../environments/environment';
import { accessHeaders } from './clip-access';

describe('the login goes with the parts of a clip', () => {
  const PLAYLIST = 'https://media.example.com/clip/index.m3u8';
  // `accessHeaders` reads `clipHosts` at each call, so setting it after the import still counts.
  // The host of `PLAYLIST` is left out on purpose: "1.ts" resolves to it and must get nothing.
  beforeAll(() => Object.assign(environment, { clipHosts: ['clips.example.com'] }));

  it.each([
    ['to a host of the settings', 'https://clips.example.com/clip/1.ts', true],
    ['to the cloud', `http://${environment.apiBase}/clip/1.ts`, true],
    ['not to whoever has the playlist', '1.ts', false],
    ['not over an open line', 'http://clips.example.com/clip/1.ts', false],
    ['not with a signature', 'https://clips.example.com/1.ts?X-Amz-Algorithm=AWS4', false],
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
