import { Component, computed, inject } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { getDeviceDisplayName } from '../../../utils/device-icon-util';
import { ShareModule } from '../../share/share.module';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { LightControlsComponent } from './light-controls.component';
import { FADE_MS, LightPanel } from './light-panel';
import { SCENE_SLOTS } from './scene-slots';

/** A light, one channel of a dimmer, or a group of lights. */
@Component({
  selector: 'app-light',
  templateUrl: './light.component.html',
  styleUrl: './light.component.scss',
  imports: [ShareModule, PanelFrameComponent, LightControlsComponent],
})
export class LightComponent extends LightPanel {
  private readonly bus = inject(EventBusService);
  private readonly toast = inject(CustomToastService);
  protected override readonly holdMs = FADE_MS;
  private switchOn?: ReturnType<typeof setTimeout>;

  readonly deviceName = computed(() => getDeviceDisplayName(this.device(), this.switchIndex() - 1));
  readonly scenes = computed(() => {
    const own = this.device().payload?.lightScene?.[this.switchIndex()];
    return SCENE_SLOTS.map(({ isBuiltIn, ...scene }) => {
      const { name, temp, level } = own?.[scene.index] ?? {};
      const isSet = isBuiltIn || !!own?.[scene.index];
      const hasValues = temp !== undefined || level !== undefined;
      return { ...scene, isSet, hasValues, name, temp: temp || 1, level: level || 1 };
    });
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(
      this.bus.subscribe(CmdMgrEvent.DeviceCfgRsp, ({ data }: ReplyEvent) => {
        const error = data['error'] as number | undefined;
        if (error) this.toast.showErrorToast(error);
      }),
    );
  }

  override onToggleStatus(): void {
    clearTimeout(this.switchOn);
    super.onToggleStatus();
  }

  onSelectMode({ index, isSet }: { index: number; isSet: boolean }): void {
    if (!isSet) {
      this.openScene(index, 'save');
      return;
    }
    this.release();
    this.command(
      () => this.sendToChannel('lightScene', index),
      () => {
        // Not every light switches itself on with a scene. This outlives the panel: who chose a scene wants light.
        clearTimeout(this.switchOn);
        this.switchOn = setTimeout(() => this.turnLightOnIfNeeded(), 1000);
      },
    );
  }

  openScene(index: number, type: 'save' | 'edit'): void {
    this.navigator.navigateForward('/manage/light-scene-setting', {
      id: this.deviceId(),
      switchIndex: this.switchIndex(),
      index,
      type,
    });
  }

  private turnLightOnIfNeeded(): void {
    if (!this.isOn()) this.isOn.set(true);
  }
}
