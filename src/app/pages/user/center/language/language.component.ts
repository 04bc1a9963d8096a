/*
 * Offers the languages, marks the stored choice and switches the app to another one. The choice
 * lives in local storage under 'lang', where both `marked` and the change handler read it; a
 * missing or unknown value marks the first choice, 'default'. The new code is stored before the
 * user service and the texts are told, and the success message waits until the texts have been
 * switched.
 */
import { Component, computed, inject } from '@angular/core';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { StorageService } from '../../../../service/storage.service';
import { TextService } from '../../../../service/text.service';
import { UserService } from '../../../../service/user.service';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { LANGUAGE_CHOICES, chosenLanguage } from '../shared/choices';

/** The app's language. It belongs to the phone, and needs no internet. */
@Component({
  selector: 'app-language',
  templateUrl: './language.component.html',
  styleUrl: '../shared/_marks.scss',
  imports: [ShareModule],
})
export class LanguageComponent extends VisitedPage {
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  protected readonly languages = LANGUAGE_CHOICES;
  readonly marked = computed(() => chosenLanguage(this.storage.getLocalStorageItem('lang')).code);

  async onChangeLanguage(code: string): Promise<void> {
    if (code === this.storage.getLocalStorageItem('lang')) return;
    this.storage.setLocalStorageItem('lang', code);
    // Not awaited, so the switch of the texts doesn't wait for its answer.
    void this.user.setUserLanguage();
    await this.texts.use(this.user.getCurrentLang());
    this.toast.showSuccessMessageToast('change');
  }
}
