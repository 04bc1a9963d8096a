/*
 * Shows a QR code for joining the home, renews it before it runs out and lists who joins
 * meanwhile. Each entry to the page starts two repeating jobs that belong to the visit: one
 * compares the clock with renewAt every second, the other fetches the member list and compares it
 * with the first one it got.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { QrCodeComponent } from '../../../components/qr-code/qr-code.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { hasNoRight, isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { type ShownMember, shownMember } from '../member/members';
import { showFailure } from '../../share/show-failure';
import { VisitedPage } from '../../share/visited-page';

/** Just under the five minutes that a code lasts. */
const RENEW_MS = 295_000;
const LOOK_MS = 3000;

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
  /**
   * Taken once, so that renewals, member lists and a lost right all concern the same home, even if
   * the current home changes.
   */
  private readonly homeId = this.home.getHomeId() ?? '';

  /** Empty while there is none that would let anybody in. */
  protected readonly qrCode = signal('');
  protected readonly hasFailed = signal(false);
  /** Who has come in while the code was shown. */
  protected readonly joined = signal<readonly ShownMember[]>([]);
  private renewAt = 0;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.getHomeQrcode();
    // A timer stands still while the phone sleeps, and the code ends all the same.
    this.visit.every(1000, () => Date.now() >= this.renewAt && this.getHomeQrcode());
    this.followMembers();
  }

  protected getHomeQrcode(): void {
    // Set before the request goes out, so the check that runs each second doesn't ask again while
    // a reply is awaited. A failed request also waits the full 295 seconds unless this method is
    // called again.
    this.renewAt = Date.now() + RENEW_MS;
    const request = this.home.getHomeQrcode(this.homeId);
    this.visit.add(
      this.toast
        .waitFor(request, { message: this.texts.get('common.loading'), canLeave: true })
        .subscribe((reply) => {
          const qrCode = reply?.code === 200 ? reply.body.qrCode : '';
          // A failure puts the empty text here too, which removes the code shown before.
          this.qrCode.set(qrCode);
          this.hasFailed.set(!qrCode);
          if (hasNoRight(reply)) this.choice.wasRemoved(this.homeId);
          else if (!qrCode) showFailure(this.toast, reply);
        }),
    );
  }

  private followMembers(): void {
    // Filled by the first reply that passes isFresh, whose members don't count as newcomers. If
    // that one lists a and b and a later one a, b and c, joined holds c. It is worked out anew
    // each time, so c disappears again after leaving the home.
    let known: Set<string> | undefined;
    const look = () =>
      this.home.getMemberList(this.homeId).subscribe((reply) => {
        if (!isFresh(reply)) return;
        known ??= new Set(reply.body.map(({ memberId }) => memberId));
        const newcomers = reply.body.filter(({ memberId }) => !known!.has(memberId));
        this.joined.set(newcomers.map(shownMember));
      });
    this.visit.add(look());
    this.visit.every(LOOK_MS, () => this.visit.add(look()));
  }
}
