import { Component, computed, inject } from '@angular/core';
import { Subscription, filter, takeUntil, timer } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { getDeviceDisplayName } from '../../../utils/device-icon-util';
import { ShareModule } from '../../share/share.module';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { LightControlsComponent } from './light-controls.component';
import { LightPanel } from './light-panel';
import { SCENE_SLOTS } from './scene-slots';

/** A light that switches itself on with a scene has done so by then. */
const SELF_MS = 1000;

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
  private switchingOn = Subscription.EMPTY;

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
      // Of a scene that was just saved. All phones of a home hear all answers.
      this.bus.subscribe(
        CmdMgrEvent.DeviceCfgRsp,
        ({ data: { error, id } }: ReplyEvent<{ error?: number; id?: string }>) => {
          if (error && id === this.deviceId()) this.toast.showErrorToast(error);
        },
      ),
    );
  }

  override onToggleStatus(): void {
    this.switchingOn.unsubscribe();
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
      () => this.expectLight(),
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

  /**
   * Not every light switches itself on with a scene. This outlives the panel: who chose a scene wants light.
   * One that was on meanwhile has been switched off by somebody.
   */
  private expectLight(): void {
    this.switchingOn.unsubscribe();
    if (this.isOn()) return;
    const chosenAt = Date.now();
    const wasOn = this.reports.pipe(filter(() => this.isOn()));
    this.switchingOn = timer(SELF_MS)
      .pipe(takeUntil(wasOn))
      // A phone may have slept in between.
      .subscribe(() => Date.now() - chosenAt < 2 * SELF_MS && this.isOn.set(true));
  }
}
