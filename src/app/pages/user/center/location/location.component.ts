import { HttpClient } from '@angular/common/http';
import { Component, inject, input } from '@angular/core';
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

  activityMode: 'location' | 'provinces' | 'cities' = 'location';
  userLocation = '';
  citiesData: Shaped<typeof provinces> = [];
  currentProvinceIndex = 0;
  currentCity = '';

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.activityMode = 'location';
    this.userLocation = this.location() || this.user.userInfo.getDefaultLocation();
    const file = publicFile('cities', this.user.getCurrentLang());
    const cities = this.http.get<unknown>(file).pipe(catchError(() => of([])));
    this.visit.add(cities.subscribe((read) => (this.citiesData = provinces(read))));
  }

  onSelectProvince(index: number): void {
    this.currentProvinceIndex = index;
    this.activityMode = 'cities';
  }

  onSelectCity(index: number): void {
    if (this.discover.showOfflineMessage()) return;
    const { name, child } = this.citiesData[this.currentProvinceIndex];
    const { userLocation, currentCity } = this;
    this.currentCity = child[index].name;
    this.userLocation = `${name}·${this.currentCity}`;
    this.activityMode = 'location';
    this.toast.showWaitMessageToast('save');
    this.user.setDefaultLocation(`${this.currentProvinceIndex}&${index}`).subscribe((reply) => {
      if (reply?.code === 200) return this.toast.showSuccessMessageToast('set');
      Object.assign(this, { userLocation, currentCity });
      showFailure(this.toast, reply);
    });
  }

  override onBack(): void {
    if (this.activityMode === 'location') super.onBack();
    else this.activityMode = this.activityMode === 'cities' ? 'provinces' : 'location';
  }
}
