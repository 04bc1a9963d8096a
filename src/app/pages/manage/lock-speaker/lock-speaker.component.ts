/*
 * Lets the user pick the language in which a lock speaks. One setting reads the reported language,
 * sends a new one as a lock command and leads back when that is done.
 */
import { Component, computed } from '@angular/core';
import { isK251Lock } from '../../../service/device/type-lists';
import { ShareModule } from '../../share/share.module';
import { LockFigureComponent } from '../lock-settings/lock-figure.component';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/**
 * Each value equals its index. `read` and `sign` look entries up by position, so the order must
 * stay.
 */
const LANGUAGES = [
  { value: 0, label: 'device.lock_panel.lock_lan_zh', sign: '中' },
  { value: 1, label: 'device.lock_panel.lock_lan_en', sign: 'A' },
  { value: 2, label: 'device.lock_panel.lock_lan_ca', sign: '粤' },
];

/** The language in which a lock speaks. */
@Component({
  selector: 'app-lock-speaker',
  templateUrl: './lock-speaker.component.html',
  imports: [ShareModule, SettingsFrameComponent, LockFigureComponent],
})
export class LockSpeakerComponent extends LockSettingsPage {
  protected override readonly trackedAs = 'lockSpeaker';

  readonly levels = computed(() => (isK251Lock(this.device()) ? LANGUAGES.slice(0, 2) : LANGUAGES));
  readonly language = this.setting<number>({
    // Unreported stays undefined. A value beyond the lock's own list becomes 0: 2 on a lock with
    // two languages finds no entry.
    read: ({ language }) =>
      language === undefined ? undefined : (this.levels()[Number(language)]?.value ?? 0),
    otherwise: 0,
    send: (language) =>
      this.api.deviceConfig(this.device().id, this.lockCommand({ content: 1, language })),
    success: false,
    done: () => this.onBack(),
  });
  protected readonly sign = computed(() => LANGUAGES[this.language() ?? 0].sign);
}
