import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeService } from '../../../service/home.service';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { VisitedPage } from '../../share/visited-page';
import { AreaCodes } from './area-codes';
import { PlaceNameComponent } from './place-name.component';
import { type Place, placeText } from './places';

/** Places a home in a province, a city and a district: the current home, or one that is being made. */
@Component({
  selector: 'app-home-location',
  templateUrl: './home-location.component.html',
  styleUrl: './home-location.component.scss',
  imports: [ShareModule, PlaceNameComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HomeLocationComponent extends VisitedPage {
  private readonly api = inject(HttpApiService);
  private readonly areaCodes = inject(AreaCodes);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly toast = inject(CustomToastService);
  private readonly content = viewChild.required(IonContent);

  readonly isCreateHome = input(false, { transform: (value: string) => value === '1' });
  readonly location = input('');
  /** What was typed for the new home; it is only handed back. */
  readonly homeName = input('');

  protected readonly userLocation = linkedSignal(this.location);
  /** Undefined while they load. */
  protected readonly provinces = signal<Place[] | undefined>(undefined);
  /** The province and city that the user has gone into; undefined while no list is open. */
  protected readonly way = signal<Place[] | undefined>(undefined);
  protected readonly choices = computed(() => this.way()?.at(-1)?.parts ?? this.provinces());
  protected readonly areDistricts = computed(() => this.way()?.length === 2);
  protected readonly district = signal<Place | undefined>(undefined);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.loadProvinces();
  }

  override onBack(): void {
    const way = this.way();
    if (way) this.show(way.length ? way.slice(0, -1) : undefined);
    else if (this.isCreateHome()) this.handBack();
    else super.onBack();
  }

  protected loadProvinces(): void {
    this.provinces.set(undefined);
    this.visit.add(this.areaCodes.load().subscribe((found) => this.provinces.set(found)));
  }

  protected onPick(place: Place): void {
    const way = [...(this.way() ?? []), place];
    const isDistrict = this.areDistricts();
    if (!isDistrict && (way.length === 1 || place.parts.length)) return this.show(way);
    if (isDistrict && this.discover.showOfflineMessage()) return;
    this.district.set(isDistrict ? place : undefined);
    this.userLocation.set(placeText(way));
    this.show(undefined);
    if (!this.isCreateHome()) this.save(place.code);
    else this.handBack({ areaCode: place.code, homeLocation: this.userLocation() });
  }

  protected show(way: Place[] | undefined): void {
    this.way.set(way);
    void this.content().scrollToTop();
  }

  private handBack(picked = {}): void {
    this.navigator.navigateBack('/manage/create_home', { homeName: this.homeName(), ...picked });
  }

  private save(code: string): void {
    this.toast.showWaitMessageToast('save');
    this.api
      .editHomeAddress(this.home.getHomeId() ?? '', this.home.getHomeName() ?? '', code)
      .subscribe((reply) => {
        if (reply?.code === 200) this.toast.showSuccessMessageToast('set');
        else showFailure(this.toast, reply);
      });
  }
}
