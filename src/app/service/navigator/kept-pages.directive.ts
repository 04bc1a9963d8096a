import {
  type ComponentRef,
  Directive,
  ElementRef,
  type OnInit,
  inject,
  reflectComponentType,
} from '@angular/core';
import type { ActivatedRoute, Route } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavigatorService, type RouteStackEntry } from './navigator.service';

interface KeptPage {
  ref: ComponentRef<unknown>;
  element: HTMLElement;
  /** Ours: what the page was opened for, and its place in the navigator's stack. */
  route: Route | null;
  entry?: RouteStackEntry;
  depth: number;
}

/** The parts of the toolkit's outlet that decide which pages it makes, keeps and destroys. */
interface PageStack {
  views: KeptPage[];
  activeView?: KeptPage;
  getExistingView(route: ActivatedRoute): KeptPage | undefined;
  createView(ref: ComponentRef<unknown>, route: ActivatedRoute): KeptPage;
  insertView(page: KeptPage): KeptPage[];
}

/**
 * Makes the toolkit's outlet hold exactly the pages of the navigator's stack, in one outlet and in two
 * panes, and hands each its parameters. A page lives for one entry of the stack, so nothing that it
 * holds can reach another device. Only a page with a pane outlives the pages in it.
 */
@Directive({ selector: 'ion-router-outlet' })
export class KeptPagesDirective implements OnInit {
  private readonly navigator = inject(NavigatorService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly stack = (inject(IonRouterOutlet) as unknown as { stackCtrl: PageStack })
    .stackCtrl;
  /** Of the page that is being shown. */
  private place: Pick<KeptPage, 'entry' | 'depth'> = { depth: 0 };

  constructor() {
    const createView = this.stack.createView.bind(this.stack);
    this.stack.getExistingView = (route) => this.findKeptPage(route);
    this.stack.createView = (ref, route) => {
      this.setInputs(ref, route);
      return Object.assign(createView(ref, route), this.place, { route: route.routeConfig });
    };
    this.stack.insertView = (page) => this.putOnTop(page);
  }

  ngOnInit(): void {
    const outerPage = this.element.parentElement?.closest<HTMLElement>('ion-router-outlet > *');
    if (outerPage) this.passOnLife(outerPage);
  }

  /** The toolkit asks this first, at each change. */
  private findKeptPage(route: ActivatedRoute): KeptPage | undefined {
    const open = this.navigator.arrive();
    this.place = { entry: open.at(-1), depth: open.length - 1 };
    const hasPane = !!route.routeConfig?.children;
    const page = this.stack.views.findLast(
      (kept) => kept.route === route.routeConfig && (hasPane || kept.entry === this.place.entry),
    );
    if (page) {
      page.depth = Math.min(page.depth, this.place.depth);
      page.ref.changeDetectorRef.reattach();
      if (hasPane) this.setInputs(page.ref, route);
    }
    return page;
  }

  /** The toolkit destroys what is left out here, once the new page has slid in. */
  private putOnTop(page: KeptPage): KeptPage[] {
    const open = this.navigator.arrive();
    const isBelow = (kept: KeptPage) =>
      kept.route?.children ? kept.depth < this.place.depth : open.includes(kept.entry!);
    this.stack.activeView = page;
    this.stack.views = [...this.stack.views.filter((kept) => kept !== page && isBelow(kept)), page];
    return [...this.stack.views];
  }

  /** An input that isn't given keeps its default; that of a page with a pane is emptied. */
  private setInputs(ref: ComponentRef<unknown>, { routeConfig, snapshot }: ActivatedRoute): void {
    const hasPane = !!routeConfig?.children;
    const params = hasPane ? snapshot.params : this.place.entry?.param;
    const given: Record<string, unknown> = { ...params, ...snapshot.data };
    for (const { templateName } of reflectComponentType(ref.componentType)!.inputs) {
      if (hasPane || templateName in given) ref.setInput(templateName, given[templateName]);
    }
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
