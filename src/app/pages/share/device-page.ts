import { Directive, type Signal, computed, inject, input } from '@angular/core';
import { DeviceReach } from '../../service/helper/device-reach';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import type { DevicePayload, DeviceRecord } from '../../service/model/device';
import { VisitedPage } from './visited-page';

/** What panels and settings pages have in common: a device of the address, and a visit that ends. */
@Directive()
export abstract class DevicePage<
  Payload extends DevicePayload = DevicePayload,
> extends VisitedPage {
  protected readonly discover = inject(DiscoverHelperService);
  protected readonly uiData = inject(UIDataService);
  protected readonly home = inject(HomeService);
  protected readonly reach = inject(DeviceReach);
  protected readonly knowledge = inject(HomeKnowledge);

  readonly deviceId = input('');

  /** As it is now; an empty record when the home doesn't have the device. */
  abstract readonly device: Signal<Readonly<DeviceRecord<Payload>>>;
  /** No command could reach it now, so what was heard of it last may be true no more. */
  readonly isOffline = computed(() => !this.reach.isOnline(this.device()));
  /** The main gateway keeps them, and can only switch what hangs on it. */
  protected readonly canHaveTimers = computed(() => !this.home.getOwnGateway(this.device()));

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(this.knowledge.reloaded.subscribe(() => this.device().id && this.onReload?.()));
  }

  /** The phone may have missed something: reads anew, and quietly, what only this page holds. */
  protected onReload?(): void;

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
