import { type ComponentRef, Directive, ElementRef, type OnInit, inject } from '@angular/core';
import { type ActivatedRoute, Router } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';

interface KeptPage {
  url: string;
  ref: ComponentRef<unknown>;
  element: HTMLElement;
}

/** The parts of the toolkit's outlet that decide which kept page an address belongs to. */
interface PageStack {
  views: KeptPage[];
  activeView?: KeptPage;
  getExistingView(route: ActivatedRoute): KeptPage | undefined;
}

/** Makes the toolkit's outlet keep its pages as the navigator does, in one outlet and in two panes. */
@Directive({ selector: 'ion-router-outlet' })
export class KeptPagesDirective implements OnInit {
  private readonly router = inject(Router);
  private readonly controller = inject(NavController) as unknown as { direction: string };
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly stack = (inject(IonRouterOutlet) as unknown as { stackCtrl: PageStack })
    .stackCtrl;

  constructor() {
    this.stack.getExistingView = (route) => this.findKeptPage(route);
  }

  ngOnInit(): void {
    const outerPage = this.element.parentElement?.closest<HTMLElement>('ion-router-outlet > *');
    if (outerPage) this.passOnLife(outerPage);
  }

  /**
   * Finds a kept page by its path alone. The toolkit compares whole addresses: a page whose parameters
   * changed would be lost on the way back, and with it every other page of the outlet. A step forward
   * always opens a page of its own, so a path may stand in the stack twice.
   */
  private findKeptPage(route: ActivatedRoute): KeptPage | undefined {
    if (this.controller.direction === 'forward') return undefined;
    const url = this.router.serializeUrl(this.router.createUrlTree(['.'], { relativeTo: route }));
    const page = this.stack.views.findLast((kept) => pathOf(kept.url) === pathOf(url));
    if (page) {
      page.url = url;
      page.ref.changeDetectorRef.reattach();
    }
    return page;
  }

  /** The page in a pane hears it too when the page around it is left and shown again. */
  private passOnLife(outerPage: HTMLElement): void {
    let left: HTMLElement | undefined;
    const tell = (name: string) => left?.dispatchEvent(new CustomEvent(name));
    for (const name of ['ionViewWillLeave', 'ionViewDidLeave']) {
      outerPage.addEventListener(name, () => {
        left = this.stack.activeView?.element;
        tell(name);
      });
    }
    for (const name of ['ionViewWillEnter', 'ionViewDidEnter']) {
      // Another page that took its place meanwhile hears it from the outlet itself.
      outerPage.addEventListener(name, () => left === this.stack.activeView?.element && tell(name));
    }
  }
}

const pathOf = (address: string) => address.replace(/;[^/]*/g, '');
