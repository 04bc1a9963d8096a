import type { Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';

/** The page in front, by its name. */
const front = (page: Page, name: string) =>
  page.locator(`section[aria-label="${name}"]`).filter({ visible: true }).last();

const press = (app: App, page: string, button: string) =>
  front(app.page, page).getByRole('button', { name: button, exact: true }).click();

const goBackInBrowser = (app: App) => app.page.evaluate(() => history.back());

const ways = [
  ['the phone’s back button', (app: App) => app.emit('backButton')],
  ['the browser’s back', goBackInBrowser],
  ['the page’s own back', (app: App, page: string) => press(app, page, 'back')],
] as const;

for (const [way, goBack] of ways) {
  journey(`returns to each page as it was left, by ${way}`, async ({ open }) => {
    const app = await open({ phone: 'android', path: '/playground/one' });
    await expect(front(app.page, 'one')).toBeVisible();
    await front(app.page, 'one').getByLabel('Note').fill('of other parameters');
    await press(app, 'one', 'refresh');
    await expect(front(app.page, 'one').getByLabel('Note')).toHaveValue('');
    await front(app.page, 'one').getByLabel('Note').fill('kept');
    await press(app, 'one', 'open /playground/two');
    await press(app, 'two', 'open /playground/one');
    await expect(front(app.page, 'one').getByLabel('Note')).toHaveValue('');

    await goBack(app, 'one');
    await expect(front(app.page, 'two')).toContainText('entered 2');
    await goBack(app, 'two');
    await expect(front(app.page, 'one').getByLabel('Note')).toHaveValue('kept');
    await expect(front(app.page, 'one')).toContainText('entered 2, left 1');
    expect(app.page.url()).toContain('/playground/one;turn=1');
  });
}

journey(
  'leaves the page in the pane first, and tells it when the home page is left',
  async ({ open }) => {
    const app = await open({ path: '/playground/panes', landscape: true });
    await press(app, 'empty', 'open /playground/panes/left');
    await press(app, 'left', 'open /playground/three');
    await goBackInBrowser(app);
    await expect(front(app.page, 'left')).toContainText('entered 2, left 1');
    await goBackInBrowser(app);
    await expect(front(app.page, 'empty')).toBeVisible();
    await expect(front(app.page, 'left')).toHaveCount(0);
  },
);

journey('closes the app only on a second press within two seconds', async ({ open }) => {
  const app = await open({ phone: 'android' });
  await expect(app.page.locator('app-login')).toBeVisible();
  const pressAt = async (ms: number) => {
    await app.page.clock.setFixedTime(1_800_000_000_000 + ms);
    await app.emit('backButton');
  };
  const asked = async () => (await app.asked()).flat();

  await pressAt(0);
  await expect(app.page.getByRole('status').filter({ hasText: 'Press again to exit' })).toHaveCount(
    1,
  );
  await pressAt(2000);
  expect(await asked()).not.toContain('exitApp');
  await pressAt(3999);
  await expect.poll(asked).toContain('exitApp');
});
