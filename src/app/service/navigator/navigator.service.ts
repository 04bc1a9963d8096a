import { Injectable, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { hasTwoPanes } from '../../platform/screen';
import { isEqual } from '../../utils/is-equal';
import { Visit } from '../../utils/visit';
import { EventBusService } from '../event/event-bus.service';
import { LogService } from '../log.service';
import {
  HOME,
  type PageParams,
  type PageTexts,
  SUB_HOME,
  absolute,
  asTexts,
  pageOf,
  pathOf,
  withoutSecrets,
} from './address';

export type { PageParams } from './address';

/** One open page. It never changes: other parameters make another entry, and so another page. */
export interface RouteStackEntry {
  readonly url: string;
  readonly param: PageTexts;
  /** What the address shows of `param`. */
  readonly shown: PageTexts;
}

type Direction = 'navigateForward' | 'navigateBack' | 'navigateRoot';
type RouteStack = readonly RouteStackEntry[];

/**
 * The only way in which the app moves between pages. It keeps the open pages with their parameters,
 * so that any earlier page can be returned to by its path. docs/pages.md tells how to use it.
 */
@Injectable({ providedIn: 'root' })
export class NavigatorService {
  private readonly router = inject(Router);
  private readonly controller = inject(NavController);
  private readonly events = inject(EventBusService);
  private readonly log = inject(LogService);

  /** The open pages, the current one last. */
  private readonly stack = signal<RouteStack>([]);
  /** The stack once the change that is under way has happened. */
  private readonly next = signal<RouteStack | undefined>(undefined);
  private panePaths: ReadonlySet<string> = new Set();
  private handedSecrets = 0;
  private readonly paneIsTaken = signal(false);

  /** Ends when another page comes to the front, also in the pane: what comes later moves nobody. */
  here = new Visit();

  /** A device's page stands in the pane, perhaps under a page that covers the screen. */
  readonly hasPageInPane = this.paneIsTaken.asReadonly();

  /**
   * Opens a page beside the home page if there is room and it has a place there, else over the screen.
   * @param url its address over the screen: "/device/curtain", "/manage/led-level"
   * @param isFirst takes the place of all that is in the pane, as a panel always does
   */
  open(url: string, param: PageParams = {}, { isFirst = false } = {}): void {
    const places = this.hasPane() ? [HOME, SUB_HOME].map((area) => `${area}/${pageOf(url)}`) : [];
    const place = places.find((path) => this.panePaths.has(path));
    if (place && isFirst) this.replacePane(place, param);
    else this.navigateForward(place ?? url, param);
  }

  /** Opens exactly this address. It takes the place of a page of the same path, or of the pane's panel. */
  navigateForward(url: string, param: PageParams = {}): void {
    const path = absolute(url);
    if (this.panePaths.has(path) && !path.startsWith(SUB_HOME)) {
      this.replacePane(path, param);
    } else {
      const isOnTop = this.stack().at(-1)?.url === path;
      this.change('navigateForward', this.stack().slice(0, isOnTop ? -1 : undefined), path, param);
    }
  }

  /** Returns to the last opened page of that path, with its parameters overlaid by the given ones. */
  navigateBack(url: string, param: PageParams = {}): void {
    const index = this.getLastURLIndex(url);
    const beside = this.stack().findLastIndex((entry) => this.panePaths.has(entry.url));
    const coversBoth = this.stack()[index]?.url === HOME && beside < this.stack().length - 1;
    if (index < 0) this.navigateRoot(url, param);
    // The home comes back as it was, with what the user is doing beside it.
    else if (coversBoth && beside > index && isEqual(param, {})) this.backTo(beside);
    else this.backTo(index, param);
  }

  navigateRoot(url: string, param: PageParams = {}): void {
    this.change('navigateRoot', [], absolute(url), param);
  }

  /** Goes back `num` pages; past the first one lies the home page. */
  pop(num = 1): void {
    const index = this.stack().length - 1 - num;
    if (!this.stack().length) this.log.log('NavigatorService pop no more page!');
    else if (index < 0) this.navigateBack(HOME);
    else this.backTo(index);
  }

  /** Opens the current page anew, with these parameters over those that it has. */
  freshCurrtentPage(url = '', param: PageParams = {}): void {
    const current = this.stack().at(-1);
    if (!current) return;
    const path = url && !this.isShown(url) ? absolute(url) : current.url;
    const below = this.stack().slice(0, -1);
    this.change('navigateForward', below, path, { ...current.param, ...param });
  }

  /** Finds a page also where it stands beside the home page. */
  getLastURLIndex(url: string): number {
    return this.stack().findLastIndex((entry) => pageOf(entry.url) === pageOf(url));
  }

  /** The current address, with its parameters: "/device/lock;deviceId=…". */
  getCurrentUrl(): string {
    return this.router.url;
  }

  /** Whether the current address has exactly this path. */
  isActive(url: string): boolean {
    return pathOf(this.getCurrentUrl()) === absolute(url);
  }

  /** Whether this page is in front, over the screen or in the pane: `isShown('/device/lock', { deviceId })`. */
  isShown(url: string, param: PageParams = {}): boolean {
    return pageOf(this.getCurrentUrl()) === pageOf(url) && isGiven(param, this.stack().at(-1));
  }

  /** The same, or it will be once the change that is under way has happened. */
  leadsTo(url: string, param: PageParams = {}): boolean {
    const last = (this.next() ?? this.stack()).at(-1);
    return !!last && pageOf(last.url) === pageOf(url) && isGiven(param, last);
  }

  /** Another page is about to come. */
  isChanging(): boolean {
    return !!this.next();
  }

  /** Pages open beside the home page. */
  hasPane(): boolean {
    return this.getCurrentUrl().startsWith(HOME) && hasTwoPanes();
  }

  /** The home page tells what has a place beside it: "curtain", "subHome/led-level". */
  offerPane(paths: readonly string[]): void {
    this.panePaths = new Set(paths.filter(Boolean).map((path) => `${HOME}/${path}`));
  }

  /** For the outlets, when they are about to show a page: nothing can stop the change any more. */
  arrive(): RouteStack {
    const next = this.next();
    if (next) {
      this.stack.set(next);
      this.next.set(undefined);
      this.here.unsubscribe();
      this.here = new Visit();
    }
    this.paneIsTaken.set(this.stack().some(({ url }) => this.panePaths.has(url)));
    return this.stack();
  }

  private replacePane(path: string, param: PageParams): void {
    const index = this.getLastURLIndex(HOME);
    const below = index < 0 ? [this.entry(HOME, {})] : this.stack().slice(0, index + 1);
    this.change('navigateForward', below, path, param);
  }

  private backTo(index: number, param: PageParams = {}): void {
    const kept = this.stack()[index];
    const below = this.stack().slice(0, index);
    this.change('navigateBack', below, kept.url, { ...kept.param, ...param });
  }

  private entry(url: string, param: PageTexts): RouteStackEntry {
    const shown = withoutSecrets(param);
    if (isEqual(shown, param)) return { url, param, shown };
    // Two pages that differ only in a secret must still differ in their address.
    return { url, param, shown: { ...shown, handed: String(++this.handedSecrets) } };
  }

  private change(how: Direction, below: RouteStack, url: string, param: PageParams): void {
    const texts = asTexts(param);
    const there = this.stack().at(below.length);
    const entry =
      there?.url === url && isEqual(there.param, texts) ? there : this.entry(url, texts);
    const isThereAlready = entry === this.stack().at(-1) && !this.next();
    if (!isThereAlready) void this.go(how, entry, [...below, entry]);
  }

  /** The stack follows only once the page changes: a guard may refuse, a later change overtake. */
  private async go(
    how: Direction,
    { url, shown }: RouteStackEntry,
    next: RouteStack,
  ): Promise<void> {
    const commands = [url, shown];
    this.next.set(next);
    try {
      const changed = await this.controller[how](commands);
      if (!changed && this.router.url !== this.address(commands)) {
        this.log.warn(`NavigatorService ${how} refused`, url);
        return;
      }
      if (this.next() === next) this.arrive();
    } catch (error) {
      this.log.error(`NavigatorService ${how} failed`, url, error);
      return;
    } finally {
      if (this.next() === next) this.next.set(undefined);
    }
    this.events.publish('keyboard_event', { action: 'hide' });
    // Parameters stay out of the log: some pages are handed codes and keys.
    this.log.log(`NavigatorService ${how}`, next.map((entry) => entry.url).join(' > '));
  }

  private address(commands: unknown[]): string {
    return this.router.serializeUrl(this.router.createUrlTree(commands));
  }
}

const isGiven = (param: PageParams, page?: RouteStackEntry): boolean =>
  Object.entries(asTexts(param)).every(([name, text]) => page?.param[name] === text);
