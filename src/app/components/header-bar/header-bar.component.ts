import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { HomeRecord } from '../../service/model/home';

/** The strip over the home page: the user, the home and its switcher, refresh, security, adding. */
@Component({
  selector: 'header-bar',
  template: ``,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderBarComponent {
  readonly homeList = input<readonly HomeRecord[]>();
  readonly homeId = input('');
}
