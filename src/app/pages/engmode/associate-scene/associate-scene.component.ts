import { Component, computed, inject } from '@angular/core';
import { SceneKeyFaceComponent } from '../../../components/scene-keys/scene-key-face.component';
import { isCombinedThermostat } from '../../../service/engmode/template-devices';
import { GridSelectDialogService } from '../../../service/grid-select-dialog.service';
import { isFresh } from '../../../service/model/result';
import type { TemplateContent, TemplateDevice } from '../../../service/model/template';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { sceneTone } from '../../scene/scene-tone';
import { ShareModule } from '../../share/share.module';
import {
  isScenePanel,
  keysOf,
  sceneOfKey,
  withBoundScenes,
  withKeys,
} from '../wizard/key-bindings';
import { FREE_KEYS, changeDevices, devicesOf } from '../wizard/rooms';
import { WizardStep } from '../wizard/wizard-step';

const PER_FRAME = 4;

/** Step 5: the scenes that the keys of the scene panels run. "Done" brings the template to the cloud. */
@Component({
  selector: 'app-associate-scene',
  templateUrl: './associate-scene.component.html',
  styleUrl: './associate-scene.component.scss',
  imports: [ShareModule, SceneKeyFaceComponent],
  providers: [GridSelectDialogService],
})
export class AssociateSceneComponent extends WizardStep {
  private readonly dialog = inject(GridSelectDialogService);

  protected readonly path = 'associate-scene';
  private readonly panels = computed(() => devicesOf(this.rooms()).filter(isScenePanel));
  private readonly drawn = frameByFrame(() => this.panels().length, PER_FRAME);
  protected readonly faces = computed(() =>
    this.panels()
      .slice(0, this.drawn())
      .map((panel) => ({
        panel,
        keys: keysOf(panel).map((element) => ({ element, scene: this.sceneOf(panel, element) })),
        marked: FREE_KEYS.filter((key) => panel.wantDelete?.[key - 1]),
      })),
  );
  private isSaving = false;

  onBack(): void {
    if (!this.isSaving) this.goBack('/engmode/add-scene');
  }

  protected enter(): void {
    this.setRooms(withBoundScenes(this.rooms(), this.engmode.toInstallScenes));
  }

  /** A bound key is marked by the first tap, and freed by the second. */
  protected onKey(panel: TemplateDevice, key: number): void {
    const { wantDelete = [] } = panel;
    if (!this.sceneOf(panel, key)) void this.chooseScene(panel, key);
    else if (wantDelete[key - 1]) this.put(withKeys(panel, this.engmode.toInstallScenes, { key }));
    else
      this.put({
        ...panel,
        wantDelete: FREE_KEYS.map((each) => each === key || !!wantDelete[each - 1]),
      });
  }

  protected async complete(): Promise<void> {
    const { engmode, visit } = this;
    if (this.isSaving) return;
    this.store();
    const failure = engmode.getOnUpload() ? 'config' : 'upload';
    this.isSaving = true;
    this.toast.showWaitToast();
    const waiting = () => this.toast.hideToast();
    visit.add(waiting);
    const isSaved = isFresh(await this.upload());
    this.isSaving = false;
    visit.remove(waiting);
    // Also when a notice has led away meanwhile: taken up again, the draft would be saved twice.
    if (isSaved) engmode.clearTmpData();
    if (visit.closed) return;
    if (!isSaved) return this.refuse(failure);
    this.toast.hideToast();
    engmode.clearInEngmode();
    engmode.setOnUpload(false);
    engmode.setTemId(null);
    this.navigator.navigateBack('/engmode');
  }

  private upload() {
    const { engmode } = this;
    const [id, name] = [engmode.getTemId(), engmode.newTemplateName];
    if (engmode.getOnUpload()) return id ? engmode.configTpl(id, name, this.content()) : null;
    return name ? engmode.uploadTpl(name, this.content()) : null;
  }

  private content(): TemplateContent {
    const { engmode } = this;
    const others = devicesOf(this.rooms())
      .filter((device) => !isScenePanel(device))
      .map((device) =>
        isCombinedThermostat(device.realType)
          ? { ...device, name: `${device.roomName}${device.defaultTypeName ?? ''}` }
          : device,
      );
    return engmode.reconfigStoreTplData({
      rooms: engmode.toInstallRooms,
      devices: [...this.panels(), ...others],
      gateways: engmode.toInstallGateWays,
      scenes: engmode.toInstallScenes,
      automation: engmode.toInstallAutoList,
      constructedRooms: engmode.getConstructRooms(),
    });
  }

  private async chooseScene(panel: TemplateDevice, key: number): Promise<void> {
    const scenes = this.engmode.toInstallScenes;
    const bound = keysOf(panel).map((each) => this.sceneOf(panel, each));
    const { value: scene } = await this.dialog.open({
      title: 'engmode.choose_scene',
      empty: 'engmode.no_scene_to_bind',
      position: 'bottom',
      columns: 4,
      list: scenes
        .filter(({ lists }) => lists.length)
        .map((value) => ({
          value,
          label: value.name,
          icon: value.icon || 'at-home',
          tone: sceneTone(value.icon),
          disabled: bound.includes(value),
        })),
    });
    if (scene) this.put(withKeys(panel, scenes, { key, scene }));
  }

  private sceneOf(panel: TemplateDevice, key: number) {
    return sceneOfKey(panel, key, this.engmode.toInstallScenes);
  }

  private put(panel: TemplateDevice): void {
    this.setRooms(
      changeDevices(this.rooms(), (device) => (device.id === panel.id ? panel : device)),
    );
  }
}
