import { type App, expect } from './journey.ts';

/** From the home page to the installer's own, by the logo that only installers know of. */
export async function enterEngineeringMode({ page }: App): Promise<void> {
  await page.locator('header-bar').getByRole('button').first().click();
  await page.getByRole('button', { name: /About Corvant|关于/ }).click();
  await page.locator('app-about img').click();
  await expect(page.getByRole('heading', { name: /My Templates|我的模板/ })).toBeVisible();
}

/** To a page that no screen opens. */
export async function openPage({ page }: App, path: string): Promise<void> {
  await page.evaluate(
    (detail) => document.dispatchEvent(new CustomEvent('openPage', { detail })),
    path,
  );
}
