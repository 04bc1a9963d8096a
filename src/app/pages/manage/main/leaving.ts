/*
 * Leads the user out of a home: by deleting it if he is alone, by handing it over if he owns it
 * and others remain, or by simply exiting. `begin` reads the members and picks the ending, `ask`
 * gets his consent, and `leave` sends the request. Consent to a deletion goes through `begin`
 * again, so the members are read once more before anything is deleted.
 */
import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { CloudHomes } from '../../../service/home/cloud-homes';
import type { MemberRecord } from '../../../service/model/home';
import { hasNoRight, isFresh } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { around } from '../../../utils/around';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { Visit } from '../../../utils/visit';

type Ending = 'delete' | 'transfer' | 'exit';

/** Takes the user out of the current home. Who lives in it, as the cloud says just now, decides how. */
@Injectable({ providedIn: 'root' })
export class Leaving {
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly homes = inject(CloudHomes);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);
  private readonly writes = inject(Writes);

  /** @param agreed the ending to which the user has said yes already */
  begin(visit: Visit, homeId: string, agreed?: Ending): void {
    if (visit.closed) return;
    const members = this.toast.waitFor(this.home.getMemberList(homeId), {
      message: this.texts.get('common.loading'),
      canLeave: true,
    });
    visit.add(
      members.subscribe((reply) => {
        // Lacking the right means that he is no longer in the home, so there is nothing left to
        // end. This comes before the general failure, which would hide it.
        if (hasNoRight(reply)) return this.choice.wasRemoved(homeId);
        if (!isFresh(reply)) return this.toast.showErrorToast(2010);
        const ending = this.endingWith(reply.body);
        // Checked before the consent: if somebody joined after he agreed to "delete", the ending
        // is now "transfer" and nothing is deleted.
        if (ending === 'transfer')
          this.navigator.navigateForward('/manage/transfer', { exit: true });
        else if (ending === agreed) void this.leave(homeId, ending);
        else this.ask(visit, homeId, ending);
      }),
    );
  }

  private endingWith(members: readonly MemberRecord[]): Ending {
    if (members.length === 1) return 'delete';
    const owner = members.find(({ homeOwner }) => homeOwner);
    // If the list marks no owner, what the app knows about the current home decides.
    const isOwner = owner ? owner.memberId === this.userInfo.getUserId() : this.home.isHomeOwner();
    return isOwner ? 'transfer' : 'exit';
  }

  private ask(visit: Visit, homeId: string, ending: Exclude<Ending, 'transfer'>): void {
    const name = this.home.getHomeName() ?? '';
    const isLast = ending === 'delete';
    // Somebody may have joined while the question stood on the screen.
    const handler = () =>
      isLast ? this.begin(visit, homeId, ending) : void this.leave(homeId, ending);
    this.toast.showAlertDialog(
      `${this.texts.get('manage.sure_exit')}“${name}”`,
      around(this.texts.get(isLast ? 'manage.last_one' : 'manage.operate'), name),
      { text: 'confirm', role: 'destructive', handler },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /** He may have left though the answer is lost: then the list of his homes lacks this one. */
  async leave(homeId: string, ending: Exclude<Ending, 'transfer'>): Promise<void> {
    const request = ending === 'delete' ? this.home.deleteHome(homeId) : this.home.exitHome(homeId);
    // Three answers: true if the renewed list lacks the home, false if it still has it, undefined
    // if the list could not be renewed.
    const hasLeft = async () =>
      (await this.homes.renew()) ? !this.homes.list().some(({ id }) => id === homeId) : undefined;
    const errors = (failure: Failure) => (failure === 'unknown' ? undefined : 2010);
    // A visit of its own instead of the page's, so closing the page does not end the wait and
    // `hasLeft` still runs.
    if (await this.writes.send(new Visit(), 'delete', request, hasLeft, { errors })) {
      this.choice.hasLeft(homeId);
    }
  }
}
