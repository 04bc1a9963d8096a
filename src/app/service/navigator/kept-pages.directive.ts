import { type ComponentRef, Directive, inject } from '@angular/core';
import { type ActivatedRoute, Router } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';

interface KeptPage {
  url: string;
  ref: ComponentRef<unknown>;
}

/** The parts of the toolkit's outlet that decide which kept page an address belongs to. */
interface PageStack {
  views: KeptPage[];
  getExistingView(route: ActivatedRoute): KeptPage | undefined;
}

/**
 * Lets an outlet find its kept pages by their path, as the navigator does. The toolkit compares whole
 * addresses: a page whose parameters changed would be lost on the way back, and with it every other
 * page of the outlet. A step forward always opens a page of its own, so a path may stand in the stack twice.
 */
@Directive({ selector: 'ion-router-outlet' })
export class KeptPagesDirective {
  constructor() {
    const router = inject(Router);
    const controller = inject(NavController) as unknown as { direction: string };
    const stack = (inject(IonRouterOutlet) as unknown as { stackCtrl: PageStack }).stackCtrl;

    stack.getExistingView = (route) => {
      if (controller.direction === 'forward') return undefined;
      const url = router.serializeUrl(router.createUrlTree(['.'], { relativeTo: route }));
      const page = stack.views.findLast((kept) => pathOf(kept.url) === pathOf(url));
      if (page) {
        page.url = url;
        page.ref.changeDetectorRef.reattach();
      }
      return page;
    };
  }
}

const pathOf = (address: string) => address.replace(/;[^/]*/g, '');
