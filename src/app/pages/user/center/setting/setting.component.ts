/*
 * Shows the chosen start view and language, and leads to the pages that change them and the
 * widgets. Both labels are computed from what the services hold, so they need no refresh on
 * return. The default home and the widgets pass the offline check before anything else happens.
 */
import { Component, computed, inject } from '@angular/core';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HomeService } from '../../../../service/home.service';
import { HomeKnowledge } from '../../../../service/home/home-knowledge';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { StorageService } from '../../../../service/storage.service';
import { TextService } from '../../../../service/text.service';
import { UserInfoService } from '../../../../service/user/user-info.service';
import { ShareModule } from '../../../share/share.module';
import { START_VIEWS, chosenLanguage } from '../shared/choices';

/** The app's own settings, each with what is chosen now. */
@Component({
  selector: 'app-setting',
  templateUrl: './setting.component.html',
  styleUrl: './setting.component.scss',
  imports: [ShareModule],
})
export class SettingComponent {
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);

  readonly defaultRoomName = computed(() => {
    const chosen = this.userInfo.getDefaultRoom();
    // A start view is no room: 'dashboard' matches here and reads as the text "center.dashboard".
    if (START_VIEWS.some(({ value }) => value === chosen))
      return this.texts.get(`center.${chosen}`);
    // A room that can't be found, or has no name, reads as not set.
    return this.home.getRoomNameById(chosen)?.roomName ?? this.texts.get('center.not_set');
  });
  /**
   * With nothing stored, this is the label of the 'default' choice.
   */
  readonly currentLang = computed(
    () => chosenLanguage(this.storage.getLocalStorageItem('lang')).label,
  );

  onEditDefaultHome(): void {
    if (this.discover.showOfflineMessage()) return;
    this.navigator.navigateForward('/userCenter/default_home');
  }

  /**
   * Skips the offline check of its neighbours, as the language is kept on the phone.
   */
  onChangeLanguage(): void {
    this.navigator.navigateForward('/userCenter/language');
  }

  async onWidgetsSetting(): Promise<void> {
    if (this.discover.showOfflineMessage()) return;
    // A function rather than a value, because the answer may differ once `ensure` has run.
    const hasGateway = () => !!this.home.getHomeGateway();
    // Another phone may have added it.
    if (!hasGateway() && !(await this.knowledge.ensure(this.navigator.here, 'things'))) return;
    // Reached only if a gateway was known already or `ensure` has succeeded, so the message isn't
    // given on missing knowledge. If `ensure` fails, the method ends before this without a message
    // of its own.
    if (hasGateway()) this.navigator.navigateForward('/userCenter/widgets');
    else this.toast.showMessageToast('home_no_gateway');
  }

  onBack(): void {
    this.navigator.navigateBack('/userCenter');
  }
}
