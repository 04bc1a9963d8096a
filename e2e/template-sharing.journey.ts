/*
 * Drives the template list of the engineering mode in a browser: renaming, sharing by QR code,
 * deleting, editing with an interrupted wizard, large text, and the way to a gateway's Wi-Fi. Each
 * journey gets its app from `installer`, which can put a template in the account beforehand, and
 * moves on with `tap`. What the screen shows is then compared with what the cloud stores. Sharing
 * needs two apps at once: the code is read from a screenshot of the first and handed to the second
 * phone's scanner.
 */
import jsQR from 'jsqr';
import { decryptText } from '../src/app/utils/salted-text.ts';
import { build } from '../src/environments/build.ts';
import { enterEngineeringMode, tapLogo } from './support/installer.ts';
import { type App, type Setting, expect, journey } from './support/journey.ts';
import { enlargeText, expectGoodLook } from './support/look.ts';

const TEMPLATES = 'app-management/house-template-service';

const heading = ({ page }: App, name: string) => page.getByRole('heading', { name, exact: true });
const notice = ({ page }: App, hasText: string) => page.locator('p.message', { hasText });

/** @param title of the page that it opens */
async function tap(app: App, name: string | RegExp, title?: string): Promise<void> {
  // An old notice has to go first, or a later wait for the same words could be met by the notice
  // of an earlier step.
  await app.clearNotice();
  await app.page.getByRole('button', { name, exact: true }).click();
  if (!title) return;
  // While one page slides over the other, both have their buttons.
  await expect(app.page.locator('vob-nav-bar').getByRole('heading')).toHaveText([title]);
}

/** The code on the screen, as a camera reads it. */
async function codeOnScreen({ page }: App): Promise<string | undefined> {
  // Playwright jumps finite animations to their end for this picture, so a page that is still
  // sliding can't blur or shift the code.
  const photo = (await page.screenshot({ animations: 'disabled' })).toString('base64');
  // The picture is decoded in the page because the browser has the image decoder and the canvas.
  // It goes in as base64 text, and comes back as four bytes for each pixel, the layout jsQR reads.
  const { width, height, pixels } = await page.evaluate(async (data) => {
    const bytes = Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0));
    const image = await createImageBitmap(new Blob([bytes]));
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(image, 0, 0);
    return {
      width,
      height,
      pixels: new Uint8Array(context.getImageData(0, 0, width, height).data),
    };
  }, photo);
  // jsQR gives null when it finds no code. That becomes undefined here, and the comparison with
  // the stored `temId` then fails.
  return jsQR(new Uint8ClampedArray(pixels), width, height)?.data;
}

/**
 * Each call opens an app of its own. The template must be in the account before the engineering
 * mode is entered, so that the list has it when the journey taps it.
 */
async function installer(open: (setting: Setting) => Promise<App>, hasTemplate: boolean) {
  const app = await open({ home: 'demo', phone: 'ios' });
  if (hasTemplate) await app.cloud.control('POST', `accounts/${app.guest.telephone}/templates`);
  await enterEngineeringMode(app);
  return app;
}

journey(
  'renames a template, and shares it by its code with a second installer',
  async ({ open }) => {
    const ben = await installer(open, true);
    await tap(ben, 'Three rooms', 'Three rooms');
    await expect(heading(ben, 'Kitchen')).toBeVisible();
    await expectGoodLook(ben.page, 'a template');
    await tap(ben, 'More');
    await tap(ben, 'Rename');
    await expect(ben.page.getByRole('textbox')).toBeFocused();
    await ben.page.getByRole('textbox').fill('Block B');
    await ben.page.keyboard.press('Enter');
    await expect(heading(ben, 'Block B')).toBeVisible();
    await tap(ben, 'More');
    await tap(ben, 'Share', 'Share template');
    // The notice of the rename would be in the screenshot too, so it has to be gone before the
    // code is read.
    await expect(notice(ben, 'Change Success')).toBeHidden();
    const qrCode = await codeOnScreen(ben);
    // The code holds nothing but the template's id. One entry under the new name also proves that
    // the rename changed the template and didn't add a second.
    expect((await ben.cloud.call('GET', TEMPLATES)).body).toEqual([
      { temId: qrCode, name: 'Block B' },
    ]);
    await expectGoodLook(ben.page, "a template's code");

    const anna = await installer(open, false);
    await expect(anna.page.getByText('No template')).toBeVisible();
    // The phone must know the code before the scan is tapped. The order of the three scans counts
    // too: the last is refused just because the one before it has added the template.
    const scan = async (qrCode: string | undefined, answer: string) => {
      await anna.changePhone({ qrCode });
      await tap(anna, 'More');
      await tap(anna, 'Scan Template QR code');
      await expect(notice(anna, answer)).toBeVisible();
    };
    await scan('https://example.com', 'Invalid QR Code');
    await scan(qrCode, 'Success to add');
    await scan(qrCode, 'This template already exists');

    // What Ben does with his own is nothing to her.
    await tap(ben, 'Back', 'Block B');
    await tap(ben, 'More');
    await tap(ben, 'Delete Template');
    await expect(ben.page.getByText('No template')).toBeVisible();
    // The first installer's template is deleted by now, so opening it here down to a device name
    // shows that the second has a copy of her own.
    await tap(anna, 'Block B');
    await tap(anna, 'Device Name');
    await tap(anna, '1F·Kitchen');
    await expect(anna.page.getByText('Worktop')).toBeVisible();
  },
);

