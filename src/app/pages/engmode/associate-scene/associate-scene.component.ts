/*
 * Shows the keys of the scene panels with their scenes, lets the user bind, mark and free them,
 * and saves the finished template to the cloud. Each change goes through put into the rooms, from
 * which panels and faces are computed again. complete runs one save at a time and clears the
 * working data only when the cloud has the template. An upload whose end is unknown is remembered
 * in tried, so that the next attempt looks for it before sending anything.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, inject } from '@angular/core';
import { from } from 'rxjs';
import { SceneKeyFaceComponent } from '../../../components/scene-keys/scene-key-face.component';
import type { TextCode } from '../../../service/custom-toast.service';
import { CloudTemplates } from '../../../service/engmode/cloud-templates';
import { isCombinedThermostat } from '../../../service/engmode/template-devices';
import { GridSelectDialogService } from '../../../service/grid-select-dialog.service';
import type { TemplateContent, TemplateDevice } from '../../../service/model/template';
import { Writes } from '../../../service/writes/writes';
import { isEqual } from '../../../utils/is-equal';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { Visit } from '../../../utils/visit';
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
  private readonly templates = inject(CloudTemplates);
  private readonly writes = inject(Writes);

  protected readonly step = stepOf('associate-scene');
  private readonly panels = computed(() => devicesOf(this.rooms()).filter(isScenePanel));
  private readonly drawn = frameByFrame(this.panels, PER_FRAME);
  /**
   * Keys count from 1 and wantDelete from 0: the mark of key 3 is wantDelete[2].
   */
  protected readonly faces = computed(() =>
    this.drawn().map((panel) => ({
      panel,
      keys: keysOf(panel).map((element) => ({ element, scene: this.sceneOf(panel, element) })),
      marked: FREE_KEYS.filter((key) => panel.wantDelete?.[key - 1]),
    })),
  );
  private isSaving = false;
  /** What a "Done" without a known end has sent. */
  private tried?: [name: string, content: TemplateContent];

  override onBack(): void {
    // Going back is ignored during a save, which still needs the working template.
    if (!this.isSaving) super.onBack();
  }

  protected enter(): void {
    this.setRooms(withBoundScenes(this.rooms(), this.engmode.toInstallScenes));
  }

  /** A bound key is marked by the first tap, and freed by the second. */
  protected onKey(panel: TemplateDevice, key: number): void {
    // Marks add up: with key 1 marked, a tap on the bound key 3 leaves both marked. A key without
    // a scene opens the choice instead.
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
    this.isSaving = true;
    const draft = engmode.getTmpData();
    const waiting = this.toast.waitDuring(visit);
    const isSaved = await this.save(visit);
    this.isSaving = false;
    waiting.unsubscribe();
    // Also when a notice has led away meanwhile, but not that of the next template.
    if (isSaved && isEqual(engmode.getTmpData(), draft)) engmode.clearTmpData();
    // After a failed save the template stays as it is for another "Done". A page that has been
    // left must not navigate any more.
    if (visit.closed || !isSaved) return;
    engmode.clearInEngmode();
    engmode.setOnUpload(false);
    engmode.setTemId(null);
    this.navigator.navigateBack(this.step.next);
  }

  /** Whether the cloud has the template; the user hears why not. */
  private async save(visit: Visit): Promise<boolean> {
    const { engmode, templates } = this;
    // Stays silent once the page is closed. Only "not_known" is shown as it is; other codes become
    // a refusal worded for an edit or an upload.
    const say = (code: TextCode) => {
      if (visit.closed) return;
      if (code === 'not_known') this.toast.showErrorToast(code);
      else this.refuse(engmode.getOnUpload() ? 'config' : 'upload');
    };
    const [name, content] = [engmode.newTemplateName, this.content()];
    // find answers undefined when it can't tell, another falsy value when the template isn't
    // there, and otherwise its id. Not knowing stops the save, since sending again could add a
    // second copy. An id turns this save into an edit of what the last one made.
    if (this.tried) {
      const made = await templates.find(...this.tried);
      if (made === undefined) say('not_known');
      if (made === undefined) return false;
      if (made) engmode.setOnUpload(true);
      if (made) engmode.setTemId(made);
    }
    // Read only now, because the block above may have set both the id and the edit flag.
    const id = engmode.getTemId();
    const isEdited = engmode.getOnUpload();
    // An edit needs an id, an upload a name. Without it nothing is sent.
    if (!(isEdited ? id : name)) {
      say('');
      return false;
    }
    // A draft that is taken up again may have been saved, and an edited one has another id since.
    if (await templates.find(name, content)) return true;
    // Set before the request goes out, so that a lost reply still leaves something to look for.
    this.tried = [name, content];
    // The id can't be null in the first branch: an edit without one has returned above.
    const request = isEdited
      ? engmode.configTpl(id!, name, content)
      : engmode.uploadTpl(name, content);
    // Keeps "can't tell" apart from "not there": undefined is passed on and not turned into false.
    const isThere = async () => {
      const found = await templates.find(name, content);
      return found === undefined ? undefined : !!found;
    };
    // The write gets a Visit of its own, so leaving the page does not end it; say looks at the
    // page's visit and keeps quiet then.
    return this.writes.send(new Visit(), 'add', from(request), isThere, { notice: false, say });
  }

  private content(): TemplateContent {
    const { engmode } = this;
    // Combined thermostats are saved under room and type: "Hall" and "Thermostat" give
    // "HallThermostat". The working rooms keep the old name, as a copy is changed.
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
    // Scenes that already sit on a key of this panel are offered but disabled, and those without
    // actions are left out. The comparison goes by identity, so sceneOf has to return the very
    // objects of the scenes list.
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
          isName: true,
          icon: value.icon || 'at-home',
          tone: sceneTone(value.icon),
          disabled: bound.includes(value),
        })),
    });
    // Without a chosen scene the panel keeps its keys.
    if (scene) this.put(withKeys(panel, scenes, { key, scene }));
  }

  private sceneOf(panel: TemplateDevice, key: number) {
    return sceneOfKey(panel, key, this.engmode.toInstallScenes);
  }

  /**
   * Replaces the device that has the panel's id and hands on the others unchanged.
   */
  private put(panel: TemplateDevice): void {
    this.setRooms(
      changeDevices(this.rooms(), (device) => (device.id === panel.id ? panel : device)),
    );
  }
}
