/*
 * Shows a template's id as a QR code, with its name and the name of the signed-in user at hand for
 * the template. While the page is open the text of the status bar is light.
 */
import { Component, inject, input } from '@angular/core';
import { QrCodeComponent } from '../../../components/qr-code/qr-code.component';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { setStatusBarText } from '../../../platform/status-bar';
import { UserInfoService } from '../../../service/user/user-info.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/** The code by which another installer adds a template: its id, and nothing else. */
@Component({
  selector: 'app-tpl-qrcode',
  templateUrl: './tpl-qrcode.component.html',
  styleUrl: './tpl-qrcode.component.scss',
  imports: [ShareModule, QrCodeComponent, RoomPictureComponent],
})
export class TplQrcodeComponent extends VisitedPage {
  readonly id = input('');
  readonly name = input('');

  protected readonly userName = inject(UserInfoService).getUserName() ?? '';

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    setStatusBarText('light');
    // Handed to the visit as its clean-up, so the dark text returns when the page is left,
    // whichever way that happens.
    this.visit.add(() => setStatusBarText('dark'));
  }
}
