/*
 * Plays through the dialogs of the gallery page on an Android or iOS phone: answering by key,
 * touch and back button, a failure shown over an open question, and dialogs that open without
 * motion. Each journey opens its own app and checks what the page shows afterwards.
 */
import { expect, journey } from './support/journey.ts';

journey('answers a dialog by touch, by keyboard and by the back button', async ({ open }) => {
  const app = await open({ phone: 'android', path: '/gallery' });
  const { page } = app;
  const opener = (name: string) => page.getByRole('button', { name, exact: true });

  await opener('help').press('Enter');
  const help = page.getByRole('dialog', { name: 'Check' });
  await expect(help).toBeFocused();
  await app.emit('backButton');
  // Closing has to give the focus back to the opener, or a keyboard user would lose the place on
  // the page.
  await expect(help).toBeHidden();
  await expect(opener('help')).toBeFocused();

  await opener('list').click();
  const list = page.getByRole('dialog', { name: 'Please select a protocol' });
  await list.getByRole('radio', { name: 'COM4' }).click();
  await list.getByRole('button', { name: 'Confirm' }).click();
  // The chosen radio reaches the page as a number: COM4 gives the value 4.
  await expect(page.locator('output')).toHaveText('{"confirmed":true,"value":4}');
});

journey(
  'shows a failure over the dialog that asks, which stays for the answer',
  async ({ open }) => {
    const { page } = await open({ phone: 'ios', path: '/gallery' });
    await page.getByRole('button', { name: 'question' }).click();
    const question = page.getByRole('dialog', { name: 'Delete' });
    // Escape must not close this dialog, since the next step still presses its Delete button.
    await question.press('Escape');
    await question.getByRole('button', { name: 'Delete' }).click();
    await expect(page.getByRole('alert')).toHaveText('Fail to delete');

    const cancel = question.getByRole('button', { name: 'Cancel' });
    const { x, y } = (await cancel.boundingBox())!;
    // The tap lands 5 pixels inside the corner of Cancel, yet it may only clear the alert. Had it
    // reached the button, the dialog would be gone and the click on Cancel below would find
    // nothing.
    await page.touchscreen.tap(x + 5, y + 5);
    await expect(page.getByRole('alert')).toHaveText('');
    await cancel.click();
    await expect(question).toBeHidden();
  },
);

journey('moves nothing for who wants no motion', async ({ open }) => {
  const { page } = await open({ phone: 'ios', path: '/gallery' });
  // Lists the class names of the elements that move, so that a failure names them. An animation
  // with a duration of 0 doesn't count.
  const moving = () =>
    page.evaluate(() =>
      document
        .getAnimations()
        .filter(({ playState, effect }) => playState === 'running' && effect?.getTiming().duration)
        .map(({ effect }) => (effect as KeyframeEffect).target?.className),
    );
  for (const name of ['two buttons', 'sheet', 'question', 'progress', 'joining', 'wait']) {
    const opener = page.getByRole('button', { name, exact: true, includeHidden: true });
    // No round closes its dialog, so a later opener may lie hidden behind an earlier one. Hence
    // includeHidden above and a click by script, which needs no reachable target.
    await opener.evaluate((it: HTMLElement) => it.click());
    expect(await moving(), name).toEqual([]);
  }
});
