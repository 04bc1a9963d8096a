import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { VisitedPage } from '../../share/visited-page';
import { type ShownMember, shownMember } from '../member/members';

/** The owner chooses who gets the home. */
@Component({
  selector: 'app-transfer',
  templateUrl: './transfer.component.html',
  styleUrl: './transfer.component.scss',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TransferComponent extends VisitedPage {
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly homeId = this.home.getHomeId() ?? '';

  /** He then leaves it. */
  readonly exit = input(false, { transform: (value: string) => !!value });

  protected readonly heirs = signal<ShownMember[]>([]);
  /** It is no longer his to give. */
  protected readonly isHandedOver = signal(false);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.getMemberList();
  }

  override onBack(): void {
    this.navigator.navigateBack('/manage');
  }

  protected onTransferOwner({ memberId, memberName, telephone }: ShownMember): void {
    this.toast.showAlertDialog(
      `${this.texts.get('transfer.to')}“${memberName}”`,
      `“${memberName}(${telephone})”${this.texts.get('transfer.loss')}`,
      { text: 'confirm', role: 'destructive', handler: () => this.setHomeOwner(memberId) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private getMemberList(): void {
    this.visit.add(
      this.home.getMemberList(this.homeId).subscribe((reply) => {
        if (!isFresh(reply) && this.heirs().length) return;
        if (reply?.code !== 200) return showFailure(this.toast, reply);
        this.heirs.set(reply.body.filter(({ homeOwner }) => !homeOwner).map(shownMember));
      }),
    );
  }

  private setHomeOwner(memberId: string): void {
    this.toast.showWaitToast();
    this.home.setHomeOwner(this.homeId, memberId).subscribe((reply) => {
      if (reply?.code !== 200) return this.toast.showErrorToast(this.exit() ? 2010 : 2011);
      // At once: should the leaving fail, he can try it again as a member.
      if (this.homeId === this.home.getHomeId()) this.home.toBeOrdinaryMember();
      this.isHandedOver.set(true);
      if (this.exit()) return this.exitHome();
      this.toast.showSuccessMessageToast('transfer');
      this.getMemberList();
      this.choice.welcomeSoon();
    });
  }

  private exitHome(): void {
    this.toast.hideToast();
    this.home.exitHome(this.homeId).subscribe((reply) => {
      if (reply?.code === 200) this.choice.hasLeft(this.homeId);
      else this.toast.showErrorToast(2010);
    });
  }
}
