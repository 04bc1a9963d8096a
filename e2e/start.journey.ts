import { expect, journey } from './support/journey.ts';

for (const phone of [undefined, 'android', 'ios'] as const) {
  journey(`shows the login page on ${phone ?? 'a plain browser'}`, async ({ open }) => {
    const app = await open({ phone });
    await expect(app.page.locator('app-login')).toBeVisible();
    await app.shot(`login-${phone}`);
    // The app asks for the platform once, so the simulated phone has to be there before all else.
    const platform = await app.page.evaluate(() => document.documentElement.className);
    expect(platform.includes('plt-capacitor')).toBe(!!phone);
  });
}
