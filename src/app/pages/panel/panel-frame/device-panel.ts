import { Directive, type OnInit, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { Subscription, filter, map } from 'rxjs';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { MessageService } from '../../../service/helper/message.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import type { DevicePayload, DeviceRecord } from '../../../service/model/device';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { getSafeParam } from '../../../utils/safe-param';
import { Visit } from '../../../utils/visit';

/** The device as a panel has it, with the channel that the panel is open for. */
export type PanelDevice<Payload extends DevicePayload = DevicePayload> = Readonly<
  DeviceRecord<Payload>
> & { readonly switchIndex: number };

/**
 * What the panels of all devices do alike: they open for a device of the address, follow what the home
 * hears of it, and offer to join it again when it is offline. A panel extends this class, and its
 * template stands in `<app-panel-frame [panel]="this">`; docs/panels.md shows one.
 */
@Directive()
export abstract class DevicePanel<Payload extends DevicePayload = DevicePayload>
  implements OnInit, ViewWillEnter, ViewDidEnter, ViewWillLeave
{
  protected readonly route = inject(ActivatedRoute);
  protected readonly navigator = inject(NavigatorService);
  protected readonly discover = inject(DiscoverHelperService);
  protected readonly uiData = inject(UIDataService);
  protected readonly home = inject(HomeService);
  /** What the home hears of all its devices. */
  protected readonly reports = inject(MessageService)
    .getMessage()
    .pipe(
      filter(({ action }) => action === 'update_device'),
      map(({ device }) => device),
      filter((device) => !!device),
    );

  /** Ends when the panel is left, also for a page that opens over it. */
  protected visit = new Visit();
  private held = Subscription.EMPTY;

  readonly deviceId = signal('');
  /** The channel, from 1. */
  readonly switchIndex = signal(1);
  readonly roomId = signal<string | undefined>(undefined);
  /** Whether the star and the menu are there. */
  readonly showSetting = signal(true);
  /** An empty record when the home doesn't have the device. */
  readonly device = signal<PanelDevice<Payload>>({ id: '', type: '', switchIndex: 1 });
  readonly isOffline = computed(() => this.device().alive === 0);

  /** The panel slides in as it is, and doesn't light up on its way. */
  ngOnInit(): void {
    this.open();
  }

  /** Runs each time that the panel is shown, also when the user comes back from its settings. */
  ionViewWillEnter(): void {
    this.visit.unsubscribe();
    this.visit = new Visit();
    this.showSetting.set(this.canShowSetting());
    this.open();
    this.visit.add(
      this.reports.subscribe((report) => {
        if (this.follows(report)) this.load();
      }),
    );
  }

  ionViewDidEnter(): void {
    if (!this.canRejoin()) return;
    const engMode = getSafeParam(this.route, 'engMode') === 'true';
    this.discover.showDeviceOfflineAlert(
      this.device(),
      this.deviceId(),
      this.roomId() ?? '',
      engMode,
    );
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onBack(): void {
    this.navigator.pop();
  }

  private open(): void {
    this.deviceId.set(getSafeParam(this.route, 'deviceId', ''));
    this.switchIndex.set(getSafeParam(this.route, 'switchIndex', 1, true));
    this.roomId.set(this.uiData.getDeviceRoomId(this.deviceId()));
    this.load();
  }

  /** Takes over what the home knows of the device. */
  protected load(): void {
    const device = this.findDevice() ?? { id: '', type: '' };
    this.device.set({ ...device, switchIndex: this.switchIndex() });
  }

  /** Where several records share an id, the panel picks its own. */
  protected findDevice(): Readonly<DeviceRecord<Payload>> | undefined {
    const id = this.deviceId();
    return this.uiData.getDevices().find((device) => device.id === id) as
      Readonly<DeviceRecord<Payload>> | undefined;
  }

  /** Whether the panel takes over what the home has just heard. */
  protected follows(report: DeviceRecord): boolean {
    return report.id === this.deviceId() && this.held.closed;
  }

  /**
   * Keeps what the finger has set: reports are let pass for this long, since the device may have sent
   * them before it heard of the command.
   */
  protected hold(ms: number): void {
    this.release();
    const held = this.visit.after(ms, () => held.unsubscribe());
    this.held = held;
  }

  protected release(): void {
    this.held.unsubscribe();
  }

  /** Whether to offer to join the device again when it is offline. */
  protected canRejoin(): boolean {
    return true;
  }

  /** Someone who came by a link finds only the device; the next panel has everything again. */
  private canShowSetting(): boolean {
    if (this.home.fromQuickStart) {
      this.home.fromQuickStart = false;
      return false;
    }
    return !this.discover.isOffline() || !this.uiData.isNormalMode();
  }
}
