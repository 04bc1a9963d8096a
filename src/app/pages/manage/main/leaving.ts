import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import type { MemberRecord } from '../../../service/model/home';
import { hasNoRight, isFresh } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { around } from '../../../utils/around';
import type { Visit } from '../../../utils/visit';

type Road = 'delete' | 'transfer' | 'exit';

/** Takes the user out of the current home. Who lives in it, as the cloud says just now, decides how. */
@Injectable({ providedIn: 'root' })
export class Leaving {
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);

  /** @param agreed the road to which the user has said yes already */
  begin(visit: Visit, homeId: string, agreed?: Road): void {
    if (visit.closed) return;
    const members = this.toast.waitFor(
      this.home.getMemberList(homeId),
      this.texts.get('common.loading'),
    );
    visit.add(
      members.subscribe((reply) => {
        if (hasNoRight(reply)) return this.choice.wasRemoved(homeId);
        if (!isFresh(reply)) return this.toast.showErrorToast(2010);
        const road = this.roadWith(reply.body);
        if (road === 'transfer') this.navigator.navigateForward('/manage/transfer', { exit: true });
        else if (road === agreed) this.leave(homeId, road);
        else this.ask(visit, homeId, road);
      }),
    );
  }

  private roadWith(members: readonly MemberRecord[]): Road {
    if (members.length === 1) return 'delete';
    const owner = members.find(({ homeOwner }) => homeOwner);
    const isOwner = owner ? owner.memberId === this.userInfo.getUserId() : this.home.isHomeOwner();
    return isOwner ? 'transfer' : 'exit';
  }

  private ask(visit: Visit, homeId: string, road: Road): void {
    const name = this.home.getHomeName() ?? '';
    const isLast = road === 'delete';
    // Somebody may have joined while the question stood on the screen.
    const handler = () => (isLast ? this.begin(visit, homeId, road) : this.leave(homeId, road));
    this.toast.showAlertDialog(
      `${this.texts.get('manage.sure_exit')}“${name}”`,
      around(this.texts.get(isLast ? 'manage.last_one' : 'manage.operate'), name),
      { text: 'confirm', role: 'destructive', handler },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private leave(homeId: string, road: Road): void {
    this.toast.showWaitToast();
    const request = road === 'delete' ? this.home.deleteHome(homeId) : this.home.exitHome(homeId);
    request.subscribe((reply) => {
      if (reply?.code === 200) this.choice.hasLeft(homeId);
      else this.toast.showErrorToast(2010);
    });
  }
}
