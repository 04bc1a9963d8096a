/*
 * Shows the account's names and phone number, opens the pages that change them, and deletes the
 * account once the user has confirmed. The deletion goes through `Writes`, together with a check
 * that asks the cloud whether the phone number still belongs to an account. It ends in a local
 * sign-out, in a message that names the homes still owned, or in an error. Names and number are
 * computed from the user service, so they follow its changes.
 */
import { Component, computed, inject } from '@angular/core';
import { firstValueFrom, tap } from 'rxjs';
import { CustomToastService, type TextCode } from '../../../../service/custom-toast.service';
import { EngmodeService } from '../../../../service/engmode.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HttpApiService } from '../../../../service/api/http-api.service';
import { LogService } from '../../../../service/log.service';
import { isFresh } from '../../../../service/model/result';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { TextService } from '../../../../service/text.service';
import { UserService } from '../../../../service/user.service';
import { Writes } from '../../../../service/writes/writes';
import { Visit } from '../../../../utils/visit';
import { ShareModule } from '../../../share/share.module';

/**
 * The reply's code when the account still owns homes. Its body then lists them.
 */
const OWNS_HOMES = 554;
/** The phone number belongs to an account. */
const REGISTERED = 541;
/** Time to read that the account is gone. */
const FAREWELL_MS = 2000;

interface OwnedHome {
  homeName: string;
}

/** The user's names and phone number, the ways to change them, and the end of the account. */
@Component({
  selector: 'app-myaccount',
  templateUrl: './myaccount.component.html',
  styleUrl: './myaccount.component.scss',
  imports: [ShareModule],
})
export class MyaccountComponent {
  private readonly api = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  private readonly writes = inject(Writes);

  readonly userName = computed(() => this.user.getUserName());
  readonly nickName = computed(() => this.user.getNickName());
  readonly userPhone = computed(() => this.user.getUserPhoneNumber());
  /**
   * Spreading splits the name by code points, so a first character made of two UTF-16 units stays
   * whole. An empty or missing name gives undefined.
   */
  protected readonly initial = computed(() => [...(this.userName() ?? '')][0]);

  navigateToPage(path: string): void {
    if (!this.discover.showOfflineMessage()) this.navigator.navigateForward(path);
  }

  deleteUser(): void {
    if (this.discover.showOfflineMessage()) return;
    this.toast.showAlertDialog(
      'center.delete_account',
      'center.delete_account_content',
      { text: 'confirm', handler: () => this.onDeleteUser() },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /** Goes on when the page is left: a deleted account must not stay signed in. */
  async onDeleteUser(): Promise<void> {
    const { api, toast, user, writes } = this;
    // Taken before the request, as the login may end on the way and `logoutHandler` still needs
    // the id.
    const userId = user.getUserId();
    // A visit of its own, not tied to the page; the wait is ended by hand below.
    const waiting = toast.waitDuring(new Visit());
    // `isGone` has nothing to ask about without a number, so a missing one is fetched before the
    // account is deleted.
    const telephone = user.getUserPhoneNumber() ?? (await this.readPhoneNumber());
    let homes: readonly OwnedHome[] = [];
    const request = api.deleteUser().pipe(
      tap((reply) => {
        this.log.log('MyaccountComponent deleteUser', reply?.code);
        // Picked up in passing, because the code that arrives through `say` brings no homes with
        // it.
        if (reply?.code === OWNS_HOMES) homes = reply.body;
      }),
    );
    // Has three answers: true if `isFresh` accepts the reply, false if the number is still
    // registered, and undefined if the reply settles neither.
    const isGone = async () => {
      const reply = telephone && (await firstValueFrom(user.checkPhoneNumber(telephone)));
      return isFresh(reply || null) || (reply && reply.code === REGISTERED ? false : undefined);
    };
    // Set by `say` while `send` runs, and read only after it has ended.
    let fault: TextCode | undefined;
    const say = (code: TextCode) => (fault = code);
    const words = { notice: false, say } as const;
    // A false here is not yet a failure: if the user's id has vanished meanwhile, `isGone` is
    // asked once more.
    const isDone = await writes.send(new Visit(), 'delete', request, isGone, words);
    // The cloud may have ended the login of the deleted account meanwhile.
    const hasEnded = !isDone && !user.getUserId() && (await isGone());
    // The wait ends before the outcome is told. Owned homes are named if the reply listed some;
    // with an empty list the same fault is shown as 2013.
    waiting.unsubscribe();
    if (isDone || hasEnded) this.logoutHandler(userId);
    else if (fault === OWNS_HOMES && homes.length) this.nameOwnedHomes(homes);
    else if (fault) toast.showErrorToast(fault === OWNS_HOMES ? 2013 : fault);
  }

  onBack(): void {
    this.navigator.navigateBack('/userCenter');
  }

  /** Of a user whose profile has never reached this phone. */
  private async readPhoneNumber(): Promise<string | undefined> {
    const profile = await firstValueFrom(this.user.queryUserMessage());
    return profile?.code === 200 ? profile.body.telephone : undefined;
  }

  private nameOwnedHomes(homes: readonly OwnedHome[]): void {
    const names = homes.map(({ homeName }) => `'${homeName}'`).join('，');
    // Split and join insert the names as they are, whereas `replace` would read some uses of "$"
    // in a home's name as a pattern.
    this.toast.showFailToast(this.texts.get('center.delete_account_fail').split('$').join(names));
  }

  private logoutHandler(userId: string | null): void {
    this.toast.showSuccessMessageToast('delete');
    // The timer below leads to the login page instead, two seconds later.
    this.user.signOut({ openLogin: false });
    // An installer's draft waits for its user to sign in again, which this one never will.
    this.engmode.clearTmpData(userId);
    setTimeout(() => this.navigator.navigateRoot('/login'), FAREWELL_MS);
  }
}
