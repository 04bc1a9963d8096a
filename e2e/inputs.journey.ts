/*
 * Tries the input widgets of a gallery page on a phone: a password field with a keyboard of its
 * own, a field for a code sent by SMS, and a video. The journeys are independent of one another,
 * and each opens the page anew.
 */
import { expect, journey } from './support/journey.ts';

journey('types a password that only the field gets to see', async ({ open }) => {
  const app = await open({ phone: 'android', path: '/gallery/inputs' });
  const { page } = app;
  const password = page.locator('app-secret-field input');
  const keyboard = page.getByRole('group', { name: 'Secure keyboard' });
  const key = (name: string) => keyboard.getByRole('button', { name, exact: true });

  // The field lies where the keyboard will be, and must stay in sight.
  await password.tap();
  await expect(keyboard).toBeVisible();
  await expect(password).toBeInViewport({ ratio: 1 });
  // Shift stays on until it is tapped again. The keys give `Hom` and an `m` that Delete takes
  // back, then `1`.
  for (const name of ['Shift', 'H', 'Shift', 'o', 'm', 'm', 'Delete', 'Numbers', '1']) {
    await key(name).tap();
  }
  // A key of the ordinary keyboard gets into the field as well.
  await password.press('!');
  await expect(password).toHaveValue('Hom1!');
  // The keyboard must not carry the typed text in its markup.
  expect(await keyboard.innerHTML()).not.toContain('Hom1');
  await app.shot('secure-keyboard');

  await app.emit('backButton');
  await expect(keyboard).toBeHidden();
  await password.tap();
  await expect(password).toHaveValue('Hom1!');
  // The page moves when the keyboard goes, and the tap that sent it away still finds its goal.
  await page.getByPlaceholder('A device').tap();
  await expect(keyboard).toBeHidden();
  await expect(page.getByPlaceholder('A device')).toBeFocused();
});

journey('enters a code that came by SMS', async ({ open }) => {
  const { page } = await open({ phone: 'ios', path: '/gallery/inputs' });
  await page.getByRole('button', { name: 'Send' }).tap();
  const code = page.getByRole('textbox', { name: 'Enter verification code' }).last();
  await expect(code).toBeFocused();
  await expect(code).toHaveAttribute('autocomplete', 'one-time-code');
  await page.keyboard.insertText('1234');
  await expect(page.getByText('Verification code error')).toBeVisible();
  await expect(code).toHaveAttribute('aria-invalid', 'true');
});

journey('watches what a video lock has recorded', async ({ open }) => {
  const { page } = await open({ phone: 'android', home: 'demo', path: '/gallery/inputs' });
  await page.getByRole('button', { name: 'clip', exact: true }).tap();
  const video = page.locator('video');
  // Before the video has loaded its duration is `NaN`; the poll goes on until it is 6 seconds long
  // and has played past the third.
  await expect
    .poll(() => video.evaluate((it: HTMLVideoElement) => [it.duration, it.currentTime > 3]))
    .toEqual([6, true]);
  await page.getByRole('button', { name: 'Close' }).tap();
  await expect(video).toBeHidden();
});
