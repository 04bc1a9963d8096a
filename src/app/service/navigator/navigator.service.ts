import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { isEqual } from '../../utils/is-equal';
import { EventBusService } from '../event/event-bus.service';
import { LogService } from '../log.service';

/** A page's parameters: they travel in its address, and the page reads them back as texts. */
export type PageParams = Record<string, unknown>;

interface RouteStackEntry {
  url: string;
  param: PageParams;
}

const HOME = '/myHome';

/** A page is handed these beside its address, which the history keeps and a later page's `from` repeats. */
const SECRETS = ['password'];

/**
 * The only way in which the app moves between pages. It keeps the open pages with their parameters,
 * so that any earlier page can be returned to by its path.
 */
@Injectable({ providedIn: 'root' })
export class NavigatorService {
  private readonly router = inject(Router);
  private readonly controller = inject(NavController);
  private readonly events = inject(EventBusService);
  private readonly log = inject(LogService);

  /** The open pages, the current one last. */
  private routeStack: readonly RouteStackEntry[] = [];
  /** The page that is being opened reads its parameters before it is in the stack. */
  private opening?: RouteStackEntry;

  /** Opens a page; the page on top only gets the new parameters. */
  navigateForward(url: string, param: PageParams = {}): void {
    const entry = { url: absolute(url), param };
    if (this.routeStack.at(-1)?.url === entry.url) {
      this.freshCurrtentPage(entry.url, param);
    } else {
      void this.change('navigateForward', entry, () => [...this.routeStack, entry]);
    }
  }

  /** Returns to the last opened page of that path, with its parameters overlaid by the given ones. */
  navigateBack(url: string, param: PageParams = {}): void {
    const index = this.getLastURLIndex(url);
    if (index < 0) {
      this.navigateRoot(url, param);
      return;
    }
    const kept = this.routeStack[index];
    const entry = { url: kept.url, param: { ...kept.param, ...param } };
    void this.change('navigateBack', entry, () => [...this.routeStack.slice(0, index), entry]);
  }

  navigateRoot(url: string, param: PageParams = {}): void {
    const entry = { url: absolute(url), param };
    void this.change('navigateRoot', entry, () => [entry]);
  }

  /** Goes back `num` pages; past the first one lies the home page. */
  pop(num = 1): void {
    if (!this.routeStack.length) {
      this.log.log('NavigatorService pop no more page!');
      return;
    }
    const target = this.routeStack.at(-1 - num) ?? { url: HOME, param: {} };
    const current = this.getCurrentUrl();
    const leavesPanelInPane = current.includes(`${HOME}/`) && !current.includes('/subHome/');
    if (target.url.includes(`${HOME}/`) && leavesPanelInPane) {
      this.navigateRoot(HOME);
    } else {
      this.navigateBack(target.url, target.param);
    }
  }

  /** Gives the current page new parameters, over those that it has. */
  freshCurrtentPage(url = '', param: PageParams = {}): void {
    const current = this.routeStack.at(-1);
    if (!current || isEqual(current.param, param)) return;
    const entry = { url: url ? absolute(url) : current.url, param: { ...current.param, ...param } };
    void this.change('navigateForward', entry, () => [...this.routeStack.slice(0, -1), entry]);
  }

  getLastURLIndex(url: string): number {
    const path = absolute(url);
    return this.routeStack.findLastIndex((entry) => entry.url === path);
  }

  /** The current address, with its parameters: "/device/lock;deviceId=…". */
  getCurrentUrl(): string {
    return this.router.url;
  }

  /** The current page's parameter that stands in no address: `getSecret('password')`. */
  getSecret(name: string): string | undefined {
    const path = pathOf(this.getCurrentUrl());
    const entry = [...this.routeStack, this.opening].findLast((open) => open?.url === path);
    return entry?.param[name] as string | undefined;
  }

  isActive(url: string): boolean {
    return pathOf(this.getCurrentUrl()) === absolute(url);
  }

  /** The stack follows only once the page has changed: a guard may refuse, a later change overtake. */
  private async change(
    how: 'navigateForward' | 'navigateBack' | 'navigateRoot',
    entry: RouteStackEntry,
    nextStack: () => RouteStackEntry[],
  ): Promise<void> {
    const commands = [entry.url, inAddress(entry.param)];
    this.opening = entry;
    try {
      const changed = await this.controller[how](commands);
      if (!changed && this.router.url !== this.address(commands)) {
        this.log.warn(`NavigatorService ${how} refused`, entry.url);
        return;
      }
    } catch (error) {
      this.log.warn(`NavigatorService ${how} failed`, entry.url, error);
      return;
    }
    this.routeStack = nextStack();
    this.events.publish('keyboard_event', { action: 'hide' });
    // Parameters stay out of the log: some pages are handed codes and keys.
    this.log.log(`NavigatorService ${how}`, this.routeStack.map(({ url }) => url).join(' > '));
  }

  private address(commands: unknown[]): string {
    return this.router.serializeUrl(this.router.createUrlTree(commands));
  }
}

const absolute = (url: string) => (url.startsWith('/') ? url : `/${url}`);

/** The router would write out what is missing as the text "undefined". */
const inAddress = (param: PageParams): PageParams =>
  Object.fromEntries(
    Object.entries(param).filter(([name, value]) => value !== undefined && !SECRETS.includes(name)),
  );

const pathOf = (address: string) => address.split(';')[0];
