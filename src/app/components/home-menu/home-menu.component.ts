import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { HomeChoiceService } from '../../service/home-choice.service';
import type { HomeRecord } from '../../service/model/home';
import { TextService } from '../../service/text.service';
import {
  DropdownMenuComponent,
  type DropdownOption,
} from '../dropdown-menu/dropdown-menu.component';
import { IconComponent } from '../icon/icon.component';
import { SpinnerComponent } from '../spinner/spinner.component';

/**
 * The name of the home, and the user's other homes to change to. While one that he has chosen is on its way,
 * the name is still that of the home which the page shows and works.
 */
@Component({
  selector: 'app-home-menu',
  template: `
    @if (options().length) {
      <dropdown-menu
        size="large"
        searchVisible
        [options]="options()"
        [value]="choice.chosen() ?? homeId()"
        (change)="change.emit($event)"
      >
        <span>{{ nameOf(homeId()) || ('manage.change_home' | translate) }}</span>
        @if (choice.chosen(); as chosen) {
          <app-spinner
            role="img"
            [attr.aria-label]="('common.loading' | translate) + ' ' + nameOf(chosen)"
          />
        } @else if (options().length > 1) {
          <app-icon name="open" />
        }
      </dropdown-menu>
    }
  `,
  styleUrl: './home-menu.component.scss',
  imports: [DropdownMenuComponent, IconComponent, SpinnerComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HomeMenuComponent {
  readonly homes = input<readonly HomeRecord[]>([]);
  readonly homeId = input<string | null>(null);

  // eslint-disable-next-line @angular-eslint/no-output-native -- no native event of this name leaves the menu
  readonly change = output<string>();

  private readonly texts = inject(TextService);
  protected readonly choice = inject(HomeChoiceService);
  protected readonly options = computed(() => this.homes().map((home) => this.option(home)));

  protected nameOf(homeId: string | null): string {
    return this.options().find(({ value }) => value === homeId)?.label ?? '';
  }

  private option({ homeId, homeName, isEngMode }: HomeRecord): DropdownOption<string> {
    const label = isEngMode ? `${homeName}(${this.texts.get('engmode.unfinished')})` : homeName;
    return { value: homeId, label, fontStyle: 'bold' };
  }
}
