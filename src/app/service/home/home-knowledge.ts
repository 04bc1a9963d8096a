import { Injectable, inject } from '@angular/core';
import { Subject, firstValueFrom, merge } from 'rxjs';
import type { Visit } from '../../utils/visit';
import { CustomToastService } from '../custom-toast.service';
import { CmdNetEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { CloudLists } from '../intelligent/cloud-lists';
import { SecurityService } from '../security.service';
import { SettingsMirror } from '../user/settings-mirror';
import { UserInfoService } from '../user/user-info.service';
import { isUnclear } from './devices';
import { HOME_MODEL } from './home-model.token';
import { RoomLoader } from './room-loader';
import type { Told } from './told';

/**
 * "security": the ranges, the arming timers, and what an alarm does. "scenes": the automations, too.
 * Infrared remotes and locks only come with the rooms, so `DEVICES` are both.
 */
export type Part = 'things' | 'rooms' | 'scenes' | 'security' | 'settings';
export const DEVICES = ['things', 'rooms'] as const satisfies Part[];
/** What may use a device: timers and linkages come with the things. */
export const USERS = ['things', 'scenes', 'security'] as const satisfies Part[];

/** The cloud's answer about the things brings the user's settings along. */
const OTHERS = ['rooms', 'scenes', 'security'] as const satisfies Part[];

/** What the cloud has told so short a time ago holds now. */
const NOW_MS = 5000;
/** On a slow network, a start takes so long until the broker is there: nothing is read twice for that. */
const START_MS = 10_000;

/**
 * Whether the phone knows what the home holds. A list may not have been read yet, or have been read an hour
 * ago: what is missing there may have been made since, on another phone.
 */
@Injectable({ providedIn: 'root' })
export class HomeKnowledge {
  private readonly model = inject(HOME_MODEL);
  private readonly rooms = inject(RoomLoader);
  private readonly scenes = inject(CloudLists);
  private readonly security = inject(SecurityService);
  private readonly settings = inject(SettingsMirror);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);

  private readonly told: Record<Part, Told> = {
    things: this.model.toldThings,
    rooms: this.model.toldRooms,
    scenes: this.scenes.told,
    security: this.security.told,
    settings: this.settings.told,
  };
  private readonly reading = new Map<Part, Promise<boolean>>();
  /** When somebody first looked for this in vain. */
  private readonly missed = new Map<string, number>();

  /** The connection has broken, and nothing was read anew since. */
  private lostAt = 0;
  /** What was told before this may have changed unheard. */
  private heardFrom = 0;
  private readonly reloads = new Subject<void>();

  /** Something may have been missed: a page that has read a list of its own on entry reads it again. */
  readonly reloaded = this.reloads.asObservable();

  /** `ThingLoader` puts its own here: it needs the scenes, and these ask here what is gone. */
  readThings = (): Promise<boolean> => Promise.resolve(false);

  constructor() {
    const bus = inject(EventBusService);
    const forget = () => [this.reading, this.missed].forEach((each) => each.clear());
    bus.subscribe('home_changed', forget);
    bus.subscribe('signed_out', forget);
    bus.subscribe(CmdNetEvent.Closed, () => (this.lostAt ||= Date.now()));
  }

  /** The cloud has told all of these of this home, at whatever time: "none" may be shown then. Live. */
  has(...parts: readonly Part[]): boolean {
    return this.wereTold(1, parts);
  }

  /**
   * The same, and no report has been missed since. For what a report tells when another phone changes it, as
   * the ranges: nobody has to wait for a fresh answer.
   */
  holds(...parts: readonly Part[]): boolean {
    return this.wereTold(Math.max(1, this.heardFrom), parts);
  }

  /**
   * For what isn't in the lists of these parts: whether it is gone, and not only unknown here. Live. What is
   * missed for the first time is looked for, and not gone before that.
   * @param id for a part of a device, what tells it apart follows after a comma
   */
  isGone(id: string | number, ...parts: readonly Part[]): boolean {
    const [deviceId] = String(id).split(',');
    if (parts.includes('things') && isUnclear(this.model, deviceId)) return false;
    const key = `${parts.join()} ${id}`;
    const before = this.missed.get(key);
    // The clock may have been set back since.
    const missedAt = Math.min(before ?? Infinity, Date.now());
    this.missed.set(key, missedAt);
    if (this.wereTold(missedAt - NOW_MS, parts)) return true;
    // Before the first answer, the cloud is being asked in any case.
    if (before === undefined && this.has(...parts)) {
      queueMicrotask(() => void this.renew(...parts));
    }
    return false;
  }

  /**
   * Whether all of these are known as they are now. For whoever writes or deletes something because of what
   * isn't there; without a yes, all stays as it is.
   */
  async renew(...parts: readonly Part[]): Promise<boolean> {
    const { homeId } = this;
    // On a slow network, somebody else's question may be answered first.
    const read = (part: Part) => firstValueFrom(merge(this.readOnce(part), this.told[part].news));
    const known = await Promise.all(parts.map((part) => this.isNow([part]) || read(part)));
    return known.every(Boolean) && homeId === this.homeId;
  }

  /** The same for a page, with the waiting notice: it can go on without a yes, and says so. */
  async look(visit: Visit, ...parts: readonly Part[]): Promise<boolean> {
    if (this.isNow(parts)) return true;
    const waiting = this.toast.waitDuring(visit, { canLeave: true });
    const isKnown = await this.renew(...parts);
    waiting.unsubscribe();
    return isKnown;
  }

  /** The same for a page that can't: the user hears why. No when it was left. */
  async ensure(visit: Visit, ...parts: readonly Part[]): Promise<boolean> {
    const isKnown = await this.look(visit, ...parts);
    if (visit.closed) return false;
    if (!isKnown) this.toast.showErrorToast('network_error');
    return isKnown;
  }

  /**
   * For what another phone may have written a moment ago: only an answer to a question that is asked from now
   * on can say that something in it is gone. Whether there is one.
   */
  async reread(...parts: readonly Part[]): Promise<boolean> {
    const { homeId } = this;
    await Promise.all(parts.map((part) => this.reading.get(part)));
    const since = Date.now();
    const known = await Promise.all(parts.map((part) => this.readOnce(part)));
    return known.every(Boolean) && homeId === this.homeId && this.wereTold(since, parts);
  }

  /** After a time in which something may have been missed. */
  reload(): void {
    // Reports may have been lost after the cloud has made up the answer that is on its way.
    this.reading.delete('things');
    this.heardFrom = Math.max(this.lostAt, Date.now() - START_MS);
    this.lostAt = 0;
    void this.readOnce('things');
    // What the cloud hasn't told yet has been asked for.
    for (const part of OTHERS) {
      if (this.has(part) && !this.holds(part)) void this.readOnce(part);
    }
    this.reloads.next();
  }

  /** The cloud answers: what it was asked for in vain is asked for again. */
  catchUp(): void {
    this.rooms.catchUp();
    this.scenes.catchUp();
  }

  private isNow = (parts: readonly Part[]) => this.wereTold(Date.now() - NOW_MS, parts);

  private wereTold(since: number, parts: readonly Part[]): boolean {
    return parts.every((part) => this.told[part].at(this.homeId) >= since);
  }

  /** Who asks meanwhile gets the same answer. */
  private readOnce(part: Part): Promise<boolean> {
    const reading = this.reading.get(part) ?? this.read(part);
    this.reading.set(part, reading);
    void reading.finally(() => this.reading.get(part) === reading && this.reading.delete(part));
    return reading;
  }

  private read(part: Part): Promise<boolean> {
    const { homeId } = this;
    if (!homeId) return Promise.resolve(false);
    switch (part) {
      case 'things':
        return this.readThings();
      case 'rooms':
        return this.rooms.read(homeId);
      case 'scenes':
        return this.scenes.renew(homeId);
      case 'security':
        return firstValueFrom(this.security.readConfig());
      case 'settings':
        return this.settings.renew();
    }
  }

  private get homeId(): string {
    return this.userInfo.getHomeId() ?? '';
  }
}
