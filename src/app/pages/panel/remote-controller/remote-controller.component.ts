/*
 * On each entry the panel subscribes to the keys bound to its device, and a computed list joins
 * them with their scenes. Tapping a key that has a scene runs it through the scene dialog and
 * vibrates. Tapping one without a scene offers the way to the detail page instead, if the device
 * may be edited.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { merge } from 'rxjs';
import { vibrate } from '../../../platform/vibration';
import { CustomToastService } from '../../../service/custom-toast.service';
import { SceneDialogComponent } from '../../../components/scene-dialog/scene-dialog.component';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { SceneKeyFaceComponent } from '../../../components/scene-keys/scene-key-face.component';
import {
  type BoundKey,
  type SceneKey,
  SceneKeysService,
} from '../../../components/scene-keys/scene-keys.service';

/** Runs the scenes that the keys of a scene switch, a scene controller or a dimmer run. */
@Component({
  selector: 'app-remote-controller',
  templateUrl: './remote-controller.component.html',
  imports: [PanelFrameComponent, SceneDialogComponent, SceneKeyFaceComponent],
})
export class RemoteControllerComponent extends DevicePanel {
  private readonly sceneKeys = inject(SceneKeysService);
  private readonly toast = inject(CustomToastService);
  private readonly sceneDialog = viewChild.required(SceneDialogComponent);

  private readonly bound = signal<readonly BoundKey[]>([]);
  readonly sceneList = computed(() => this.sceneKeys.withScenes(this.bound()));
  /** Marks the scene keys of a dimmer, which has a panel of its own. */
  readonly virtual_type = input<string>();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const device = this.device();
    // A device without an id has no keys to ask for, so nothing is subscribed on this entry.
    if (!device.id) return;
    // Both are subscribed at once, so news that comes while the keys still load is not missed.
    // Whichever emits last replaces the whole list.
    const keys = merge(this.sceneKeys.load(device), this.sceneKeys.news(device));
    this.visit.add(keys.subscribe((bound) => this.bound.set(bound)));
  }

  onScene({ scene }: SceneKey): void {
    // This comes before the offline check, so for a key without a scene canDeviceEdit alone
    // decides whether the prompt appears.
    if (!scene) {
      if (this.discover.canDeviceEdit(this.device())) this.onShowPrompt();
      return;
    }
    if (this.discover.isDeviceOffline(this.device())) return;
    void this.sceneDialog().run(scene);
    vibrate();
  }

  private onShowPrompt(): void {
    this.toast.showAlertDialog(
      '',
      'alert.no_scene',
      { text: 'alert.ok', handler: () => this.openDetail() },
      { text: 'alert.cancel' },
    );
  }

  private openDetail(): void {
    // The flag is true for this one virtual type alone, and false when the input is not set.
    this.navigator.open('/manage/equip/detail', {
      id: this.deviceId(),
      from: this.from(),
      dimmerScenePanel: this.virtual_type() === 'Dimmer_Switch_Scene_1gang',
    });
  }
}
