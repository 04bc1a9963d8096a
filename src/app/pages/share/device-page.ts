import { Directive, type Signal, computed, inject, input } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import type { DevicePayload, DeviceRecord } from '../../service/model/device';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { Visit } from '../../utils/visit';

/** What panels and settings pages have in common: a device of the address, and a visit that ends. */
@Directive()
export abstract class DevicePage<Payload extends DevicePayload = DevicePayload>
  implements ViewWillEnter, ViewWillLeave
{
  protected readonly navigator = inject(NavigatorService);
  protected readonly discover = inject(DiscoverHelperService);
  protected readonly uiData = inject(UIDataService);
  protected readonly home = inject(HomeService);

  /** Ends when the page is left, also for a page that opens over it. */
  protected visit = new Visit();

  readonly deviceId = input('');

  /** As it is now; an empty record when the home doesn't have the device. */
  abstract readonly device: Signal<Readonly<DeviceRecord<Payload>>>;
  readonly isOffline = computed(() => this.device().alive === 0);

  /** Runs each time that the page is shown, also when the user comes back to it. */
  ionViewWillEnter(): void {
    this.visit.unsubscribe();
    this.visit = new Visit();
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onBack(): void {
    this.navigator.pop();
  }

  protected findDevice(id: string): Readonly<DeviceRecord<Payload>> {
    const own = this.uiData.getDeviceParts(id).find((part) => this.isOwnPart(part));
    return (own ?? { id: '', type: '' }) as DeviceRecord<Payload>;
  }

  /** Where several records share an id, the page picks its own; else it is the first. */
  protected isOwnPart(part: Readonly<DeviceRecord>): boolean {
    void part;
    return true;
  }
}
