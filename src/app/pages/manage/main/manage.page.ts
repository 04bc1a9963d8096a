/*
 * Shows the settings of the current home and leads on to its location, members, rooms and
 * security, to another home, or out of this one. Each entry counts the members and reads the list
 * of homes and the area codes, with every subscription handed to the visit. What is displayed
 * comes from `shown`, which outlives the current home, while the write of a new name checks the
 * current home again before it touches what this phone keeps. Ways that need the network pass
 * through an offline check first.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { ScanCodeWidgetComponent } from '../../../components/scan-code-widget/scan-code-widget.component';
import { CommonService } from '../../../service/common.service';
import type { TextCode } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import { CloudHomes } from '../../../service/home/cloud-homes';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { Writes } from '../../../service/writes/writes';
import { hasNoRight, isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { KeptName } from '../../share/name-saving';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { AreaCodes } from '../home-location/area-codes';
import { PlaceNameComponent } from '../home-location/place-name.component';
import { type Place, placeOfCode } from '../home-location/places';
import { homeNameFault } from '../home-name';
import { Leaving } from './leaving';

interface ShownHome {
  homeId: string;
  homeName: string;
  isOwner: boolean;
}

/** The settings of the current home, and the ways to another one. */
@Component({
  selector: 'app-manage',
  templateUrl: './manage.page.html',
  styleUrl: './manage.page.scss',
  imports: [
    ShareModule,
    ChoiceSheetComponent,
    PlaceNameComponent,
    RoomPictureComponent,
    ScanCodeWidgetComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ManagePage extends VisitedPage {
  private readonly areaCodes = inject(AreaCodes);
  private readonly choice = inject(HomeChoiceService);
  private readonly common = inject(CommonService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly homes = inject(CloudHomes);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly writes = inject(Writes);
  private readonly leaving = inject(Leaving);
  private readonly texts = inject(TextService);
  private readonly scanner = viewChild.required(ScanCodeWidgetComponent);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  protected readonly hasHome = computed(() => !!this.home.getHomeId());
  /** A home that was just left stays in sight until the welcome page comes. */
  protected readonly shown = linkedSignal<ShownHome, ShownHome>({
    source: () => ({
      homeId: this.home.getHomeId() ?? '',
      homeName: this.home.getHomeName() ?? '',
      isOwner: !!this.home.isHomeOwner(),
    }),
    // An empty id keeps the value from before: after home "a" is left, the source gives '' and the
    // page still shows "a" with its name and owner flag. Only the first run, which has nothing
    // before it, lets an empty home through.
    computation: (now, before) => (now.homeId || !before ? now : before.value),
  });
  /**
   * These are functions, not values, so that each call reads the home and the visit of that
   * moment.
   */
  protected readonly homeName = new KeptName({
    saved: () => this.shown().homeName,
    fault: homeNameFault,
    save: (name) => this.rename(name),
    visit: () => this.visit,
  });
  protected readonly canRename = computed(
    () => !!this.common.isNetworkAvailable() && !this.home.isEngmodeHome(),
  );
  /**
   * Empty until the area codes have loaded. Setting it makes `homeLocation` work out the name
   * again.
   */
  private readonly provinces = signal<readonly Place[]>([]);
  // Both are undefined until they are known.
  protected readonly memberNumber = signal<number | undefined>(undefined);
  /**
   * Has three kinds of result: undefined while the home isn't in the stored list or its place
   * can't be named, '' for a home without an area code, and otherwise the name of the place.
   */
  protected readonly homeLocation = computed(() => {
    const { homeId } = this.shown();
    const home = this.home.getHomeListFromStorage().find((other) => other.homeId === homeId);
    // `home && ''` keeps the two cases apart: a home that isn't found gives undefined, and a found
    // one without a code gives ''.
    if (!home?.homeAreaCode) return home && '';
    // Missing parts drop out, so a province and a district without a city become
    // "province·district" with no empty place between them.
    const names = [home.homeProvince, home.homeCity, home.homeDistrict].filter(Boolean);
    // The table of areas goes first and the home's own names stand in for it. If those are empty
    // too, the result is undefined and not '', because a code does exist.
    return placeOfCode(this.provinces(), home.homeAreaCode) ?? (names.join('·') || undefined);
  });
  protected readonly actions = [
    {
      value: 1,
      label: this.texts.get('manage.add_home'),
      callback: () => this.openOnline('/manage/create_home'),
    },
    {
      value: 2,
      label: this.texts.get('manage.join_home'),
      // A truthy answer means the offline message was shown, and `||` then skips the scan.
      callback: () => this.discover.showOfflineMessage() || this.scanner().scanAction(),
    },
  ];

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Read once for the whole entry, so that the count, the later recounts and the location all
    // ask about the same home.
    const homeId = this.home.getHomeId();
    if (!homeId) return;
    this.countMembers(homeId);
    // Counts again whenever the knowledge of the home is reloaded, for as long as the visit lasts.
    this.visit.add(this.knowledge.reloaded.subscribe(() => this.countMembers(homeId)));
    this.findLocation(homeId);
  }

  override onBack(): void {
    this.navigator.navigateBack('/userCenter');
  }

  protected onLocation(): void {
    this.openOnline('/manage/home-location', { location: this.homeLocation(), isCreateHome: 0 });
  }

  protected onMembers(): void {
    this.openOnline('/manage/member');
  }

  protected onManageRoom(): void {
    this.navigator.navigateForward('/manage/room');
  }

  protected onSecurity(): void {
    this.navigator.navigateForward('/security');
  }

  protected onChangeHome(): void {
    const value = this.shown().homeId;
    const choices = this.home
      .getHomeListFromStorage()
      .map(({ homeId, homeName }) => ({ value: homeId, label: homeName, isName: true }));
    const request = {
      title: 'manage.change_home',
      choices,
      value,
      hasCancel: true,
    };
    this.sheet().show(request, (homeId) => {
      // Picking the home that is already shown changes nothing and keeps the user here.
      if (homeId === value) return;
      this.home.clearFromQSInfo();
      // The home isn't switched here. The welcome page gets the picked id as a parameter.
      this.navigator.navigateRoot('/welcome', { homeId });
    });
  }

  /**
   * The sheet has a single choice, which serves as the confirmation, so the callback needn't look
   * at the picked value. The id is taken before the sheet opens, so the home that is left is the
   * one named in the question.
   */
  protected onExitHome(): void {
    if (this.discover.showOfflineMessage()) return;
    const { homeId, homeName } = this.shown();
    const choices = [{ value: homeId, label: `${this.texts.get('manage.exit')}“${homeName}”` }];
    this.sheet().show({ choices, hasCancel: true }, () => this.leaving.begin(this.visit, homeId));
  }

  /**
   * Resolves to undefined when the name was written, or to the code that `say` caught. The write
   * has a visit of its own, so leaving the page doesn't close it.
   */
  private async rename(name: string): Promise<TextCode | undefined> {
    const { homeId } = this.shown();
    let fault: TextCode | undefined;
    const say = (code: TextCode) => (fault = code);
    // The address is written along, and another phone may have changed it.
    const home = await this.writes.change(
      new Visit(),
      this.homes,
      homeId,
      (fresh) => ({ ...fresh, name }),
      { notice: false, say },
    );
    // If the user went from home "a" to home "b" during the write, the new name must not land on
    // "b". The cloud may have taken it all the same, and then `fault` is still undefined.
    if (!home || homeId !== this.home.getHomeId()) return fault;
    this.home.setHomeName(name);
    this.home.setHomeAddress(home.address);
    return undefined;
  }

  /**
   * Either shows the offline message or navigates, never both.
   */
  private openOnline(path: string, params = {}): void {
    if (!this.discover.showOfflineMessage()) this.navigator.navigateForward(path, params);
  }

  private countMembers(homeId: string): void {
    this.visit.add(
      this.home.getMemberList(homeId).subscribe((reply) => {
        // Losing the right to the home is passed on to the choice of homes. A failed or empty
        // reply leaves the last number standing, so the page doesn't fall back to zero members.
        if (hasNoRight(reply)) this.choice.wasRemoved(homeId);
        else if (reply?.code === 200 && reply.body.length) this.memberNumber.set(reply.body.length);
      }),
    );
  }

  /**
   * Only a fresh list that still has this home is passed on for checking. `homeLocation` doesn't
   * use this reply: it reads the stored list and the provinces that are set here.
   */
  private findLocation(homeId: string): void {
    const homes = this.home.getHomeList().subscribe((reply) => {
      // The home may have been handed over to the user a moment ago.
      const isThere = isFresh(reply) && reply.body.some((home) => home.homeId === homeId);
      if (isThere) this.choice.check(homeId, {}, reply.body);
    });
    this.visit.add(homes);
    this.visit.add(this.areaCodes.load().subscribe((found) => this.provinces.set(found)));
  }
}