journey('edits a template, and finds the work again after the phone was off', async ({ open }) => {
  const app = await installer(open, true);
  const { page, cloud } = app;
  // Reads the content by way of the list, since the id is known only from there. It fails if the
  // list has more than one template, so an edit that is saved as a new template can't pass.
  const stored = async () => {
    const [{ temId }, ...others] = (await cloud.call('GET', TEMPLATES)).body;
    expect(others).toEqual([]);
    return (await cloud.call('GET', 'app-management/template-service', { temId })).body.content;
  };
  const before = await stored();

  // A look into the wizard leaves nothing behind.
  await tap(app, 'Three rooms', 'Three rooms');
  await tap(app, 'Edit', 'Setup Rooms and Devices');
  await tap(app, 'Back', 'Three rooms');
  await tap(app, 'Edit', 'Setup Rooms and Devices');
  await tap(app, 'Next', 'Device Info');
  await tap(app, '1F·Kitchen');
  await page.getByRole('textbox', { name: 'Switch 2 Gang 1' }).fill('Sink');
  await tap(app, 'Next', 'Improve Gateway Configuration');
  await tap(app, 'Next', 'Add smart scene');

  // No warning comes before the phone goes off, so the draft must get there by itself.
  const draft = () =>
    page.evaluate(
      () => Object.entries(localStorage).find(([key]) => key.startsWith('engmode_tmp'))?.[1] ?? '',
    );
  // The draft is written at a moment the journey can't see, hence the poll. Waiting for the scene
  // step by name makes sure that the draft has got as far as this page; an older one would reopen
  // the wizard too early.
  await expect.poll(async () => decryptText(await draft(), build.AES_KEY)).toContain('"add-scene"');
  // Loading the address anew drops what the app had in memory, while localStorage stays. What
  // comes next can therefore come only from storage or the cloud.
  await page.goto('/?phone=ios');
  await tapLogo(app);
  await expect(heading(app, 'Add smart scene')).toBeVisible();
  await tap(app, 'Next', 'Scene Bingding');
  await tap(app, 'Done', 'Enginnering Mode');
  // Once the template is saved, the list must no longer offer the draft.
  await expect(heading(app, 'Unfinished')).toBeHidden();

  // Keeps what the edit could damage: each scene's name with the length of its list, and for each
  // device the gateway followed by the names of its gangs. Device 5 becomes ['1', 'Sink',
  // 'Table'], so gateway 1 and two gangs. Other fields may differ without failing the journey.
  const essence = ({ devices, scenes }: typeof before) => ({
    scenes: scenes.map(({ name, lists }: Record<string, []>) => [name, lists.length]),
    devices: Object.fromEntries(
      devices.map(
        ({
          id,
          gatewayId,
          iconDevice,
        }: {
          id: string;
          gatewayId?: string;
          iconDevice: { name: string }[];
        }) => [id, [gatewayId, ...iconDevice.map(({ name }) => name)]],
      ),
    ),
  });
  // The expectation is the state from before with one device replaced. A change to any other
  // device's names or gateway, or to a scene's name or length, shows up as a difference.
  const expected = essence(before);
  expected.devices['5'] = ['1', 'Sink', 'Table'];
  expect(essence(await stored())).toEqual(expected);
});

journey('shows a template on a small phone with large text', async ({ open }) => {
  const app = await installer(open, true);
  await app.page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(app.page);
  await tap(app, 'Three rooms', 'Three rooms');
  const lastTab = app.page.getByRole('button', { name: 'Scene Button Binding' });
  // A ratio of 1 asks for the whole tab; without it, a sliver at the edge of the screen would do.
  await expect(lastTab).toBeInViewport({ ratio: 1 });
  await expectGoodLook(app.page, 'a template in large text');
});

journey('asks for the Wi-Fi before it connects to a gateway', async ({ open }) => {
  const app = await installer(open, false);
  await tap(app, 'More');
  await tap(app, 'Connect to Gateway AP');
  // The journey ends at the page that asks for the network, so it needs no gateway to connect to.
  await expect(app.page).toHaveURL(/gateway-get-wlan/);
});
