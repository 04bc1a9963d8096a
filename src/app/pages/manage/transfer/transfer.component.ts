/*
 * Lists the members who don't own the home, asks for confirmation and hands the home to the chosen
 * one. The list is read on entering, after each reload of the home's knowledge and after a
 * transfer, whether refused or done. A transfer that went through first changes the user's own
 * role; then he either leaves the home, if `exit` is set, or stays and sees the new list.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { Leaving } from '../main/leaving';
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
  private readonly knowledge = inject(HomeKnowledge);
  private readonly leaving = inject(Leaving);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);
  /**
   * Fixed when the page is created, so that the list, the transfer and its check all mean the same
   * home even if the current one changes meanwhile.
   */
  private readonly homeId = this.home.getHomeId() ?? '';

  /** He then leaves it. */
  readonly exit = input(false, { transform: (value: string) => !!value });

  protected readonly heirs = signal<ShownMember[]>([]);
  protected readonly isUnread = signal(false);
  /** It is no longer his to give. */
  protected readonly isHandedOver = signal(false);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.getMemberList();
    // Belongs to the visit, so reloads stop refreshing the list when that ends.
    this.visit.add(this.knowledge.reloaded.subscribe(() => this.getMemberList()));
  }

  override onBack(): void {
    this.navigator.navigateBack('/manage');
  }

  protected onTransferOwner({ memberId, memberName, telephone }: ShownMember): void {
    // Nothing is sent before the user confirms; cancelling has no handler and leaves all as it
    // was.
    this.toast.showAlertDialog(
      `${this.texts.get('transfer.to')}“${memberName}”`,
      `“${memberName}(${telephone})”${this.texts.get('transfer.loss')}`,
      { text: 'confirm', role: 'destructive', handler: () => void this.setHomeOwner(memberId) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  protected getMemberList(): void {
    this.isUnread.set(false);
    this.visit.add(
      this.home.getMemberList(this.homeId).subscribe((reply) => {
        // A reply that isn't fresh may fill an empty list, but doesn't replace heirs already
        // shown.
        if (!isFresh(reply) && this.heirs().length) return;
        // Any code but 200, or no reply at all, marks the list as unread; heirs shown before stay
        // in place.
        this.isUnread.set(reply?.code !== 200);
        if (reply?.code !== 200) return;
        // The owner is left out, so he can't choose himself.
        this.heirs.set(reply.body.filter(({ homeOwner }) => !homeOwner).map(shownMember));
      }),
    );
  }

  private async setHomeOwner(memberId: string): Promise<void> {
    const request = this.home.setHomeOwner(this.homeId, memberId);
    // Tells from the member list whether the transfer took effect. Undefined means that this can't
    // be told, which differs from false: a fresh list in which the chosen member isn't the owner.
    const isOwner = async () => {
      const reply = await firstValueFrom(this.home.getMemberList(this.homeId));
      if (!isFresh(reply)) return undefined;
      return reply.body.some((member) => member.homeOwner && member.memberId === memberId);
    };
    // An unknown failure gets no code from here. Any other gives 2010 when he wants to leave
    // afterwards, and 2011 when he stays.
    const errors = (failure: Failure) =>
      failure === 'unknown' ? undefined : this.exit() ? 2010 : 2011;
    // Seen through when the page is left.
    if (!(await this.writes.send(new Visit(), 'edit', request, isOwner, { errors }))) {
      // The heir may have left the home.
      if (!this.visit.closed) this.getMemberList();
      return;
    }
    // At once: should the leaving fail, he can try it again as a member.
    if (this.homeId === this.home.getHomeId()) this.home.toBeOrdinaryMember();
    // Set before the leaving begins and not taken back here, so it still holds if the leaving
    // fails.
    this.isHandedOver.set(true);
    // Ends here for one who leaves: the success notice, the new list and the welcome are only for
    // one who stays.
    if (this.exit()) return this.leaving.leave(this.homeId, 'exit');
    this.toast.showSuccessMessageToast('transfer');
    this.getMemberList();
    this.choice.welcomeSoon();
  }
}
