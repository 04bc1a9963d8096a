import { randomInt } from 'node:crypto';
import { Refusal } from './refusal.ts';
import { RateLimit } from './rate-limit.ts';

const MINUTE = 60_000;

/** The codes that the cloud sends to phones. Nobody gets a message here: the codes can be read instead. */
export class SmsCodes {
  private readonly sent = new Map<string, { code: string; until: number }>();
  private readonly fixed = new Map<string, string>();
  // The app lets people ask again after 60 s by their own clock.
  private readonly perMinute = new RateLimit(1, 55_000);
  private readonly perDay = new RateLimit(20, 24 * 60 * MINUTE);
  private readonly wrongTries = new RateLimit(10, MINUTE);

  /** A number whose code is always the same, and which may ask as often as it likes. */
  fix(telephone: string, code: string): void {
    this.fixed.set(telephone, code);
  }

  send(telephone: string): void {
    if (this.fixed.has(telephone)) return;
    if (!this.perMinute.take(telephone)) throw new Refusal(601);
    if (!this.perDay.take(telephone)) throw new Refusal(602);
    const code = String(randomInt(10_000)).padStart(4, '0');
    this.sent.set(telephone, { code, until: Date.now() + 5 * MINUTE });
  }

  /** The code that would have arrived on this phone. */
  read(telephone: string): string | undefined {
    const sent = this.sent.get(telephone);
    return this.fixed.get(telephone) ?? (sent && sent.until > Date.now() ? sent.code : undefined);
  }

  /** Registration and password recovery show the same code twice, so a right one stays good. */
  check(telephone: string, code: string): void {
    if (code && this.read(telephone) === code) return;
    throw new Refusal(this.wrongTries.take(telephone) ? 604 : 1110);
  }
}
