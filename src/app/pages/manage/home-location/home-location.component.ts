/*
 * Leads from province to city to district and turns the pick into a shown text and an area code.
 * The steps taken so far are in way, which is set only through show; the list on offer is derived
 * from it. onPick goes a level deeper or finishes: a home being created gets the result handed
 * back to its page, while for the current home save writes it and takes the shown place back if
 * that fails.
 */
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
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { CloudHomes } from '../../../service/home/cloud-homes';
import { HomeService } from '../../../service/home.service';
import { TextService } from '../../../service/text.service';
import { Writes } from '../../../service/writes/writes';
import { ShareModule } from '../../share/share.module';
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
  private readonly areaCodes = inject(AreaCodes);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly homes = inject(CloudHomes);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);
  private readonly content = viewChild.required(IonContent);

  readonly isCreateHome = input(false, { transform: (value: string) => value === '1' });
  readonly location = input('');
  /** What was typed for the new home; it is only handed back. */
  readonly homeName = input('');

  /**
   * Starts as the location from the address and is overwritten by a pick; a new value of the input
   * replaces the pick.
   */
  protected readonly userLocation = linkedSignal(this.location);
  /** Undefined while they load. */
  protected readonly provinces = signal<Place[] | undefined>(undefined);
  /** The province and city that the user has gone into; undefined while no list is open. */
  protected readonly way = signal<Place[] | undefined>(undefined);
  /**
   * An empty or undefined way has no last place, so the provinces are offered. After Zhejiang it
   * is that province's cities, after Zhejiang and Hangzhou that city's districts.
   */
  protected readonly choices = computed(() => this.way()?.at(-1)?.parts ?? this.provinces());
  protected readonly areDistricts = computed(() => this.way()?.length === 2);
  protected readonly district = signal<Place | undefined>(undefined);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.loadProvinces();
  }

  override onBack(): void {
    const way = this.way();
    // Goes up one level at a time: two steps become one, then an empty way that still lists the
    // provinces, and then undefined, which closes the list.
    if (way) this.show(way.length ? way.slice(0, -1) : undefined);
    else if (this.isCreateHome()) this.handBack();
    else super.onBack();
  }

  protected loadProvinces(): void {
    this.provinces.set(undefined);
    // A failed download arrives as an empty list and not as an error, so provinces doesn't stay
    // undefined after it.
    this.visit.add(this.areaCodes.load().subscribe((found) => this.provinces.set(found)));
  }

  protected onPick(place: Place): void {
    const way = [...(this.way() ?? []), place];
    const isDistrict = this.areDistricts();
    // A province has no code and so can't be the final pick, even with no parts. A city without
    // districts can: it falls through with a way of two places.
    if (!isDistrict && (way.length === 1 || place.parts.length)) return this.show(way);
    if (isDistrict && this.discover.showOfflineMessage()) return;
    this.district.set(isDistrict ? place : undefined);
    // Read before the pick overwrites it, as save needs it to undo a failed write.
    const before = this.userLocation();
    this.userLocation.set(placeText(way));
    this.show(undefined);
    if (!this.isCreateHome()) void this.save(place.code, before);
    else this.handBack({ areaCode: place.code, homeLocation: this.userLocation() });
  }

  protected show(way: Place[] | undefined): void {
    this.way.set(way);
    void this.content().scrollToTop();
  }

  private handBack(picked = {}): void {
    // After a plain step back picked is empty, so the create page gets no areaCode or homeLocation
    // at all, rather than blank ones.
    this.navigator.navigateBack('/manage/create_home', { homeName: this.homeName(), ...picked });
  }

  private async save(areaCode: string, before: string): Promise<void> {
    const { home, homes, toast, visit, writes } = this;
    // Only the area code is replaced; the id and name are those of the record that the callback is
    // given.
    const change = (fresh: { id: string; name: string }) => ({ ...fresh, areaCode });
    const notice = this.texts.get('wait.save');
    const homeId = home.getHomeId() ?? '';
    if (await writes.change(visit, homes.places, homeId, change, { notice })) {
      toast.showSuccessMessageToast('set');
    } else {
      this.userLocation.set(before);
      this.district.set(undefined);
    }
  }
}
