/*
 * Checks the platform wrappers against the simulated phone. The tests share one phone object: they
 * change its state or emit events on it, then look at what the listeners heard or what it recorded
 * in `done`. Simulated plug-ins load by dynamic import, so a test waits for the imports to settle
 * before it relies on a listener or a recorded call.
 */
import { exitApp, onOpenUrl, onResume } from './app-life';
import { readPhoneInfo } from './phone-info';
import { connectionType, checkReachable, onConnectionChange } from './network';
import { simulatedPhone } from './simulated/phone';
import { setStatusBarText, statusBarHeight } from './status-bar';
import { vibrate } from './vibration';

describe('the phone', () => {
  const phone = simulatedPhone();

  // A test may leave another kind behind, and on "web" the phone is not asked for anything.
  beforeEach(() => (phone.kind = 'android'));
  afterEach(() => phone.change({ connection: 'wifi' }));

  it('reports to who listens, until that one stops', async () => {
    let heard = 0;
    const stop = onResume(() => heard++);
    // Until the import has settled, the listener isn't attached and would miss the event.
    await vi.dynamicImportSettled();
    phone.emit('resume');
    expect(heard).toBe(1);

    stop();
    phone.emit('resume');
    expect(heard).toBe(1);
  });

  it('hands over the link that started the app, once', async () => {
    // Comes before anyone listens, so the link has to be kept for the first listener; the second
    // must get nothing.
    phone.emit('openUrl', 'corvantsh://panel?id=1');
    const heard: string[] = [];
    onOpenUrl((url) => heard.push(url));
    await vi.dynamicImportSettled();
    onOpenUrl((url) => heard.push(url));
    await vi.dynamicImportSettled();
    expect(heard).toEqual(['corvantsh://panel?id=1']);
  });

  it('knows its connection at any time, and asks nobody without one', async () => {
    const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response());
    const heard: string[] = [];
    onConnectionChange((type) => heard.push(type));
    await vi.dynamicImportSettled();
    expect(connectionType()).toBe('wifi');
    expect(await checkReachable('/page')).toBe(1);

    phone.change({ connection: 'none' });

    expect(heard).toEqual(['none']);
    expect(connectionType()).toBe('none');
    expect(await checkReachable('/page')).toBe(0);
    // The one call is from while there was Wi-Fi: without a connection, `checkReachable` answers 0
    // before it fetches.
    expect(fetched).toHaveBeenCalledOnce();
  });

  it('does what the app asks, and nothing in a plain browser', async () => {
    vibrate();
    exitApp();
    setStatusBarText('light');
    await vi.dynamicImportSettled();
    // Light text goes with the style "DARK", which is named after the background.
    expect(phone.done).toEqual(
      expect.arrayContaining([
        ['vibrate', { duration: 100 }],
        ['exitApp', undefined],
        ['statusBarStyle', { style: 'DARK' }],
      ]),
    );
    phone.kind = 'web';
    vibrate();
    await vi.dynamicImportSettled();
    // Still the three entries from above, so the call on "web" has added none.
    expect(phone.done).toHaveLength(3);
  });

  it.each([
    ['android', 'Android', 'Google'],
    ['ios', 'iOS', 'Apple'],
  ] as const)('tells who it is: %s', async (kind, platform, manufacturer) => {
    phone.kind = kind;
    expect(await readPhoneInfo()).toMatchObject({ platform, manufacturer, uuid: phone.state.uuid });
    expect(await statusBarHeight()).toBe(24);
  });
});
