import { decryptText, encryptText } from '../src/app/utils/salted-text.ts';
import { bench } from './support/bench.ts';

bench('the start of the published app', async ({ browser, figure, measure }) => {
  const start = async () => {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
    const page = await context.newPage();
    await page.goto(process.env['PUBLISHED_ADDRESS']!);
    await page.getByRole('heading').first().waitFor();
    return { context, page };
  };
  const firstPaint = () =>
    performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0;

  await measure('login page painted, nothing cached', async () => {
    const { context, page } = await start();
    const time = await page.evaluate(firstPaint);
    await context.close();
    return time;
  });
  const { context, page } = await start();
  await measure('login page painted, scripts cached', async () => {
    await page.reload();
    await page.getByRole('heading').first().waitFor();
    return page.evaluate(firstPaint);
  });
  const heap = await page.evaluate(
    () => (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize,
  );
  figure('memory of its scripts', heap / 1000, 'kB');
  await context.close();
});

bench('opening a stored home of 200 devices on a slow phone', async ({ open, measure }) => {
  const { page } = await open({ home: 'large', devices: 200 });
  const firstCard = page.locator('equip-card').first();
  await firstCard.waitFor();
  await page.addInitScript(() => {
    const times: Record<string, number> = {};
    Object.assign(window, { times });
    const replaceState = history.replaceState;
    history.replaceState = function (...state) {
      times[String(state[2]).split(';')[0]!.split('/').pop()!] ??= performance.now();
      replaceState.apply(this, state);
    };
    new MutationObserver(() => {
      if (!times['card'] && document.querySelector('equip-card')) {
        requestAnimationFrame(() => setTimeout(() => (times['card'] ??= performance.now())));
      }
    }).observe(document, { childList: true, subtree: true });
  });
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 });

  let times: Record<string, number> = {};
  await measure('first cards painted', async () => {
    await page.reload();
    await firstCard.waitFor();
    await page.waitForFunction(() => 'card' in (window as unknown as { times: object }).times);
    times = await page.evaluate(() => (window as unknown as { times: typeof times }).times);
    return times['card'];
  });
  await measure(
    'the welcome page, which stays for 1500 ms',
    () => times['myHome']! - times['welcome']!,
    1,
  );
});

bench('the encrypted store', async ({ measure }) => {
  const login = JSON.stringify({ accessToken: 'x'.repeat(1000), refreshToken: 'x'.repeat(200) });
  const home = 'x'.repeat(300_000);
  const [storedLogin, storedHome] = [login, home].map((text) => encryptText(text, 'passphrase'));
  await measure(
    'reading the login, as every request does',
    () => {
      decryptText(storedLogin!, 'passphrase');
    },
    101,
  );
  await measure('writing 300 kB', () => void encryptText(home, 'passphrase'));
  await measure('reading 300 kB', () => void decryptText(storedHome!, 'passphrase'));
});
