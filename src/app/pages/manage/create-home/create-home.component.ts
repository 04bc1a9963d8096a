import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import type { Observable } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeService } from '../../../service/home.service';
import type { HomeRecord } from '../../../service/model/home';
import type { Result } from '../../../service/model/result';
import { MovingInService } from '../../../service/moving-in.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { ShareModule } from '../../share/share.module';
import { PlaceNameComponent } from '../home-location/place-name.component';
import { homeNameFault } from '../home-name';

const READING_MS = 3000;

/** A home out of a template comes with the id of its installation. */
type NewHome = HomeRecord & { setupId?: string };

/** Makes a home, empty or out of an installer's template, and moves the app into it. */
@Component({
  selector: 'app-create-home',
  templateUrl: './create-home.component.html',
  styleUrl: './create-home.component.scss',
  imports: [ShareModule, PlaceNameComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateHomeComponent {
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly home = inject(HomeService);
  private readonly movingIn = inject(MovingInService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);

  /** "engmode" for a template, "init" from the page of a user without a home. */
  readonly from = input('');
  /** These three come back from the page of places. */
  readonly homeName = input('');
  readonly areaCode = input('');
  readonly homeLocation = input('');

  protected readonly name = linkedSignal(this.homeName);
  protected readonly isEngMode = this.engmode.patchInstall;
  /** Stays so once the home is made: a second tap would make a second one. */
  protected readonly buttonDisable = signal(false);

  onBack(): void {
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
    this.navigator.navigateForward('/manage/home-location', {
      homeName: this.name(),
      location: this.homeLocation(),
      isCreateHome: 1,
    });
  }

  protected onCreate(): void {
    if (this.buttonDisable()) return;
    const name = this.name().trim();
    const fault = homeNameFault(name);
    if (fault) return this.toast.showErrorToast(fault);
    const homeAddress = this.areaCode() && this.homeLocation();
    const request: Observable<Result<NewHome> | null> = this.isEngMode
      ? this.home.createTplHome(this.engmode.tplId ?? '', name, this.areaCode())
      : this.home.createHome(name, homeAddress, this.areaCode() || undefined);
    this.buttonDisable.set(true);
    request.subscribe((reply) => {
      if (reply?.code === 200 && reply.body.homeId) {
        return this.moveIn({ ...reply.body, homeName: reply.body.homeName || name, homeAddress });
      }
      this.buttonDisable.set(false);
      this.toast.showErrorToast(reply && reply.code !== 200 ? 'family_name_invalid_res' : 2008);
    });
  }

  private moveIn({ setupId = '', ...made }: NewHome): void {
    const { homeId } = made;
    const record = { ...made, isOwner: true, homeOwner: this.userInfo.getUserName() ?? '' };
    this.movingIn.moveInto(record);
    this.home.addHomeToHomeList(record);
    this.toast.showSuccessMessageToast('create_home');
    setTimeout(() => homeId === this.home.getHomeId() && this.leadOn(setupId), READING_MS);
  }

  private leadOn(setupId: string): void {
    if (!this.isEngMode) return this.navigator.navigateRoot('/myHome/init');
    this.engmode.setSetupId(setupId);
    this.engmode.inUnFinishProgress = true;
    this.navigator.navigateForward('/engmode/gateway-install');
  }
}
