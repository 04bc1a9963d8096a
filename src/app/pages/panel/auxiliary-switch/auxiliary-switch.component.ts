import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { Subscription } from 'rxjs';
import { vibrate } from '../../../platform/vibration';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { keyCount } from '../../../service/device/channels';
import type { BoundChannel, BoundScene } from '../../../service/helper/ui-data.service';
import { IntelligentService } from '../../../service/intelligent.service';
import type { ChannelPayload, DeviceRecord } from '../../../service/model/device';
import { SceneDialogComponent } from '../../../components/scene-dialog/scene-dialog.component';
import { KeyPanel } from '../switch-key/key-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { SwitchKeyComponent } from '../switch-key/switch-key.component';

type Bound = BoundChannel | BoundScene;

/** How long a key shows what was asked for while the device says nothing. */
const PATIENCE_MS = 5000;

const isScene = (bound: Bound): bound is BoundScene => bound.type === 'scene';

const isOn = ({ payload, switchIndex = 1 }: BoundChannel): boolean =>
  Number((payload as ChannelPayload | undefined)?.status?.[switchIndex]) === 1;

const channelOf = ({ id, switchIndex }: BoundChannel): string => `${id}/${switchIndex}`;

/** The keys of an auxiliary switch do here what they do on the wall: switch a channel, or run a scene. */
@Component({
  selector: 'app-auxiliary-switch',
  templateUrl: './auxiliary-switch.component.html',
  styleUrl: '../switch-key/plate.scss',
  styles: 'section { margin-top: 6vh; }',
  imports: [PanelFrameComponent, SceneDialogComponent, SwitchKeyComponent],
})
export class AuxiliarySwitchComponent extends KeyPanel {
  private readonly api = inject(CmdApiService);
  private readonly intelligent = inject(IntelligentService);
  private readonly toast = inject(CustomToastService);
  private readonly sceneDialog = viewChild.required(SceneDialogComponent);

  /** What the finger has set, by channel, until the device has said so itself. */
  private readonly asked = signal<Readonly<Record<string, boolean>>>({});
  private patience = Subscription.EMPTY;

  /** What each key is bound to. */
  readonly deviceInfo = computed(() => {
    const { type, payload } = this.device();
    return Array.from({ length: keyCount(type) }, (_, index): Bound | undefined => {
      const sceneId = payload?.sceneBind?.[index + 1]?.sceneId;
      if (sceneId) return this.uiData.getAuxSceneDeviceInfo(sceneId);
      const id = payload?.[index + 1]?.bindDstAddr;
      return id ? this.uiData.getAuxSwithDeviceInfo(payload, id, index) : undefined;
    });
  });

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.asked.set({});
  }

  onToggleStatus(bound: Bound | undefined, index: number): void {
    if (!bound) {
      this.openBinding(index + 1);
    } else if (!this.discover.isDeviceOffline(this.device())) {
      if (isScene(bound)) this.runScene(bound);
      else this.switchChannel(bound);
    }
  }

  /** Undefined for a scene, which is neither on nor off. */
  protected getDeviceStatus(bound?: Bound): boolean | undefined {
    if (!bound || isScene(bound)) return undefined;
    return this.asked()[channelOf(bound)] ?? isOn(bound);
  }

  protected roomOf(bound?: Bound): string | undefined {
    return bound && !isScene(bound) ? bound.roomName : undefined;
  }

  protected override load(): void {
    super.load();
    const asked = { ...this.asked() };
    for (const bound of this.deviceInfo()) {
      if (bound && !isScene(bound) && asked[channelOf(bound)] === isOn(bound)) {
        delete asked[channelOf(bound)];
      }
    }
    this.asked.set(asked);
  }

  protected override follows(report: DeviceRecord): boolean {
    return super.follows(report) || this.deviceInfo().some((bound) => bound?.id === report.id);
  }

  private runScene({ id, name, icon }: BoundScene): void {
    void this.sceneDialog().run(this.intelligent.getSceneByReportId(id) ?? { name, icon });
    vibrate();
  }

  private switchChannel(bound: BoundChannel): void {
    const { id, type, switchIndex = 1 } = bound;
    const on = !this.getDeviceStatus(bound);
    const status = { [switchIndex]: Number(on) };
    if (!this.api.controlDevicePayload(id, type, { status })) {
      this.toast.showErrorToast(2014);
      return;
    }
    this.asked.update((asked) => ({ ...asked, [channelOf(bound)]: on }));
    this.patience.unsubscribe();
    this.patience = this.visit.after(PATIENCE_MS, () => this.asked.set({}));
  }
}
