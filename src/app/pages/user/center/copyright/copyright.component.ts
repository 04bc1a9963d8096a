/*
 * Lists the notices and opens the chosen one in the `product_spec` page, which gets a translated
 * title and an address. The rows come from one constant table, whose `key` picks the notice from
 * the environment and whose `title` is a text key for both the row and the page that follows.
 */
import { Component, inject } from '@angular/core';
import { environment } from '../../../../../environments/environment';
import { TextService } from '../../../../service/text.service';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { noticePage } from '../help/web-pages';

/**
 * `as const` keeps each key a literal type, so the lookup in `environment.notices` is typed by
 * these five keys and not by any string.
 */
const NOTICES = [
  { key: 'app', title: 'center.smart_home_app' },
  { key: 'cloud', title: 'center.smart_cloud' },
  { key: 'blegateway', title: 'device_type.BlemeshGateway' },
  { key: 'touchpanelgateway', title: 'device_type.TouchPanelGateway' },
  { key: 'switchgateway', title: 'device_type.SwitchGateway' },
] as const;

/** The open-source notices of the app, the cloud and the gateways. */
@Component({
  selector: 'app-copyright',
  template: `
    <vob-nav-bar (iconClick)="onBack()" />
    <ion-content class="page">
      <h1>{{ 'center.copyright' | translate }}</h1>
      <section class="group">
        @for (notice of notices; track notice.key) {
          <button type="button" class="row" (click)="onSelectItem(notice)">
            <span class="row-label">{{ notice.title | translate }}</span>
            <app-icon name="forward" />
          </button>
        }
      </section>
    </ion-content>
  `,
  styleUrl: '../shared/_heading.scss',
  imports: [ShareModule],
})
export class CopyrightComponent extends VisitedPage {
  private readonly texts = inject(TextService);

  protected readonly notices = NOTICES;

  /**
   * The row `cloud` passes on the text of `center.smart_cloud` and the page made from
   * `environment.notices.cloud`. The title is translated here, so the next page gets words and no
   * key.
   */
  onSelectItem({ key, title }: (typeof NOTICES)[number]): void {
    this.navigator.navigateForward('/userCenter/product_spec', {
      title: this.texts.get(title),
      url: noticePage(environment.notices[key]),
    });
  }
}
