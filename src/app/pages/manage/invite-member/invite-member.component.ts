import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { QrCodeComponent } from '../../../components/qr-code/qr-code.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { hasNoRight } from '../../../service/model/result';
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
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly homeId = this.home.getHomeId() ?? '';

  /** Empty while there is none that would let anybody in. */
  protected readonly qrCode = signal('');
  protected readonly hasFailed = signal(false);
  private renewAt = 0;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.getHomeQrcode();
    // A timer stands still while the phone sleeps, and the code ends all the same.
    this.visit.every(1000, () => Date.now() >= this.renewAt && this.getHomeQrcode());
  }

  protected getHomeQrcode(): void {
    this.renewAt = Date.now() + RENEW_MS;
    const request = this.home.getHomeQrcode(this.homeId);
    this.visit.add(
      this.toast.waitFor(request, this.texts.get('common.loading')).subscribe((reply) => {
        const qrCode = reply?.code === 200 ? reply.body.qrCode : '';
        this.qrCode.set(qrCode);
        this.hasFailed.set(!qrCode);
        if (hasNoRight(reply)) this.choice.wasRemoved(this.homeId);
        else if (!qrCode) showFailure(this.toast, reply);
      }),
    );
  }
}
