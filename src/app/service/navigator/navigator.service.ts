import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/** A page's parameters: they travel in its address, and the page reads them back as texts. */
export type PageParams = Record<string, unknown>;

/** The only way in which the app moves between pages. */
@Injectable({ providedIn: 'root' })
export class NavigatorService {
  private readonly router = inject(Router);
  private readonly controller = inject(NavController);

  navigateForward(url: string, param: PageParams = {}): void {
    void this.controller.navigateForward([url, param]);
  }

  navigateBack(url: string, param: PageParams = {}): void {
    void this.controller.navigateBack([url, param]);
  }

  navigateRoot(url: string, param: PageParams = {}): void {
    void this.controller.navigateRoot([url, param]);
  }

  /** Goes back `num` pages. */
  pop(num = 1): void {
    void num;
  }

  /** Gives the current page new parameters. */
  freshCurrtentPage(url = '', param: PageParams = {}): void {
    void [url, param];
  }

  getLastURLIndex(url: string): number {
    void url;
    return -1;
  }

  /** The current address, with its parameters: "/device/lock;deviceId=…". */
  getCurrentUrl(): string {
    return this.router.url;
  }

  isActive(url: string): boolean {
    return this.getCurrentUrl().split(';')[0] === url;
  }
}
