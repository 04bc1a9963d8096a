import { Component, computed, inject, signal } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { givenNames, keyCount } from '../../../service/device/channels';
import type { ChannelPayload, DeviceRecord } from '../../../service/model/device';
import { isFresh } from '../../../service/model/result';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { KeyPanel } from '../switch-key/key-panel';
import { SwitchKeyComponent } from '../switch-key/switch-key.component';

/** In this time a wall switch has answered. */
const STEP_MS = 2000;

/** Shows which channels of the home's Bluetooth wall switches the keys of a free-location switch work. */
@Component({
  selector: 'app-bleFree-switch',
  templateUrl: './bleFree-switch.component.html',
  styleUrls: ['../switch-key/plate.scss', './bleFree-switch.component.scss'],
  imports: [ShareModule, PanelFrameComponent, SwitchKeyComponent],
})
export class BleFreeSwitchComponent extends KeyPanel {
  private readonly api = inject(CmdApiService);
  private readonly cloud = inject(HttpApiService);
  private readonly toast = inject(CustomToastService);

  /** The bound channels by key number; undefined until the cloud has told. */
  private readonly bindings = signal<
    Readonly<Record<string, readonly { deviceId: string; deviceElement: number }[]>> | undefined
  >(undefined);
  protected readonly isLoaded = computed(() => !!this.bindings());
  private refresh = new Visit();

  readonly title = computed(() => {
    const { name, switchIndex } = this.device();
    return givenNames(this.device()) || (name && `${name}${switchIndex}`);
  });
  /** What each key works; undefined for a free key. */
  readonly deviceInfo = computed(() =>
    Array.from({ length: keyCount(this.device().type) }, (_, index) => {
      const bound = this.bindings()?.[index + 1] ?? [];
      const channels = bound.map(({ deviceId, deviceElement }) =>
        this.uiData.getBleDeviceInfo(deviceId, deviceElement),
      );
      const known = channels.filter((channel) => !!channel);
      return (
        channels[0] && {
          id: channels[0].id,
          icon: known.at(-1)?.icon,
          // The first room stands before the names, in smaller letters.
          room: channels[0].roomName,
          name: known
            .map(({ roomName, name }, at) => (at ? `${roomName} ${name}` : name))
            .join(','),
        }
      );
    }),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    if (!this.device().id) return;
    this.getDeviceInfo();
    this.visit.add(
      this.reports.subscribe((report) => {
        if (this.isRebound(report)) this.getDeviceInfo();
      }),
    );
  }

  protected override onReload(): void {
    this.visit.add(
      this.readBindings().subscribe((reply) => isFresh(reply) && this.bindings.set(reply.body)),
    );
  }

  /** Has the wall switches tell the cloud what they are bound to, one after the other. */
  refreshBindDevice(): void {
    const switches = this.uiData
      .getDevices()
      .filter(({ type }) => type.startsWith('BlemeshSwitch'));
    this.refresh.unsubscribe();
    const refresh = (this.refresh = new Visit());
    this.visit.add(refresh);
    refresh.add(() => this.toast.hideToast());
    const show = (asked: number) =>
      this.toast.showWaitToast(`${asked} / ${switches.length}`, { canLeave: true });
    let step = 0;
    show(step);
    refresh.every(STEP_MS, () => {
      const next = switches[step++];
      if (next) {
        this.api.getBleSwitchBindInfo(
          next.id,
          this.home.multiBlegatewayControl(next.gateway ?? ''),
        );
        show(step);
      } else if (step === switches.length + 1) {
        // The last one has answered, and the cloud gets its time to take that in.
        this.toast.hideToast();
      } else {
        refresh.unsubscribe();
        this.getDeviceInfo();
      }
    });
  }

  /** What a wall switch is bound to doesn't change when it is switched. */
  private isRebound({ id, payload }: DeviceRecord): boolean {
    const isBound = this.deviceInfo().some((key) => key?.id === id);
    return isBound && !(payload as ChannelPayload | undefined)?.status;
  }

  private getDeviceInfo(): void {
    this.visit.add(
      this.toast.waitFor(this.readBindings(), { canLeave: true }).subscribe((answer) => {
        if (answer?.code === 200) this.bindings.set(answer.body);
        else this.toast.showErrorToast(answer?.code ?? 1109);
      }),
    );
  }

  private readBindings() {
    return this.cloud.getBleFreeLocationBindDevices(this.home.getHomeId() ?? '', this.deviceId());
  }
}
