import { Injectable, inject } from '@angular/core';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { type Describe, type Description, DevicePlaces } from '../../../service/home/device-places';
import { InfraredService } from '../../../service/infrared.service';
import type { DeviceRecord } from '../../../service/model/device';
import { GatewayDescriptions } from './gateway-descriptions';
import { ShownDevice } from './shown-device';

/** How a change ends. */
export interface Outcomes {
  /** For one that is made in the background: no notice is shown, and this runs in any case, with the failure. */
  tell?(failure?: TextCode): void;
  // These don't run once the page was left.
  done?(): void;
  /** Runs after the user has been told. */
  failed?(): void;
}

/** The page's device as the cloud describes it, or an installer's gateway. */
@Injectable()
export class Descriptions {
  private readonly gateway = inject(GatewayDescriptions);
  private readonly infrared = inject(InfraredService);
  private readonly places = inject(DevicePlaces);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);

  save(change: (now: DeviceRecord) => Description, outcomes: Outcomes): void {
    if (this.shown.isNormalMode()) this.saveInCloud(this.shown.device().id, change, outcomes);
    else this.gateway.save(change, outcomes);
  }

  /** @param id the page's device, or the hub of the page's remote */
  saveInCloud(id: string, change: Describe, outcomes: Outcomes): void {
    const end = this.begin(outcomes);
    void this.places.describe(id, change).then(end);
  }

  /** Puts the page's device into the room; one that is in none yet takes this description along. */
  move(target: string, described: Description): void {
    if (!this.shown.isNormalMode()) return void this.gateway.move(target);
    const end = this.begin({});
    const device = this.shown.device();
    void this.places.move(device, target, described).then(async (failure) => {
      if (!failure) await this.infrared.followHub(device.id);
      end(failure);
    });
  }

  /** Puts up the waiting notice. What it returns ends it, with the failure if there was one. */
  private begin({ tell, done, failed }: Outcomes): (failure?: TextCode) => void {
    if (tell) return tell;
    const end = this.shown.startWait();
    return (failure) =>
      end(() => {
        if (failure === undefined) return done?.();
        this.toast.showErrorToast(failure);
        failed?.();
      });
  }
}
