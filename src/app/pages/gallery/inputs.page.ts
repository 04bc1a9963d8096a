import { Component, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { EventBusService } from '../../service/event/event-bus.service';
import { TextService } from '../../service/text.service';
import { UserService } from '../../service/user.service';
import { Visit } from '../../utils/visit';
import { ShareModule } from '../share/share.module';

/** What people type into, and the title bar, in their states. */
@Component({
  selector: 'app-inputs',
  templateUrl: './inputs.page.html',
  styleUrl: './gallery.page.scss',
  imports: [ShareModule],
})
export class InputsPage implements ViewWillEnter, ViewWillLeave {
  private readonly bus = inject(EventBusService);
  private readonly texts = inject(TextService);
  private readonly user = inject(UserService);
  private readonly modals = inject(ModalController);
  private visit = new Visit();

  protected readonly host = location.origin;
  protected password = '';
  protected caret = 0;
  protected name = '';
  protected sent: string[] = [];
  protected step = '';
  protected tips = 'your_phone_number';

  constructor() {
    this.user.phoneNumber = '13800138000';
  }

  ionViewWillEnter(): void {
    this.visit = new Visit();
    this.visit.add(
      this.bus.subscribe('keyboard_value_change', ({ value, slice }) => {
        this.password = value;
        this.caret = slice[0].length;
      }),
    );
    this.visit.add(this.bus.subscribe('keyboard_enter_press', () => this.closeKeyboard()));
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  protected openKeyboard(event: Event): void {
    event.stopPropagation();
    this.bus.publish('keyboard_event', {
      action: 'show',
      message: { value: this.password, position: this.caret },
    });
  }

  protected closeKeyboard(): void {
    this.bus.publish('keyboard_event', { action: 'hide' });
  }

  protected checkCode(code: string): void {
    this.sent.push(code);
    this.tips = 'enter_verification_code';
    setTimeout(() => (this.tips = 'verification_code_error'), 300);
  }

  /** As the event history of a video lock does. */
  protected async playVideo(videoUrl: string): Promise<void> {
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
