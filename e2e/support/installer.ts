import { type App, expect } from './journey.ts';

/** From the home page to the logo that only installers know of. It takes up a draft, if there is one. */
export async function tapLogo({ page }: App): Promise<void> {
  await page.locator('header-bar').getByRole('button').first().click();
  await page.getByRole('button', { name: /About Corvant|关于/ }).click();
  await page.locator('app-about img').click();
}

/** From the home page to the installer's own. */
export async function enterEngineeringMode(app: App): Promise<void> {
  await tapLogo(app);
  await expect(app.page.getByRole('heading', { name: /My Templates|我的模板/ })).toBeVisible();
}

/** To a page that no screen opens. */
export async function openPage({ page }: App, path: string, params = {}): Promise<void> {
  // The welcome page would still open the home over it.
  await expect(page).not.toHaveURL(/\/welcome/);
  await page.evaluate(
    (detail) => document.dispatchEvent(new CustomEvent('openPage', { detail })),
    [path, params],
  );
}
