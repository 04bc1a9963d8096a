import { Injectable, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { phoneKind } from '../../platform/phone';
import { TextService } from '../../service/text.service';
import { UpdateService } from '../../service/update.service';

/** Offers a newer version of the app, and stays open while an Android phone downloads it. */
@Injectable({ providedIn: 'root' })
export class VersionAlert {
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(TextService);
  private readonly update = inject(UpdateService);
  private alert?: HTMLIonAlertElement;
  private isOpen = false;

  /** `onRefused` runs when the user does without an update that may be refused. */
  async show(isForced: boolean, onRefused: () => void): Promise<void> {
    // The check runs again with each home that is loaded, until the user has answered.
    if (this.isOpen) return;
    this.isOpen = true;
    const refuse = { text: this.texts.get('cancel'), role: 'cancel', handler: onRefused };
    this.alert = await this.alerts.create({
      mode: 'ios',
      header: this.texts.get('center.new_app_ver_tip'),
      backdropDismiss: false,
      buttons: [...(isForced ? [] : [refuse]), this.button('common.confirm', () => this.upgrade())],
    });
    await this.alert.present();
    await this.alert.onDidDismiss();
    this.isOpen = false;
  }

  private upgrade(): void {
    if (phoneKind() === 'android') this.onProgress(0);
    this.update.upgradeApp((percent, file) => this.onProgress(percent, file));
  }

  private onProgress(percent: number, file?: string): void {
    if (percent < 0) {
      this.say('center.download_error', '', 'common.retry', () => this.upgrade());
    } else if (file) {
      this.say('center.download_finish', '', 'common.install', () => this.update.onInstall(file));
    } else {
      this.say('center.downloading', `${percent}%`);
    }
  }

  private say(title: string, rest: string, button?: string, onTap?: () => void): void {
    if (!this.alert) return;
    this.alert.header = this.texts.get(title) + rest;
    this.alert.buttons = button && onTap ? [this.button(button, onTap)] : [];
  }

  /** The alert stays open when one is tapped. */
  private button(text: string, onTap: () => void) {
    const handler = () => {
      onTap();
      return false;
    };
    return { text: this.texts.get(text), handler };
  }
}
