import {
  Directive,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  numberAttribute,
  signal,
  untracked,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { defer, filter, map, pairwise, startWith } from 'rxjs';
import {
  type Control,
  type ControlOptions,
  ControlService,
} from '../../../service/cmd/control.service';
import { MessageService } from '../../../service/helper/message.service';
import type { DevicePayload, DeviceRecord } from '../../../service/model/device';
import { DevicePage } from '../../share/device-page';

/** The device as a panel has it, with the channel that the panel is open for. */
export type PanelDevice<Payload extends DevicePayload = DevicePayload> = Readonly<
  DeviceRecord<Payload>
> & { readonly switchIndex: number };

/**
 * What the panels of all devices do alike: they open for a device of the address, show what the home
 * has of it, let the finger set its values, and offer to join it again when it is offline. A panel
 * extends this class, and its template stands in `<app-panel-frame [panel]="this">`; docs/panels.md shows one.
 */
@Directive()
export abstract class DevicePanel<Payload extends DevicePayload = DevicePayload>
  extends DevicePage<Payload>
  implements ViewDidEnter
{
  /** What the home hears of all its devices, for what must be done once. What is shown is derived instead. */
  protected readonly reports = inject(MessageService)
    .getMessage()
    .pipe(
      filter(({ action }) => action === 'update_device'),
      map(({ device }) => device),
      filter((device) => !!device),
    );

  /** The device can be reached again: a notice that it can't be is out of date. */
  protected readonly returns = defer(() =>
    this.reports.pipe(
      map(() => this.isOffline()),
      startWith(this.isOffline()),
      pairwise(),
      filter(([wasOffline, isOffline]) => wasOffline && !isOffline),
    ),
  );

  private readonly controlService = inject(ControlService);
  private readonly controls: Pick<Control<unknown>, 'hold' | 'isQueued'>[] = [];

  /** The channel, from 1. */
  readonly switchIndex = input(1, { transform: numberAttribute });
  /** "welcome" when a link or a notice has opened the panel. */
  readonly from = input<string>();
  readonly engMode = input(false, { transform: booleanAttribute });

  readonly roomId = computed(() => this.uiData.getDeviceRoomId(this.deviceId()));
  private readonly visits = signal(0);
  /** Someone who comes by a link finds only the device, until he is back from another page. */
  private readonly isBare = computed(() => this.from() === 'welcome' && this.visits() < 2);
  /** Whether the star and the menu are there. */
  readonly showSetting = computed(
    () => !this.isBare() && (!this.discover.isOffline() || !this.uiData.isNormalMode()),
  );
  readonly device = computed<PanelDevice<Payload>>(() => ({
    ...this.findDevice(this.deviceId()),
    switchIndex: this.switchIndex(),
  }));

  /** What was set last hasn't left yet: the road to the home is being opened. */
  readonly isQueued = () => this.controls.some((control) => control.isQueued());

  constructor() {
    super();
    // A home that was loaded anew is no echo of an earlier tap.
    effect(() => {
      this.home.getMakeUp();
      untracked(() => this.release());
    });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visits.update((count) => count + 1);
    this.visit.add(() => this.release());
  }

  ionViewDidEnter(): void {
    if (!this.canRejoin()) return;
    this.discover.showDeviceOfflineAlert(
      this.device(),
      this.deviceId(),
      this.roomId() ?? '',
      this.engMode(),
    );
  }

  /** A value that the finger sets. Unless the options differ: the device's own, set while it can be reached. */
  protected control<T>(
    options: Omit<ControlOptions<T>, 'deviceId'> & Partial<ControlOptions<T>>,
  ): Control<T> {
    const control = this.controlService.create({
      deviceId: this.deviceId,
      allowed: () => !this.discover.isDeviceOffline(this.device()),
      ...options,
    });
    this.controls.push(control);
    return control;
  }

  /** Sends a command that sets no value on the screen; `left` runs when it has gone out. Else the user hears why. */
  protected command(send: () => boolean, left?: () => void): void {
    if (this.discover.isDeviceOffline(this.device())) return;
    this.controlService.send({ control: this.deviceId(), send, left });
  }

  /** Has the device measure anew. One that is taken for offline is asked all the same: its answer shows that it is back. */
  protected measureAnew(query: () => boolean, left?: () => void): void {
    if (this.discover.isDeviceOffline(this.device())) query();
    else this.controlService.send({ control: this.deviceId(), send: query, left });
  }

  /** The controls keep what they show for this long: the device may still tell of its last change. */
  protected hold(ms: number): void {
    for (const control of this.controls) control.hold(ms);
  }

  protected release(): void {
    this.hold(0);
  }

  /** Whether to offer to join the device again when it is offline. */
  protected canRejoin(): boolean {
    return true;
  }
}
