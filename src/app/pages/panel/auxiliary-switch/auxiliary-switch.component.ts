/*
 * Turns the device's payload into what each key works, a channel or a scene, and acts on a press
 * accordingly. deviceInfo is the one source: channelOf narrows it to a channel, and the controls
 * and the status shown are worked out from that, so they follow a new binding by themselves. A
 * press comes in through onToggleStatus, which opens the binding of a free key, sets the control
 * of a channel, or runs a scene. Indexes are zero-based here, while the payload numbers its keys
 * from 1.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { vibrate } from '../../../platform/vibration';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { type Control, switchOf } from '../../../service/cmd/control.service';
import { keyCount } from '../../../service/device/channels';
import type { BoundChannel, BoundScene } from '../../../service/helper/ui-data.service';
import { IntelligentService } from '../../../service/intelligent.service';
import type { ChannelPayload } from '../../../service/model/device';
import { SceneDialogComponent } from '../../../components/scene-dialog/scene-dialog.component';
import { KeyPanel } from '../switch-key/key-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { SwitchKeyComponent } from '../switch-key/switch-key.component';

type Bound = BoundChannel | BoundScene;

const isScene = (bound: Bound): bound is BoundScene => bound.type === 'scene';

/**
 * With no channel, payload or status this is false, not undefined. For status { 2: 1 } it is true
 * with switchIndex 2, but false with none given, as that reads entry 1.
 */
const isOn = ({ payload, switchIndex = 1 }: Partial<BoundChannel> = {}): boolean =>
  (payload as ChannelPayload | undefined)?.status?.[switchIndex] === 1;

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
  private readonly sceneDialog = viewChild.required(SceneDialogComponent);

  /** What each key is bound to. */
  readonly deviceInfo = computed(() => {
    const { type, payload } = this.device();
    return Array.from({ length: keyCount(type) }, (_, index): Bound | undefined => {
      // A scene is looked for first, so a key that carries both a scene and a channel address
      // counts as a scene key.
      const sceneId = payload?.sceneBind?.[index + 1]?.sceneId;
      if (sceneId) return this.uiData.getAuxSceneDeviceInfo(sceneId);
      const id = payload?.[index + 1]?.bindDstAddr;
      return id ? this.uiData.getAuxSwithDeviceInfo(payload, String(id), index) : undefined;
    });
  });

  /** The largest switch has three keys. */
  private readonly switches = [0, 1, 2].map((index) => this.switchOf(index));

  onToggleStatus(bound: Bound | undefined, index: number): void {
    if (!bound) {
      this.openBinding(index + 1);
    } else if (!isScene(bound)) {
      const key = this.switches[index];
      key.set(!key());
    } else if (!this.discover.isDeviceOffline(this.device())) {
      // Channels go through their control, but a scene has none, so the branch has asked by itself
      // whether this switch is offline.
      this.runScene(bound);
    }
  }

  /** Undefined for a scene, which is neither on nor off, and for what nobody can tell now. */
  protected getDeviceStatus(index: number): boolean | undefined {
    const channel = this.channelOf(index);
    return channel && this.reach.isOnline(channel) ? this.switches[index]() : undefined;
  }

  protected roomOf(bound?: Bound): string | undefined {
    return bound && !isScene(bound) ? bound.roomName : undefined;
  }

  private runScene({ id, name, icon }: BoundScene): void {
    // A scene not found by its report id still runs with the name and icon from the binding. The
    // run isn't awaited, so the phone vibrates at once.
    void this.sceneDialog().run(this.intelligent.getSceneByReportId(id) ?? { name, icon });
    vibrate();
  }

  private channelOf(index: number): BoundChannel | undefined {
    const bound = this.deviceInfo()[index];
    return bound && !isScene(bound) ? bound : undefined;
  }

  private switchOf(index: number): Control<boolean> {
    // Each callback looks the channel up when it is called. The three controls are therefore made
    // once, even for a switch with fewer keys, where channelOf just gives undefined.
    return this.control({
      deviceId: () => this.channelOf(index)?.id,
      told: () => isOn(this.channelOf(index)),
      switch: () => {
        const { id = '', switchIndex = 1 } = this.channelOf(index) ?? {};
        return switchOf(id, { status: { [switchIndex]: 1 } });
      },
      send: (on) => {
        // The assertion holds because onToggleStatus sets a control only after it has found a
        // channel for that key. Number(on) sends 1 or 0, and 1 is what isOn compares with.
        const { id, type, switchIndex = 1 } = this.channelOf(index)!;
        return this.api.controlDevicePayload(id, type, { status: { [switchIndex]: Number(on) } });
      },
    });
  }
}
