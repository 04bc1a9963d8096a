/*
 * Lets the user pick a province and then one of its cities, and saves the pair as his default
 * location. One page shows three views in turn, chosen by `activityMode`. The province is kept as
 * an index into `citiesData`, from which `onSelectCity` takes both names. A new city is shown at
 * once and taken back if the cloud doesn't accept it.
 */
import { HttpClient } from '@angular/common/http';
import { Component, inject, input, signal } from '@angular/core';
import { catchError, of } from 'rxjs';
import { publicFile } from '../../../../service/api/public-files';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { UserService } from '../../../../service/user.service';
import { type Shaped, list, record, text } from '../../../../utils/shape';
import { ShareModule } from '../../../share/share.module';
import { showFailure } from '../../../share/show-failure';
import { VisitedPage } from '../../../share/visited-page';

const provinces = list(record({ name: text, child: list(record({ name: text })) }));

/** The user's own province and city. They are stored as their places in the list: "4&0". */
@Component({
  selector: 'app-location',
  templateUrl: './location.component.html',
  styleUrl: '../shared/_marks.scss',
  imports: [ShareModule],
})
export class LocationComponent extends VisitedPage {
  private readonly discover = inject(DiscoverHelperService);
  private readonly http = inject(HttpClient);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  readonly location = input('');

  readonly activityMode = signal<'location' | 'provinces' | 'cities'>('location');
  readonly userLocation = signal('');
  readonly citiesData = signal<Shaped<typeof provinces>>([]);
  readonly currentProvinceIndex = signal(0);
  readonly currentCity = signal('');

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.activityMode.set('location');
    // The `location` input goes first; only when it is empty is the stored location asked for.
    this.userLocation.set(this.location() || this.user.userInfo.getDefaultLocation());
    const file = publicFile('cities', this.user.getCurrentLang());
    // A failed request yields an empty list instead of an error, so the subscription below needs
    // no branch for it.
    const cities = this.http.get<unknown>(file).pipe(catchError(() => of([])));
    this.visit.add(cities.subscribe((read) => this.citiesData.set(provinces(read))));
  }

  onSelectProvince(index: number): void {
    this.currentProvinceIndex.set(index);
    this.activityMode.set('cities');
  }

  onSelectCity(index: number): void {
    if (this.discover.showOfflineMessage()) return;
    const { name, child } = this.citiesData()[this.currentProvinceIndex()];
    // Both texts are kept for the way back, as `show` overwrites them before the reply is in.
    const before = [this.userLocation(), this.currentCity()] as const;
    this.show(`${name}·${child[index].name}`, child[index].name);
    this.activityMode.set('location');
    this.toast.showWaitMessageToast('save');
    // Province first, then city: the fifth province and its first city give "4&0". The call isn't
    // added to the visit, unlike the reading of the cities, so the end of the visit doesn't cancel
    // it.
    this.user.setDefaultLocation(`${this.currentProvinceIndex()}&${index}`).subscribe((reply) => {
      // A null reply fails this test too, and restores the former texts.
      if (reply?.code === 200) return this.toast.showSuccessMessageToast('set');
      this.show(...before);
      showFailure(this.toast, reply);
    });
  }

  private show(location: string, city: string): void {
    this.userLocation.set(location);
    this.currentCity.set(city);
  }

  override onBack(): void {
    // Goes back one view at a time, from cities to provinces to location. Only from there is the
    // step left to the base class.
    if (this.activityMode() === 'location') super.onBack();
    else this.activityMode.set(this.activityMode() === 'cities' ? 'provinces' : 'location');
  }
}
