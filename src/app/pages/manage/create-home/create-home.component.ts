/*
 * Takes a name and an optional place, has the cloud make the home, and moves the app into it. The
 * place is chosen on another page, which gets the form's values and gives them back as inputs.
 * Creation runs from the name check through the write and, for an installer, the lookup of a setup
 * id, to moving in and leading on. Each entry has its own visit, and a creation that outlives its
 * visit neither moves the user nor navigates.
 */
import { stepPage } from '../../../service/engmode/steps';
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { firstValueFrom, from } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeService } from '../../../service/home.service';
import { CloudHomes } from '../../../service/home/cloud-homes';
import type { HomeRecord } from '../../../service/model/home';
import { MovingInService } from '../../../service/navigator/moving-in.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { WayOut } from '../../../service/navigator/way-out';
import { UserInfoService } from '../../../service/user/user-info.service';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { PlaceNameComponent } from '../home-location/place-name.component';
import { homeNameFault } from '../home-name';

const READING_MS = 3000;

const errors = (failure: Failure) =>
  failure === 'refused' ? 'family_name_invalid_res' : failure === 'undone' ? 2008 : undefined;

/** Makes a home, empty or out of an installer's template, and moves the app into it. */
@Component({
  selector: 'app-create-home',
  templateUrl: './create-home.component.html',
  styleUrl: './create-home.component.scss',
  imports: [ShareModule, PlaceNameComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateHomeComponent implements ViewWillEnter, ViewWillLeave {
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly home = inject(HomeService);
  private readonly homes = inject(CloudHomes);
  private readonly movingIn = inject(MovingInService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  /**
   * The visit is passed as a function because each entry replaces it. A disabled button means that
   * the home is being made or is made, so leaving then asks nothing.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !this.buttonDisable() && !!(this.name().trim() || this.homeLocation()),
    save: () => this.onCreate(),
  });
  private readonly userInfo = inject(UserInfoService);
  private readonly writes = inject(Writes);
  private readonly wayOut = inject(WayOut);
  private visit = new Visit();

  /** "engmode" for a template, "init" from the page of a user without a home. */
  readonly from = input('');
  /** These three come back from the page of places. */
  readonly homeName = input('');
  readonly areaCode = input('');
  readonly homeLocation = input('');

  /**
   * Holds what the user types, and starts over from the input when the page of places hands back
   * another name.
   */
  protected readonly name = linkedSignal(this.homeName);
  /**
   * Read once when the page is built, so clearing the flag on the way out doesn't change the
   * course of a creation under way.
   */
  protected readonly isEngMode = this.engmode.patchInstall;
  /** Stays so once the home is made: a second tap would make a second one. */
  protected readonly buttonDisable = signal(false);

  ionViewWillEnter(): void {
    this.visit = new Visit();
  }

  /** A home that is made later moves nobody into it. */
  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onBack(): void {
    this.unsaved.leave(() => this.leave());
  }

  /**
   * The installer's case comes first, since an installer may have a home too, and it also ends the
   * template mode. Otherwise a current home decides, and only without one does the origin matter.
   */
  private leave(): void {
    if (this.from() === 'engmode') {
      this.engmode.setPatchInstallFlag(false);
      this.navigator.navigateBack('/engmode');
    } else if (this.home.getHomeId()) {
      this.navigator.navigateBack('/manage');
    } else {
      this.navigator.navigateBack(this.from() === 'init' ? '/myHome/init' : '/manage/no_home');
    }
  }

  protected onLocation(): void {
    if (this.discover.showOfflineMessage()) return;
    // Sends the typed name along, so that it can come back with the chosen place.
    this.navigator.navigateForward('/manage/home-location', {
      homeName: this.name(),
      location: this.homeLocation(),
      isCreateHome: 1,
    });
  }

  protected async onCreate(): Promise<void> {
    if (this.buttonDisable()) return;
    const name = this.name().trim();
    const fault = homeNameFault(name);
    if (fault) return this.toast.showErrorToast(fault);
    const [areaCode, place] = [this.areaCode() || undefined, this.homeLocation()];
    // A place counts only together with its area code. Without a code the address is empty, even
    // if a place is filled in.
    const address = areaCode ? place : '';
    // Undefined means an ordinary home; an installer's form carries a text even when no template
    // id is set.
    const templateId = this.isEngMode ? (this.engmode.tplId ?? '') : undefined;
    const form = { id: '', name, address, areaCode, templateId };
    // Kept before the first wait: the field may hold a newer visit by the time the cloud answers,
    // and this creation belongs to the old one.
    const { visit } = this;
    // Set before the write starts, so a second tap during the wait returns at the top.
    this.buttonDisable.set(true);
    const made = await this.writes.add(visit, this.homes, form, { draft: this, errors });
    // An ordinary home gets an empty setup id, which passes the check below. Undefined stands for
    // a setup that couldn't be had and stops the move.
    const setupId =
      made?.id && this.isEngMode
        ? await firstValueFrom(this.toast.waitFor(from(this.homes.setupOf(made))))
        : '';
    // The cloud's answer gives the id, but the full record comes from the stored list; a home not
    // found there isn't moved into.
    const home = this.home.getHomeListFromStorage().find(({ homeId }) => homeId === made?.id);
    if (home && setupId !== undefined && !visit.closed) {
      return this.moveIn(visit, { ...home, homeAddress: address }, setupId);
    }
    this.buttonDisable.set(false);
    if (made && !visit.closed) this.toast.showErrorToast('not_known');
  }

  private moveIn(visit: Visit, made: HomeRecord, setupId: string): void {
    const { homeId } = made;
    // The user has just made the home, so ownership is filled in here rather than read.
    const record = { ...made, isOwner: true, homeOwner: this.userInfo.getUserName() ?? '' };
    this.movingIn.moveInto(record);
    this.home.addHomeToHomeList(record);
    this.toast.showSuccessMessageToast('create_home');
    // An installer sees on the next page that it is made.
    this.wayOut.leadOn(visit, this.isEngMode ? 0 : READING_MS, () => {
      // The pause leaves time to change homes. The app leads on only if the new home is still the
      // current one.
      if (homeId === this.home.getHomeId()) this.leadOn(setupId);
    });
  }

  private leadOn(setupId: string): void {
    if (!this.isEngMode) return this.navigator.navigateRoot('/myHome/init');
    // The next page belongs to the installation steps, so the setup id and the progress mark are
    // in place before it opens.
    this.engmode.setSetupId(setupId);
    this.engmode.inUnFinishProgress = true;
    this.navigator.navigateForward(stepPage('gateway-install'));
  }
}
