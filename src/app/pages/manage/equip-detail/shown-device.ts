import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { ControlService } from '../../../service/cmd/control.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isPanelGateway } from '../../../service/device/type-lists';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { Ownership } from '../../../service/home/ownership';
import type { DeviceRecord } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { Visit } from '../../../utils/visit';

/** Ends the waiting notice, and then tells the outcome. Does nothing once the page was left. */
export type EndWait = (tell?: () => void) => void;

const NO_DEVICE: Readonly<DeviceRecord> = { id: '', type: '' };

/** What all topics of the detail page share: its device, its visit, and who may change what. */
@Injectable()
export class ShownDevice {
  private readonly controls = inject(ControlService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly ownership = inject(Ownership);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** For a command whose effect shows in the home. */
  readonly look = inject(GlobalUpdateService).lookAtHome;

  /** What the address names. The type tells the parts of a split thermostat apart. */
  readonly asked = signal({ id: '', type: '' });
  /** Ends when the page is left, also for a page that opens over it. */
  visit = new Visit();

  private readonly last = signal<{ device: DeviceRecord; roomId?: string } | undefined>(undefined);
  private readonly found = computed(() => {
    const { id, type } = this.asked();
    const parts = this.uiData.getDeviceParts(id);
    const device = type ? parts.find((part) => part.type === type) : this.uiData.getDeviceById(id);
    // The lights of a touch panel have no settings but the panel's.
    return device && (parts.find((part) => isPanelGateway(part.type)) ?? device);
  });

  /** The live record; an empty one when the home doesn't have the device. */
  readonly device = computed(() => this.found() ?? this.last()?.device ?? NO_DEVICE);
  readonly roomId = computed(
    () => this.last()?.roomId ?? this.uiData.getDeviceRoomId(this.asked().id),
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => this.visit.unsubscribe());
  }

  get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  onEnter(): void {
    this.visit.unsubscribe();
    this.visit = new Visit();
    this.keepShown(false);
  }

  isNormalMode(): boolean {
    return this.uiData.isNormalMode();
  }

  /** A device that is being deleted stays on the screen until the page has gone. */
  keepShown(isKept: boolean): void {
    this.last.set(isKept ? { device: this.device(), roomId: this.roomId() } : undefined);
  }

  // Each of the three gates has told the user why, when it answers false.

  canDeviceEdit(): boolean {
    return this.discover.canDeviceEdit(this.found());
  }

  canHomeEdit(): boolean {
    return this.discover.canEdit();
  }

  validateNormalModeCanEdit(): boolean {
    return !this.isNormalMode() || (this.isOwner() && this.discover.canHomeEdit());
  }

  isOwner(): boolean {
    return this.ownership.isOwner();
  }

  /** Puts up the waiting notice, which goes when the page is left; the work behind it goes on. */
  startWait(text?: string, canLeave?: boolean): EndWait {
    const notice = this.toast.waitDuring(this.visit, {
      message: text && this.texts.get(text),
      canLeave,
    });
    return (tell) => {
      if (notice.closed) return;
      notice.unsubscribe();
      tell?.();
    };
  }

  /** For a command that nobody waits for: the user hears when it didn't even leave. */
  send(send: () => boolean): void {
    this.controls.send({ control: this.device().id, send });
  }
}
