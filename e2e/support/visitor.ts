/*
 * Drives the account forms through touch and keyboard as a user would, while the simulated cloud
 * supplies what the screen can't: accounts and SMS codes. The form steps build on one another: a
 * tap gives a field the focus, keys go to whatever has it, and a button press sends the form.
 */
import type { Locator } from '@playwright/test';
import { build } from '../../src/environments/build.ts';
import { decryptText } from '../../src/app/utils/salted-text.ts';
import { type App, type Guest, expect } from './journey.ts';

/**
 * The word boundary lets "/myHome/x" pass, but not "/myHomes".
 */
const AT_HOME = /\/(welcome|myHome)\b/;

/** Somebody who signs in, or fills in a form of his account. */
export class Visitor {
  constructor(readonly app: App) {}

  async press(name: string): Promise<void> {
    await this.app.clearNotice();
    await this.app.page.getByRole('button', { name, exact: true }).tap();
  }

  /** On the page that lies on top. */
  field(name: string): Locator {
    return this.app.page.locator('input').and(this.app.page.getByLabel(name)).last();
  }

  agree(): Promise<void> {
    return this.app.page.getByRole('checkbox').last().tap();
  }

  async type(field: string, text: string): Promise<void> {
    await this.field(field).tap();
    await this.app.page.keyboard.type(text);
  }

  async erase(characters: number): Promise<void> {
    // Counts down to zero, so 3 gives three presses and 0 none; the count must not be negative.
    while (characters--) await this.app.page.keyboard.press('Backspace');
  }

  async giveNumber(telephone: string, next = 'Quick login'): Promise<void> {
    await this.type('Your phone number', telephone);
    await this.press(next);
  }

  /** Types the code that has come by SMS. */
  async giveCode(telephone: string): Promise<void> {
    await expect(this.field('Enter verification code')).toBeFocused();
    const sent = () => this.app.cloud.control('GET', `sms/${telephone}`);
    // The SMS may come after the field has the focus, so the cloud is asked until four digits in a
    // row show up.
    await expect.poll(async () => (await sent()).code).toMatch(/\d{4}/);
    await this.app.page.keyboard.type((await sent()).code);
  }

  async giveNameAndPassword(userName: string, password: string): Promise<void> {
    await this.type('Username', userName);
    await this.type('Password', password);
    await this.press('Login');
  }

  sees(text: string): Promise<void> {
    return expect(this.app.page.getByText(text).first()).toBeVisible();
  }

  isAtHome(): Promise<void> {
    return expect(this.app.page).toHaveURL(AT_HOME);
  }

  moveIn(): Promise<Guest> {
    return this.app.cloud.control('POST', 'accounts', { home: 'empty' });
  }

  /** What the phone knows of its user. */
  async stored(...keys: string[]): Promise<(string | null | undefined)[]> {
    const texts = await this.app.page.evaluate(
      (names) => names.map((name) => localStorage.getItem(name)),
      keys,
    );
    // A key that was never stored stays null and isn't decrypted.
    return texts.map((text) => text && decryptText(text, build.AES_KEY));
  }
}

/**
 * A clock ending in 345678 and a random 0.9127 give 15345678912.
 */
export const newNumber = () =>
  `15${String(Date.now()).slice(-6)}${String(Math.random()).slice(2, 5)}`;
