import { Injectable, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { EngmodeService } from '../../../service/engmode.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { DEVICES, HomeKnowledge } from '../../../service/home/home-knowledge';
import { IntelligentService } from '../../../service/intelligent.service';
import { isManualScene } from '../../../service/intelligent/editing-form';
import {
  type SaveForm,
  essence,
  formatSceneData,
  formatSceneLists,
  stepKey,
  withLook,
} from '../../../service/intelligent/stored-form';
import { serialOf } from '../../../service/model/device';
import type { AutomationSaveForm, EditingScene } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { GatewayCalls } from '../../../service/writes/gateway-calls';
import type { Records } from '../../../service/writes/records';
import { type Words, Writes } from '../../../service/writes/writes';
import { isEqual } from '../../../utils/is-equal';
import type { Visit } from '../../../utils/visit';
import { hasMoment } from './editor-rules';

type Kind = 'scene' | 'automation';
export type RunnableScene = Pick<EditingScene, 'id' | 'name' | 'reportId'> & { icon?: string };

/**
 * Where a record goes: into the cloud; to the gateway while an installer tries the home out (manual scenes
 * still into the cloud); into the template while he builds one.
 */
@Injectable({ providedIn: 'root' })
export class SceneStore {
  private readonly api = inject(CmdApiService);
  private readonly calls = inject(GatewayCalls);
  private readonly engmode = inject(EngmodeService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);
  private readonly writes = inject(Writes);

  /** The template is on the phone: what is written there is done at once. */
  get isTemplate(): boolean {
    return this.uiData.keeper() === 'template';
  }

  /** Where an installer tries the home out. */
  private get isOnGateway(): boolean {
    return this.uiData.keeper() === 'gateway';
  }

  getSceneSaveData(scene: EditingScene): SaveForm {
    if (!isManualScene(scene)) {
      const form = formatSceneData(scene, this.texts);
      if (this.isTemplate) return form;
      const steps = [...scene.conditions, ...scene.actions];
      return { ...form, gone: steps.filter(({ isDelete }) => isDelete).map(({ id = '' }) => id) };
    }
    const { id, name, icon, actions } = scene;
    const gateway = this.isTemplate ? undefined : (serialOf(this.home.getGatewayInfo()) ?? '');
    const addresseeOf = this.isTemplate ? undefined : this.home.getAddressee;
    return { id, name, icon, lists: formatSceneLists(actions, gateway, addresseeOf) };
  }

  withLook = (form: SaveForm, look: Pick<SaveForm, 'name' | 'icon'>): SaveForm =>
    withLook(form, look, this.texts);

  /** The records of a kind; at home the timers are among the automations. */
  listOf(kind: Kind): readonly { id: string; name: string }[] {
    const { engmode, uiData } = this;
    if (this.isTemplate) {
      return kind === 'scene' ? engmode.getToInstallScenes() : engmode.getToInstallAutoList();
    }
    return kind === 'scene' ? uiData.getScenes() : uiData.getAutomations(uiData.isNormalMode());
  }

  /** The manual scenes that an automation can run: the cloud keeps those of a trial, too. */
  runnable(): RunnableScene[] {
    return this.isTemplate ? this.engmode.getToInstallScenes() : this.intelligent.getSceneList();
  }

  /** The same record as the app's lists have it. */
  find(scene: EditingScene): EditingScene | undefined {
    const { uiData } = this;
    const all = isManualScene(scene) ? uiData.getScenes() : uiData.getAutomations();
    return all.find(({ id }) => id === scene.id);
  }

  /** With what has become known since. An installer's lists are all that there is. */
  asKnown<Scene extends EditingScene>(scene: Scene): Scene {
    return this.uiData.isNormalMode() ? this.intelligent.readAgain(scene) : scene;
  }

  /** The names of all records but this one. */
  otherNames(kind: Kind, id: string): string[] {
    return (['scene', 'automation'] as const).flatMap((each) =>
      this.listOf(each).flatMap((other) => (each === kind && other.id === id ? [] : other.name)),
    );
  }

  saveToTemplate(form: SaveForm): void {
    const { engmode } = this;
    const id = form.id || engmode.generateSceneId();
    if ('lists' in form) {
      const actionNum = form.lists.filter(({ isDelete }) => !isDelete).length;
      engmode.setToInstallScenes(put(engmode.getToInstallScenes(), { ...form, id, actionNum }));
      return;
    }
    const action = form.action.map(({ device, ...rest }) => ({
      ...rest,
      device: device && { ...device, devices: undefined, devIdList: undefined },
    }));
    const automation = {
      ...form,
      id,
      trigger: JSON.stringify(form.trigger),
      action: JSON.stringify(action),
      validTime: JSON.stringify(form.validTime),
      actionNum: action.length,
    };
    engmode.setToInstallAutoList(put(engmode.getToInstallAutoList(), automation));
  }

  deleteFromTemplate(kind: Kind, id: string): void {
    if (kind === 'scene') this.engmode.delToInstallScene(id);
    else this.engmode.delToInstallAuto(id);
  }

  /**
   * The record as it is now; nothing when it isn't saved, and the user hears why not.
   * @param opened what the page started with
   * @param draft the page
   */
  async save(
    visit: Visit,
    draft: object,
    now: SaveForm,
    opened?: SaveForm,
    words?: Words,
  ): Promise<SaveForm | undefined> {
    const kind = 'lists' in now ? 'scene' : 'automation';
    const isInCloud = kind === 'scene' || !this.isOnGateway;
    const records = isInCloud ? this.inCloud(kind, now.id) : this.onGateway(kind);
    const saved = await (now.id && opened
      ? this.writes.edit<SaveForm>(visit, records, { opened, now }, words)
      : this.writes.add(visit, records, now, { draft }));
    // A trial shows the gateway's list, and the user may be looking at it already.
    if (isInCloud && this.isOnGateway) this.api.queryScene();
    return saved;
  }

  delete(visit: Visit, kind: Kind, id: string): Promise<boolean> {
    const records = this.isOnGateway ? this.onGateway(kind) : this.inCloud(kind, id);
    return this.writes.delete(visit, records, id);
  }

  private inCloud(kind: Kind, id: string): Records<SaveForm> {
    const { intelligent, isOnGateway, knowledge } = this;
    // A home that is tried out knows its scenes by the gateway's numbers.
    const cloudId = (id: string) =>
      (isOnGateway ? intelligent.getSceneByReportId(id)?.id : id) ?? id;
    const scenes = () =>
      kind === 'automation'
        ? intelligent.getAutoList(false)
        : intelligent
            .getSceneList()
            .map((scene) => (isOnGateway ? { ...scene, id: String(scene.reportId) } : scene));
    /** The steps of an automation that are about something gone aren't written back. */
    const losesSteps = () => {
      const { conditions = [], actions = [] } = scenes().find((scene) => scene.id === id) ?? {};
      return kind === 'automation' && [...conditions, ...actions].some(({ isDelete }) => isDelete);
    };
    return {
      kind,
      keyOf: stepKey,
      essence,
      list: () => scenes().map((scene) => this.getSceneSaveData(scene)),
      isTold: () => knowledge.has('scenes'),
      renew: async () =>
        (await intelligent.renewScenes()) && (!losesSteps() || knowledge.renew(...DEVICES)),
      hasUniqueNames: true,
      add: (form) => ('lists' in form ? intelligent.addScene(form) : intelligent.addAuto(form)),
      edit: (form) =>
        'lists' in form
          ? intelligent.editScene({ ...form, id: cloudId(form.id) })
          : intelligent.editAuto(joined(form), this.enableOf(form)),
      delete: intelligent.deleteScene,
    };
  }

  /** What is saved is switched on. With another name or icon alone, what was off stays off. */
  private enableOf(form: AutomationSaveForm): number {
    const now = this.intelligent.getAutoList(false).find(({ id }) => id === form.id);
    const renamed = now && this.withLook(this.getSceneSaveData(now), form);
    return renamed && isEqual(essence(renamed), essence(form)) ? Number(now.enable ?? 1) : 1;
  }

  /** What an installer tries out. */
  private onGateway(kind: Kind): Records<SaveForm> {
    const { api, calls, engmode } = this;
    const write = (form: SaveForm) => {
      const { id, name, trigger, action, validTime, logic, icon } = form as AutomationSaveForm;
      const fields = [name, trigger, action, validTime, logic, icon] as const;
      return id
        ? calls.write(() => api.editAutomation(Number(id), ...fields), 'automation/edit/rsp')
        : calls.write(() => api.addAutomation(...fields), 'automation/add/rsp');
    };
    const isScene = kind === 'scene';
    const list = () => (isScene ? engmode.getScenes() : engmode.getAutomations(true, true));
    const remove = (id: number) => (isScene ? api.deleteScene(id) : api.deleteAutomation(id));
    return {
      kind,
      keyOf: stepKey,
      essence,
      list: () => list().map((scene) => this.getSceneSaveData(scene)),
      renew: () => calls.renew(kind),
      hasUniqueNames: true,
      add: write,
      edit: write,
      delete: (id) => calls.write(() => remove(Number(id)), `${kind}/del/rsp`),
    };
  }
}

/** Triggers of two phones may have come together: a moment can't be true together with something else. */
const joined = (form: AutomationSaveForm): AutomationSaveForm =>
  form.trigger.length > 1 && hasMoment(form.trigger) ? { ...form, logic: 'or' } : form;

/** In place of the record with its id; at the end when there is none any more. */
function put<Entry extends { id: string }>(list: Entry[], entry: Entry): Entry[] {
  const place = list.findIndex(({ id }) => id === entry.id);
  return place < 0 ? [...list, entry] : list.with(place, { ...list[place], ...entry });
}
