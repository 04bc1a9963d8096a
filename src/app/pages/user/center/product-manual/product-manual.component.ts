/*
 * Picks one chapter by its position out of the manual that the base class looks up.
 */
import { Component, computed, inject, input, numberAttribute } from '@angular/core';
import { UserService } from '../../../../service/user.service';
import { ShareModule } from '../../../share/share.module';
import { ManualPage } from '../help/manual-page';

/** One chapter of a manual. */
@Component({
  selector: 'app-product-manual',
  templateUrl: './product-manual.component.html',
  styleUrl: './product-manual.component.scss',
  imports: [ShareModule],
})
export class ProductManualComponent extends ManualPage {
  /**
   * A text "2" becomes the number 2, which the strict comparison in `chapter` needs.
   */
  readonly itemIndex = input(0, { transform: numberAttribute });

  protected readonly pictures = `assets/imgs/manual/${inject(UserService).getCurrentLang()}/`;
  /**
   * Undefined if no chapter stands at that position, or the index is not a number.
   */
  readonly chapter = computed(() =>
    this.manual().content.find((_, place) => place === this.itemIndex()),
  );
}
