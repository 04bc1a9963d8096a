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
