/*
 * Shows a web page in a frame under a title bar, both given by inputs. An address that `ownPage`
 * turns down leaves the bar alone on the page.
 */
import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { ownPage } from '../help/web-pages';

/** A page of the help site, or a notice. It runs no script, and can't reach the app. */
@Component({
  selector: 'app-product-spec',
  template: `
    <vob-nav-bar fullWidth [title]="title()" (iconClick)="onBack()" />
    @if (address(); as address) {
      <iframe sandbox referrerpolicy="no-referrer" [title]="title()" [src]="address"></iframe>
    }
  `,
  styles: `
    :host {
      justify-content: flex-start;
      background: var(--paper);
    }
    iframe {
      flex: 1;
      min-height: 0;
      border: 0;
    }
  `,
  imports: [ShareModule],
})
export class ProductSpecComponent extends VisitedPage {
  private readonly sanitizer = inject(DomSanitizer);

  readonly title = input('');
  readonly url = input('');

  protected readonly address = computed(() => {
    const page = ownPage(this.url());
    return page && this.sanitizer.bypassSecurityTrustResourceUrl(page);
  });
}
