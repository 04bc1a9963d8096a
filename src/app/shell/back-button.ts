import { Injectable, inject } from '@angular/core';
import { ChildrenOutletContexts } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { exitApp, onBackButton } from '../platform/app-life';
import { CustomToastService } from '../service/custom-toast.service';
import { NavigatorService } from '../service/navigator/navigator.service';
import { TextService } from '../service/text.service';
import { WayOut } from '../service/navigator/way-out';

/** A page that decides itself where back leads. */
interface PageWithBack {
  onBack(): void;
  /** Something is under way that only the title bar's icon may end, not a press by mistake. */
  holdsButton?(): boolean;
}

/** Here a second press within 2 s closes the app. */
const EXIT_ROUTES = ['/myHome', '/welcome', '/myHome/init', '/login'];

/** Work that must not be left half done is under way here. */
const PREVENT_ROUTES = ['/device/set-info', '/engmode/complete', '/engmode/install'];

/** The phone's back button, and the browser's. */
@Injectable({ providedIn: 'root' })
export class BackButton {
  private readonly outlets = inject(ChildrenOutletContexts);
  private readonly navigator = inject(NavigatorService);
  private readonly platform = inject(Platform);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly wayOut = inject(WayOut);
  private lastExitPress = 0;

  /** The toolkit's open alerts and menus hear a press first, then this. */
  listen(): void {
    // The toolkit hears the press from the document; without a listener here the phone itself would act.
    onBackButton(() => undefined);
    this.platform.backButton.subscribeWithPriority(0, () => this.press());
  }

  press(): void {
    const route = this.navigator.getCurrentUrl().split(';')[0];
    if (EXIT_ROUTES.includes(route)) {
      this.wayOut.leave(() => this.pressToExit());
    } else if (!PREVENT_ROUTES.includes(route)) {
      const page = innermostPage(this.outlets);
      if (page && !page.holdsButton?.()) this.wayOut.back(() => page.onBack());
    }
  }

  private pressToExit(): void {
    const now = Date.now();
    if (now - this.lastExitPress < 2000) {
      exitApp();
      return;
    }
    this.lastExitPress = now;
    this.toast.showToast({ message: this.texts.get('alert.press_to_exit'), noType: true });
  }
}

/** In two panes the page in the pane is asked before the home page around it. */
function innermostPage(outlets: ChildrenOutletContexts): PageWithBack | undefined {
  const context = outlets.getContext('primary');
  if (!context?.outlet?.isActivated) return undefined;
  const page = context.outlet.component as Partial<PageWithBack>;
  return innermostPage(context.children) ?? (page.onBack ? (page as PageWithBack) : undefined);
}
