/*
 * Feeds the input widgets and the title bar with sample state and notes the codes they send. A
 * finished code is always answered with an error after a short wait, so that the way from prompt
 * to failure can be seen.
 */
import { Component, inject, signal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextService } from '../../service/text.service';
import { UserService } from '../../service/user.service';
import { ShareModule } from '../share/share.module';

/** What people type into, and the title bar, in their states. */
@Component({
  selector: 'app-inputs',
  templateUrl: './inputs.page.html',
  styleUrl: './gallery.page.scss',
  imports: [ShareModule],
})
export class InputsPage {
  private readonly texts = inject(TextService);
  private readonly user = inject(UserService);
  private readonly modals = inject(ModalController);

  protected readonly host = location.origin;
  protected readonly password = signal('');
  protected readonly sent = signal<string[]>([]);
  protected readonly step = signal('');
  protected readonly tips = signal('your_phone_number');

  constructor() {
    // Set on the shared user service, so the number is there before the template is first drawn.
    this.user.phoneNumber = '13800138000';
  }

  protected note(code: string): void {
    // A new array each time: a signal tells nobody when it is given the same one again.
    this.sent.update((codes) => [...codes, code]);
  }

  protected checkCode(code: string): void {
    this.note(code);
    this.tips.set('enter_verification_code');
    // The pause lets the neutral tip show first; without it the error would replace it unseen.
    setTimeout(() => this.tips.set('verification_code_error'), 300);
  }

  /** As the event history of a video lock does. */
  protected async playVideo(videoUrl: string): Promise<void> {
    // The player is loaded only when a video is asked for.
    const { VideoPlayerComponent: component } =
      await import('../../components/video-player/video-player.component');
    const token = this.user.getAccessToken();
    const modal = await this.modals.create({ component, componentProps: { videoUrl, token } });
    await modal.present();
  }

  protected switchLanguage(): void {
    void this.texts.use(this.texts.language === 'en' ? 'zh' : 'en');
  }
}
