/*
 * Shows that the lock is calling and offers two ways on: answering opens the live view, hanging up
 * closes the page. The inputs are only handed on, since the connection is made by the live view.
 * The status bar's text is light while this page is in front.
 */
import { Component, inject, input } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { setStatusBarText } from '../../../platform/status-bar';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';

/** The video lock calls. Only hanging up leaves this page; the phone's back button doesn't. */
@Component({
  selector: 'app-lock-video-apply',
  template: `
    <header>
      <h1>{{ 'device.lock_panel.apply_tit1' | translate }}</h1>
      <p>{{ 'device.lock_panel.apply_tit2' | translate }}</p>
    </header>
    <div class="below">
      <button
        type="button"
        class="round lit"
        [attr.aria-label]="'device.lock_panel.hang_up' | translate"
        (click)="hangUp()"
      >
        <app-icon name="hang_up" [size]="40" />
      </button>
      <button
        type="button"
        class="round"
        [attr.aria-label]="'device.lock_panel.answer' | translate"
        (click)="answer()"
      >
        <app-icon name="microphone" [size]="40" />
      </button>
    </div>
  `,
  styleUrl: './lock-video-apply.component.scss',
  imports: [ShareModule],
})
export class LockVideoApplyComponent implements ViewWillEnter, ViewWillLeave {
  private readonly navigator = inject(NavigatorService);

  readonly deviceId = input('');
  /**
   * Stays undefined when the call came without it, and is passed on like that.
   */
  readonly natType = input<string>();

  ionViewWillEnter(): void {
    setStatusBarText('light');
  }

  /**
   * Ionic runs this when the page is closed and also when another one goes on top, so both
   * answering and hanging up put the dark text back.
   */
  ionViewWillLeave(): void {
    setStatusBarText('dark');
  }

  answer(): void {
    const params = { deviceId: this.deviceId(), natType: this.natType() };
    this.navigator.navigateForward('/device/lock-video', params);
  }

  hangUp(): void {
    this.navigator.pop();
  }
}
