/*
 * Offers the kinds of things that can be added as cards, and opens the page of the tapped one with
 * the room id. The cards are constants that choose() compares by identity, so the list must hold
 * these very objects and not copies. Installers don't get the infrared card, and others are
 * refused it unless the app state's netModel is 'mqtt'.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { AddingService } from '../../../service/adding/adding.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

const SMART = {
  picture: 'Switch_2gang',
  title: 'device.normal',
  description: 'device.description',
  page: '/device/type',
};
const INFRARED = {
  picture: 'IRControl',
  title: 'device.infrared',
  description: 'device.infrared_description',
  page: '/device/infrared',
};
const LOCK = {
  picture: 'Lock',
  title: 'device_type.Lock',
  description: 'device.smart_lock_description',
  page: '/device/type-lock',
};
type Kind = typeof SMART;

/** What kind of thing is to be added. */
@Component({
  selector: 'app-device',
  templateUrl: './device.page.html',
  styleUrl: './device.page.scss',
  imports: [ShareModule],
})
export class DevicePage extends VisitedPage {
  private readonly adding = inject(AddingService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly uiData = inject(UIDataService);
  private readonly toast = inject(CustomToastService);

  readonly roomId = input<string>();

  protected readonly activeCard = signal<Kind | undefined>(undefined);
  protected readonly kinds = computed(() =>
    this.uiData.isInstaller() ? [SMART, LOCK] : [SMART, INFRARED, LOCK],
  );

  /**
   * Leaving is left to the adding service, which gets the room id.
   */
  override onBack(): void {
    this.adding.leave(this.roomId());
  }

  protected choose(kind: Kind): void {
    // Checked before the card is marked, so a refused tap leaves activeCard as it was.
    if (kind === INFRARED && this.discover.getAppState().netModel !== 'mqtt') {
      return this.toast.showErrorToast('forbidden_in_lan');
    }
    this.activeCard.set(kind);
    // Only the lock card settles a type here; for the others the parameter is undefined.
    const type = kind === LOCK ? 'lock' : undefined;
    this.navigator.navigateForward(kind.page, { roomId: this.roomId(), type });
  }
}
