import { Injectable, inject } from '@angular/core';
import {
  type PasswordFault,
  lengthRules,
  passwordFault,
  removeForbidden,
  textLength,
} from '../utils/input-rules';
import { LETTERS, languageRow } from '../utils/languages';
import { getSwitchIndex } from '../utils/switch-index';
import { versionNumber } from '../utils/version';
import { CloudClock } from './api/cloud-clock';
import { GlobalService } from './helper/global.service';
import { LogService } from './log.service';
import { TextService } from './text.service';

const HOUR = 3_600_000;
/** The tables of what new devices are called at first. */
const PROPOSALS = ['device_type', 'default_type_name', 'device_default_name'];

/** What the screens share about typed names and passwords. */
@Injectable({ providedIn: 'root' })
export class CommonService {
  private readonly clock = inject(CloudClock);
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);
  private readonly global = inject(GlobalService);

  /** A gateway of the product line (touch panel or switch gateway) takes no more devices than this. */
  readonly VeltaProEquipmentsLimit = 100;
  readonly lengthRules: Readonly<Record<string, number>> = lengthRules;
  /** The user is composing a character (typically Chinese). An `appNameInput` knows that by itself. */
  inputZhStatus = false;

  /** Nothing for an empty password, the empty text for a good one, else a key of the "login" texts. */
  validatePassword(password: string | null | undefined): PasswordFault | '' | undefined {
    if (!password) return undefined;
    const fault = passwordFault(password);
    if (fault === 'password_format_incorrect') {
      this.log.log('CommonService validatePassword password_format_incorrect');
    }
    return fault;
  }

  getLength(text: string): number {
    return textLength(text);
  }

  isLengthLegal(text: string, max?: number, min?: number): boolean {
    const length = textLength(text);
    return !(min && length < min) && !(max && length > max);
  }

  /** Whether the name is short enough for its kind, a key of `lengthRules`. */
  nameLengthLegal(name: string, kind: string): boolean {
    return this.isLengthLegal(name, this.lengthRules[kind]);
  }

  /** Whether a text holds only letters, digits and "_". */
  inputLegal(text: string): boolean {
    const cleaned = text.replace(RegExp(`[^${LETTERS}\\w]`, 'g'), '');
    this.log.log('CommonService inputLegal', text, cleaned);
    return cleaned === text;
  }

  isHasSpecialChar(value: string | null | undefined): boolean {
    return !!value && this.removeForbidden(value) !== value;
  }

  /** The name without what the current language forbids in names. */
  afterCurrentLangReg(value: string): string {
    const allowed = this.removeForbidden(value);
    return languageRow(this.texts.language).gap ? allowed.replace(/\s+/g, ' ') : allowed;
  }

  /** Cleans a name field that is no `appNameInput` while the user types; its `(input)`. */
  inputCharEvent(event: Event): void {
    if (!(event as InputEvent).data || this.inputZhStatus) return;
    rewrite(event, (value) => this.afterCurrentLangReg(value));
  }

  /** The `(compositionstart)` of a name field. */
  onCompositionStart(): void {
    this.inputZhStatus = true;
  }

  /** The `(compositionend)` of a name field. */
  onCompositionend(event: Event): void {
    this.inputZhStatus = false;
    rewrite(event, (value) => {
      const cleaned = this.removeForbidden(value);
      this.log.log('CommonService onCompositionend', value, cleaned);
      return cleaned;
    });
  }

  /** Whether the internet was reachable when last tested; null before the first test. */
  isNetworkAvailable(): boolean | null {
    return this.global.isNetworkAvailable();
  }

  /** Whether the target version ("a.b.c") is newer than the current one. */
  isVersionBiger(current: string, target: string): boolean {
    return versionNumber(target) > versionNumber(current);
  }

  /** The word of a signal level, for "device.lock_panel.wifi_<word>". */
  getStrength(level: unknown): 'strong' | 'middle' | 'weak' | '' {
    if (typeof level !== 'number' || Number.isNaN(level)) return 'weak';
    return (['weak', 'middle', 'strong'] as const)[level] ?? '';
  }

  /** The next whole hours on the clock of UTC+8, to be written with their UTC fields. */
  getNextHourlyTimes(count: number): Date[] {
    return Array.from({ length: count }, (_, index) => {
      const time = new Date(+this.clock.now() + (index + 1 + 8) * HOUR);
      time.setMinutes(0, 0, 0);
      return time;
    });
  }

  getSwitchIndex = getSwitchIndex;

  private removeForbidden(name: string): string {
    const own = PROPOSALS.flatMap((table) => Object.values(this.texts.table(table)));
    return removeForbidden(name, this.texts.language, own);
  }
}

/** Changes what stands in the field that the event came from; its owner hears of it as of typing. */
function rewrite(event: Event, change: (value: string) => string): void {
  const field = event.target as HTMLInputElement;
  const value = change(field.value);
  if (value === field.value) return;
  field.value = value;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
