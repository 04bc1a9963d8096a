/*
 * Lists the members of one home and lets its owner hand it over or remove somebody. A change is
 * confirmed in a dialog, sent through `Writes` with a look at the list as proof, applied to the
 * `members` signal and followed by another read. The reads share the one `loading` subscription,
 * so a change can stop an older read and a quiet renewal can stand back while another read runs.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { type Observable, Subscription, firstValueFrom } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { LogService } from '../../../service/log.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import type { MemberRecord } from '../../../service/model/home';
import { type Result, hasNoRight, isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { type ShownMember, shownMember } from './members';

const NOTICE_MS = 2000;

interface Change {
  /** The words for a cloud that doesn't do it. */
  refusal: number;
  /**
   * Judges by a list that was read after the request, so a change can count as done although its
   * answer got lost.
   */
  isDone(members: readonly MemberRecord[]): boolean;
  done(): void;
}

/** Who lives in the current home. Its owner invites, removes, and hands the home over. */
@Component({
  selector: 'app-member',
  templateUrl: './member.component.html',
  styleUrl: './member.component.scss',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MemberComponent extends VisitedPage {
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);
  private readonly userId = inject(UserInfoService).getUserId();
  /**
   * Taken once, when the component is made. Requests keep to this home even if the current one
   * changes, which is why `onTransfer` compares the two.
   */
  private readonly homeId = this.home.getHomeId() ?? '';
  private readonly members = signal<ShownMember[]>([]);
  protected readonly isUnread = signal(false);
  /**
   * `Subscription.EMPTY` is already closed, so `renew` may run and `unsubscribe` does no harm
   * before the first read.
   */
  private loading = Subscription.EMPTY;

  protected readonly me = computed(() => this.members().find((it) => it.memberId === this.userId));
  /**
   * Compares objects, which works because `me` is found in the same array. Without a `me`
   * everybody is among the others.
   */
  protected readonly others = computed(() => this.members().filter((it) => it !== this.me()));
  protected readonly isOwner = computed(() => !!this.home.isHomeOwner());
  protected readonly editMemberPermission = computed(
    () => this.isOwner() && !this.home.isEngmodeHome(),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(() => this.toast.hideToast());
    this.load();
    this.visit.add(this.knowledge.reloaded.subscribe(() => this.renew()));
  }

  /**
   * The wait toast has to come first: a reply may arrive at once, and `getMemberList` then hides
   * the toast before it returns.
   */
  protected load(): void {
    this.toast.showWaitToast('', { canLeave: true });
    this.getMemberList();
  }

  override onBack(): void {
    this.navigator.navigateBack('/manage');
  }

  protected onInvite(): void {
    this.navigator.navigateForward('/manage/invite_member');
  }

  protected onTransfer({ memberId, memberName }: ShownMember): void {
    this.ask('transfer.to', memberName, () =>
      this.change('edit', this.home.setHomeOwner(this.homeId, memberId), {
        refusal: 2011,
        isDone: (all) => all.some((it) => it.homeOwner && it.memberId === memberId),
        done: () => {
          this.toast.showSuccessMessageToast('transfer');
          // The right is taken from the user only if the home that was handed over is still the
          // current one.
          if (this.homeId === this.home.getHomeId()) this.home.toBeOrdinaryMember();
          // Sets the flag on every member, so the old owner loses it in the same step and there is
          // one owner at most.
          this.members.update((all) =>
            all.map((it) => ({ ...it, homeOwner: it.memberId === memberId })),
          );
        },
      }),
    );
  }

  protected onRemove({ memberId, memberName }: ShownMember): void {
    this.ask('transfer.remove', memberName, () => {
      this.log.log('MemberComponent deleteMember', this.homeId, memberId);
      void this.change('delete', this.home.deleteMember(this.homeId, memberId), {
        refusal: 2012,
        isDone: (all) => all.every((it) => it.memberId !== memberId),
        done: () => {
          this.toast.showSuccessMessageToast('remove');
          this.members.update((all) => all.filter((it) => it.memberId !== memberId));
        },
      });
    });
  }

  private ask(question: string, name: string, handler: () => void): void {
    this.toast.showAlertDialog(
      `${this.texts.get(question)}“${name}”`,
      '',
      { text: 'confirm', role: 'destructive', handler },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private async change(
    operation: 'edit' | 'delete',
    request: Observable<Result | null>,
    { refusal, isDone, done }: Change,
  ): Promise<void> {
    // A list that was asked for before would undo the change.
    this.loading.unsubscribe();
    // A list that isn't fresh proves nothing, so the look gives undefined instead of "not done".
    const look = async () => {
      const reply = await firstValueFrom(this.home.getMemberList(this.homeId));
      return isFresh(reply) ? isDone(reply.body) : undefined;
    };
    // An unknown outcome gets no refusal code, since nobody has refused. Other failures show the
    // code of the change.
    const errors = (failure: Failure) => (failure === 'unknown' ? undefined : refusal);
    // Seen through when the page is left.
    const isChanged = await this.writes.send(new Visit(), operation, request, look, { errors });
    // This runs even when the page has been left, because the change is real. The reads below are
    // only for a page that is still open.
    if (isChanged) done();
    if (this.visit.closed) return;
    if (isChanged) this.getMemberList();
    // He may have left the home. Why it was refused is still to be read.
    else this.renew();
  }

  private getMemberList(): void {
    this.isUnread.set(false);
    this.loading = this.home.getMemberList(this.homeId).subscribe((reply) => {
      if (hasNoRight(reply)) return this.choice.wasRemoved(this.homeId);
      this.isUnread.set(reply?.code !== 200);
      // An empty page says so itself.
      if (!reply && this.me()) return this.toast.showMessageToast('network_error');
      if (reply?.code === 200) this.take(reply);
      // With a list in sight, the toast gets 2000 ms, so a notice such as "transfer" can be read
      // although the next list arrives at once. Without one it goes immediately.
      this.toast.hideToast(this.me() ? NOTICE_MS : 0);
    });
    this.visit.add(this.loading);
  }

  /**
   * A quiet read: it touches neither the toast nor `isUnread`, and a reply that isn't fresh is
   * dropped. While another read is open it does nothing.
   */
  private renew(): void {
    if (!this.loading.closed) return;
    this.loading = this.home
      .getMemberList(this.homeId)
      .subscribe((reply) => isFresh(reply) && this.take(reply));
    this.visit.add(this.loading);
  }

  /** A kept list fills an empty page, and makes nobody the owner. */
  private take(reply: Result<MemberRecord[]>): void {
    const members = reply.body.map(shownMember);
    const owner = members.find(({ homeOwner }) => homeOwner);
    if (isFresh(reply) && owner) this.home.updateHomeOwner(this.homeId, owner);
    if (isFresh(reply) || !this.members().length) this.members.set(members);
  }
}
