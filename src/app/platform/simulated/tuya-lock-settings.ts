/*
 * Simulates temporary passwords, signal and sleep on top of the class that holds the locks. Each
 * lock's settings live in a map of this object and start from defaults at first use. Commands that
 * only the platform must answer go through `tell`; those that need the lock itself go through
 * `tellLock`, which also fails while the lock is offline.
 */
import type { TuyaLockSettings } from '../tuya';
import { type OfLock, SimulatedTuyaLocks, failure, reach, stateOf } from './tuya-locks';

interface Settings {
  passwords: { id: string; alias_temp_pwd: string; end_time: string }[];
  sleep: { status: boolean; time: string };
}

const MINUTE = 60_000;

/**
 * In UTC without a zone mark: 0 becomes "1970-01-01 00:00:00".
 */
const utcText = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', ' ');
const digits = (count: number) =>
  Array.from({ length: count }, () => Math.floor(Math.random() * 10)).join('');

/** The temporary passwords, the signal and the sleep of the Tuya platform's locks. */
export class SimulatedTuyaLockSettings extends SimulatedTuyaLocks implements TuyaLockSettings {
  private readonly settings = new Map<string, Settings>();

  async getTempPasswords(lock: OfLock) {
    // A copy, so the caller can't change the stored list through the answer.
    return { list: structuredClone(this.settingsOf(lock).passwords) };
  }

  async createOfflinePassword(wish: OfLock<{ name: string; endTime: string }>) {
    await this.tell('createOfflinePassword', wish);
    const end = Date.parse(wish.endTime);
    // Written as a negation so that the NaN of an unreadable date is refused as well.
    if (!(end > Date.now())) throw failure('ILLEGAL_TIME');
    if (stateOf(wish.iotId).fault === 'full') throw failure('temp_password_time_full');
    this.keep(wish, end);
    // Shifted so that the UTC text shows the phone's local time: at UTC+2 the offset is -120
    // minutes, so 10:00 UTC reads "12:00". The stored password keeps its end in UTC.
    const onPhone = end - new Date(end).getTimezoneOffset() * MINUTE;
    return { password: digits(10), expireTime: utcText(onPhone).slice(0, 16) };
  }

  async createOnlinePassword(wish: OfLock<{ name: string; minutes: string }>): Promise<void> {
    await this.tellLock('createOnlinePassword', wish);
    this.keep(wish, Date.now() + Number(wish.minutes) * MINUTE);
  }

  async deleteOfflinePassword(which: OfLock<{ id: string }>) {
    await this.tell('deleteOfflinePassword', which);
    return { clearCode: digits(10) };
  }

  async deleteOnlinePassword(which: OfLock<{ id: string }>): Promise<void> {
    const settings = await this.tellLock('deleteOnlinePassword', which);
    settings.passwords = settings.passwords.filter(({ id }) => id !== which.id);
  }

  async getNetworkStatus(lock: OfLock) {
    await this.tellLock('getNetworkStatus', lock);
    return { wifiSignal: -52 };
  }

  async getSleepSetting(lock: OfLock) {
    return { ...this.settingsOf(lock).sleep };
  }

  async setSleepSwitch(wish: OfLock<{ status: boolean }>): Promise<void> {
    // `tellLock` returns the stored settings themselves, so the assignment lasts.
    (await this.tellLock('setSleepSwitch', wish)).sleep.status = wish.status;
  }

  async setSleepWindow(wish: OfLock<{ time: string }>): Promise<void> {
    (await this.tellLock('setSleepWindow', wish)).sleep.time = wish.time;
  }

  /** For what the platform can't do without the lock. */
  private async tellLock(what: string, how: OfLock): Promise<Settings> {
    await this.tell(what, how);
    // The command is recorded by now even if this fails. Only an explicit false is offline; a
    // missing value counts as online.
    if (stateOf(how.iotId).isOnline === false) throw failure('DEVICE_OFFLINE');
    return this.settingsOf(how);
  }

  private keep(wish: OfLock<{ name: string }>, end: number): void {
    const password = { id: digits(9), alias_temp_pwd: wish.name, end_time: utcText(end) };
    this.settingsOf(wish).passwords.push(password);
  }

  private settingsOf(lock: OfLock): Settings {
    // Checked first, so that a lock out of reach gets no settings.
    reach(lock);
    const settings = this.settings.get(lock.iotId) ?? {
      passwords: [],
      sleep: { status: false, time: '1600061e00' },
    };
    this.settings.set(lock.iotId, settings);
    return settings;
  }
}
