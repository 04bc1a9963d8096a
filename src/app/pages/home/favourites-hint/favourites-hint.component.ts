import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** How a device becomes a favourite, for those who have none. */
@Component({
  selector: 'app-favourites-hint',
  template: `
    <app-icon name="star" [size]="58" />
    <p>
      {{ 'home.click' | translate }}<app-icon name="star-outline" [size]="20" />{{
        'home.set_common_equip' | translate
      }}
    </p>
  `,
  styles: `
    :host > p {
      color: inherit;
    }

    p app-icon {
      vertical-align: -4px;
    }
  `,
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: 'empty' },
})
export class FavouritesHintComponent {}
