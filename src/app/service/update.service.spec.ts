/*
 * Runs `UpdateService` against a test cloud and a simulated phone. `check` drives one version
 * query and returns the published event together with what the cloud was asked. `upgrade` builds
 * on it: it checks first, then downloads, and gathers the progress reports until the run has
 * ended. The tests replace `fetch`, so they decide the bytes, the status and the address that
 * count.
 */
import { TestBed } from '@angular/core/testing';
import { TestCloud } from '../../test-cloud';
import { environment } from '../../environments/environment';
import { simulatedPhone } from '../platform/simulated/phone';
import { EventBusService } from './event/event-bus.service';
import { UpdateService, isNewerApp } from './update.service';

describe('new versions of the app', () => {
  const phone = simulatedPhone();
  let cloud: TestCloud;
  let service: UpdateService;

  beforeEach(async () => {
    cloud = new TestCloud();
    await cloud.signIn();
    service = TestBed.inject(UpdateService);
    phone.change({ storageFull: false, appVersion: '2.1.0-11' });
  });

  // The version decides first, so build 99 of 2.0.9 is still older than build 5 of 2.1.0. "9.9.9"
  // has no build part and is never newer.
  it.each([
    ['2.0.9-9', '2.1.0-5', true],
    ['2.1.0-11', '2.1.0-12', true],
    ['2.1.0-11', '2.1.0-11', false],
    ['2.1.0-5', '2.0.9-99', false],
    ['2.1.0-5', '9.9.9', false],
    ['2.1.0-5', '3.1-5', false],
  ])('has %s followed by %s: %s', (current, newest, isNewer) => {
    expect(isNewerApp(current, newest)).toBe(isNewer);
  });

  /** What is published, and what the cloud was asked. */
  async function check(reply: object | null) {
    // The subscription comes before the query, so that the event can't be missed.
    const answer = new Promise((resolve) =>
      TestBed.inject(EventBusService).subscribe('app_version_check', resolve),
    );
    service.checkAppVersion();
    const { request } = await cloud.answer(reply);
    return { ...((await answer) as object), asked: request.body };
  }
  const latest = (version: string, required?: string) => ({
    code: 200,
    body: { version, url: 'https://files.example.com/app.apk', required },
  });

  // The last two columns are `need` and `force`. A missing `required` counts as forced, and iOS is
  // offered even the version it already has, because builds are compared on Android only.
  it.each<[string, 'android' | 'ios', object | null, boolean, boolean]>([
    ['an optional one', 'android', latest('2.1.0-12', 'optional'), true, false],
    ['one that must be taken', 'android', latest('2.1.0-12'), true, true],
    ['what iOS has no number for', 'ios', latest('2.1.0-11', 'optional'), true, false],
    ['nothing newer', 'android', latest('2.1.0-11', 'optional'), false, false],
    ['the latest', 'ios', latest('LATEST'), false, false],
    ['a refusal', 'ios', { ...latest('3.0.0-1'), code: 500 }, false, false],
    ['no answer', 'android', null, false, false],
  ])('offers %s on %s', async (_, kind, reply, need, force) => {
    phone.kind = kind;
    const asked = { type: 'APP', os: kind, version: '2.1.0-11' };
    expect(await check(reply)).toEqual({ need, force, asked });
  });

  it('needs none in a browser', async () => {
    const publish = vi.spyOn(TestBed.inject(EventBusService), 'publish');
    service.checkAppVersion();
    await cloud.silent();
    expect(publish).toHaveBeenCalledWith('app_version_check', { need: false, force: false });
  });

  /** Downloads what was offered, and tells all that is reported of it. */
  async function upgrade(offer: object = latest('2.1.0-12')): Promise<unknown[][]> {
    phone.kind = 'android';
    // The check has to come first: it stores the address and version that `upgradeApp` downloads.
    await check(offer);
    const reports: unknown[][] = [];
    await new Promise<void>((resolve) =>
      service.upgradeApp((...report) => {
        reports.push(report);
        // A bare 100 doesn't end the run, since the file's address follows only after the package
        // has been examined. Waiting for a file or a negative number catches both ends.
        if (report[1] || report[0] < 0) resolve();
      }),
    );
    return reports;
  }

  it('downloads the package in steps, and hands it to the installer', async () => {
    // 50 of 101 bytes are 49.5 percent, reported as 49, which shows that the share is rounded
    // down.
    const halves = new ReadableStream({
      start(stream) {
        stream.enqueue(new Uint8Array(50));
        stream.enqueue(new Uint8Array(51));
        stream.close();
      },
    });
    const reply = new Response(halves, { headers: { 'Content-Length': '101' } });
    vi.spyOn(globalThis, 'fetch').mockResolvedValue(reply);
    const reports = await upgrade();
    const file = '/CACHE/2.1.0-12.apk';
    expect(reports).toEqual([[49], [100], [100, file]]);

    service.onInstall(file);
    await vi.dynamicImportSettled();
    const contentType = 'application/vnd.android.package-archive';
    expect(phone.done).toEqual([['openFile', { filePath: file, contentType }]]);
  });

  it.each([
    ['the server has none', 404, {}],
    ['the phone is full', 200, { storageFull: true }],
    ['it is another app', 200, { downloadedPackage: { packageId: 'app.other' } }],
    ['somebody else has signed it', 200, { downloadedPackage: { signers: ['0bad'] } }],
  ])('reports a failed download: %s', async (_, status, state) => {
    vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('x', { status }));
    const sound = { storageFull: false, downloadedPackage: {} };
    // `beforeEach` doesn't reset `downloadedPackage`, so each row has to put it back, or the next
    // test would get a foreign package.
    onTestFinished(() => phone.change(sound));
    phone.change({ ...sound, ...state });
    expect((await upgrade()).at(-1)).toEqual([-1]);
  });

  it.each([
    ['https://files.example.com/app.apk', 100],
    ['http://files.example.com/app.apk', -1],
  ])('ends at %s with %i in the published app', async (url, end) => {
    vi.spyOn(environment, 'production', 'get').mockReturnValue(true);
    const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('x'));
    const reports = await upgrade({ code: 200, body: { version: '2.1.0-12', url } });
    // A plain http address must end in -1 without ever having been fetched, so the calls are
    // examined as well as the last report.
    const isFetched = fetched.mock.calls.some(([address]) => address === url);
    expect([reports.at(-1)![0], isFetched]).toEqual([end, end > 0]);
  });

  it('lets the cloud choose no name for the file but a version', async () => {
    vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('x'));
    // The characters "?", "a", "%" and "F" are dropped and the digit 2 stays, which turns
    // "12?a%2F" into "122".
    const reports = await upgrade(latest('2.1.0-12?a%2F'));
    expect(reports.at(-1)).toEqual([100, '/CACHE/2.1.0-122.apk']);
  });

  it('leaves the rest to the store on iOS', async () => {
    phone.kind = 'ios';
    service.upgradeApp(() => expect.unreachable());
    expect(phone.done).toEqual([['openStorePage', { address: environment.appStoreUrl }]]);
  });
});
