import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { QrCodeComponent } from '../../../components/qr-code/qr-code.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeService } from '../../../service/home.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { VisitedPage } from '../../share/visited-page';

/** Just under the five minutes that a code lasts. */
const RENEW_MS = 295_000;

/** The code that lets whoever scans it into the current home. */
@Component({
  selector: 'app-invite-member',
  templateUrl: './invite-member.component.html',
  styleUrl: './invite-member.component.scss',
  imports: [ShareModule, QrCodeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InviteMemberComponent extends VisitedPage {
  private readonly home = inject(HomeService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly homeId = this.home.getHomeId() ?? '';

  protected readonly qrCode = signal('');

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.getHomeQrcode();
    this.visit.every(RENEW_MS, () => this.getHomeQrcode());
  }

  private getHomeQrcode(): void {
    const request = this.home.getHomeQrcode(this.homeId);
    this.visit.add(
      this.toast.waitFor(request, this.texts.get('common.loading')).subscribe((reply) => {
        if (reply?.code === 200) this.qrCode.set(reply.body.qrCode);
        else showFailure(this.toast, reply);
      }),
    );
  }
}
