import { stepPage } from '../../../service/engmode/steps';
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { filter } from 'rxjs';
import { IconDialogComponent } from '../../../components/icon-dialog/icon-dialog.component';
import { CommonService } from '../../../service/common.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { MessageService } from '../../../service/helper/message.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { InfraredService } from '../../../service/infrared.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { isManualScene } from '../../../service/intelligent/editing-form';
import {
  type SaveForm,
  isSceneChanged,
  lacksInfraredCode,
} from '../../../service/intelligent/stored-form';
import type { EditingScene, SceneStep } from '../../../service/model/scene';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { WayOut } from '../../../service/navigator/way-out';
import { TextService } from '../../../service/text.service';
import { Writes } from '../../../service/writes/writes';
import { isEqual } from '../../../utils/is-equal';
import { Visit } from '../../../utils/visit';
import { NameSaving } from '../../share/name-saving';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { SceneStepComponent } from '../step/scene-step.component';
import { LEAVE_MS, type Operation } from '../writing';
import {
  crowdedHubs,
  defaultName,
  hasMoment,
  isInConflict,
  nameFault,
  settledLogic,
  validTimeWords,
  verifyScene,
} from './editor-rules';
import { SceneCheckComponent } from './scene-check.component';
import { SceneStore } from './scene-store';
import { type StepPage, actionPage, conditionPage } from './step-pages';
import { StoredRecord } from './stored-record';

/** The editor of one manual scene or automation: the current one of `IntelligentService`. See docs/scenes.md. */
@Component({
  selector: 'app-detail',
  templateUrl: './detail.component.html',
  styleUrl: './detail.component.scss',
  imports: [ShareModule, IconDialogComponent, SceneCheckComponent, SceneStepComponent],
})
export class DetailComponent implements ViewWillEnter, ViewDidEnter, ViewWillLeave {
  private readonly bus = inject(EventBusService);
  private readonly common = inject(CommonService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly infrared = inject(InfraredService);
  private readonly intelligent = inject(IntelligentService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly messages = inject(MessageService);
  private readonly names = inject(NameSaving);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.state() === 'editing' && this.hasUnsaved(),
    save: () => this.onSave(),
  });
  private readonly writes = inject(Writes);
  private readonly wayOut = inject(WayOut);
  private readonly deviceCheck = viewChild.required(SceneCheckComponent);
  protected readonly store = inject(SceneStore);

  private visit = new Visit();
  private readonly stored = new StoredRecord({
    visit: () => this.visit,
    scene: () => this.scene(),
    change: (look) => this.change(look),
    say: (text) => this.nameError.set(text),
  });

  /** The page's own copy, so that it stands still while the next page cleans up. */
  private readonly edited = signal(this.intelligent.getCurrentScene());
  protected readonly scene = computed(() => this.store.asKnown(this.edited()));
  private turn = this.intelligent.turn;
  protected readonly isManual = computed(() => isManualScene(this.scene()));
  protected readonly kind = computed(() => (this.isManual() ? 'scene' : 'automation'));
  protected readonly isAny = computed(() => this.scene().logic === 'or');
  protected readonly validTime = computed(() => validTimeWords(this.scene().validTime, this.texts));
  /** A new automation fires at any time, unless a recommendation says otherwise. */
  protected readonly hasPeriod = computed(
    () => !this.isManual() && !!(this.scene().id || this.validTime().days),
  );
  protected readonly nameError = signal('');
  /** The name that a new record has got here, unless the user has typed one. */
  private givenName = '';
  protected readonly showLogicDialog = signal(false);
  /** "over" once the record was added or deleted, and the page is about to go. */
  protected readonly state = signal<'editing' | 'saving' | 'over'>('editing');
  private readonly hasUnsaved = computed(() => {
    const scene = this.scene();
    if (!this.stored.scene()) return false;
    const last = this.stored.latest();
    // The steps whose device is gone are in no form of an automation.
    return (
      stepCount(scene) !== stepCount(last) ||
      isSceneChanged(this.store.getSceneSaveData(scene), this.store.getSceneSaveData(last))
    );
  });
  protected readonly isChanged = computed(() => !!this.scene().id && this.hasUnsaved());
  protected readonly menu = computed(() => [
    {
      value: 'delete',
      label: this.texts.get(this.isManual() ? 'scene.delete_scene' : 'scene.delete_auto'),
      callback: () => this.onDeleteScene(),
    },
  ]);

  ionViewWillEnter(): void {
    this.visit = new Visit();
    if (this.state() !== 'over') this.state.set('editing');
    // A link or a notice may have led to other pages, on which something else was edited.
    if (this.turn !== this.intelligent.turn) this.begin(this.scene());
    this.initScene();
    if (this.stored.scene()) this.reload();
    else this.stored.set(begunAs(this.scene()));
    this.visit.add(
      this.messages
        .getMessage()
        .pipe(filter(({ action, id }) => action === 'update_scene' && id === this.scene().id))
        .subscribe(() => this.reload()),
    );
    // What a gateway tells when it is asked comes without a message.
    this.visit.add(this.bus.subscribe(CmdMgrEvent.SceneQueryRsp, () => this.reload()));
  }

  ionViewDidEnter(): void {
    if (this.state() === 'over') this.leave();
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onBack(): void {
    if (this.state() === 'saving') return;
    this.unsaved.leave(() => this.leave());
  }

  // What is changed on this page itself. A stored record is saved at once.

  protected inputName(name: string): void {
    this.nameError.set('');
    this.change({ name });
  }

  protected onVerifyName(): void {
    const name = this.scene().name.trim();
    if (name !== this.scene().name) this.change({ name });
    this.resetNameError();
    if (!this.isStored() || name === this.stored.latest().name) return;
    const fault =
      nameFault(this.scene(), this.texts.language) ?? (this.isNameTaken() && 'scene_name_repeat');
    if (fault) this.names.refuse(this.visit, fault, (text) => this.nameError.set(text));
    else this.stored.saveLook('name');
  }

  protected onPickIcon(icon: string): void {
    this.change({ icon });
    this.resetNameError();
    if (this.isStored() && icon !== this.stored.latest().icon) this.stored.saveLook('icon');
  }

  protected onPickLogic(logic: 'and' | 'or'): void {
    this.showLogicDialog.set(false);
    if (logic === 'and' && hasMoment(this.scene().conditions)) {
      return this.toast.showAlertMessage('change_logic', 'scene_logic', 'alert.ok');
    }
    this.change({ logic });
    this.saveIfStored();
  }

  /** In the cloud or the gateway: a template is saved as a whole. */
  private isStored = () => !!this.scene().id && !this.store.isTemplate;

  // What is changed on other pages.

  protected onAddCondition(): void {
    this.open('condition', undefined, { draft: {}, page: ['/scene/condition'] });
  }

  protected onEditCondition(condition: SceneStep, index: number): void {
    this.open('condition', index, conditionPage(condition));
  }

  protected onAddAction(): void {
    this.open('action', undefined, { draft: {}, page: ['/scene/action_list'] });
  }

  protected onEditAction(action: SceneStep, index: number): void {
    if (action.is_template && isInConflict(action.type, this.scene().actions)) {
      return this.toast.showAlertMessage('disabled', 'action_conflict', 'alert.ok');
    }
    this.open('action', index, actionPage(action));
  }

  protected onEditValidTime(): void {
    if (this.state() === 'editing') this.navigator.navigateForward('/scene/valid_time');
  }

  // Saving and deleting.

  protected async onSave(): Promise<void> {
    const { visit } = this;
    if (visit.closed || this.state() !== 'editing') return;
    if (!this.knowsOthers() && !(await this.knowledge.ensure(visit, 'scenes'))) return;
    if (this.state() !== 'editing' || !this.maySave()) return;
    this.state.set('saving');
    if (this.stored.isSending() && !(await this.hasMore(visit))) {
      this.state.set('editing');
      return this.reload();
    }
    if (this.scene().actions.some(lacksInfraredCode) && !(await this.loadInfraredCodes(visit))) {
      return this.state.set('editing');
    }
    const scene = this.scene();
    const form = this.store.getSceneSaveData(scene);
    const crowded = 'action' in form ? crowdedHubs(form.action) : [];
    const last = this.stored.scene();
    const opened = last && this.store.getSceneSaveData(last);
    const write = () =>
      void this.write(scene.id ? 'edit' : 'add', this.stored.save(visit, form, opened));
    if (crowded.length) {
      this.tellCrowded(crowded);
    } else if (this.store.isTemplate) {
      this.store.saveToTemplate(form);
      this.leave();
    } else if (this.isManual() && !(scene.id && hasSameActions(form, opened))) {
      this.deviceCheck().check(visit, scene.actions, (isPassed) =>
        isPassed ? write() : this.state.set('editing'),
      );
    } else {
      write();
    }
  }

  /** The tap has left the name's field, which saves that: its answer comes first, and may be all. */
  private async hasMore(visit: Visit): Promise<boolean> {
    const look = lookOf(this.scene());
    const notice = this.toast.waitDuring(visit);
    await this.stored.arrival;
    notice.unsubscribe();
    if (visit.closed) return false;
    // The words below the name may be out of sight.
    if (!isEqual(look, lookOf(this.scene()))) this.toast.showFailToast(this.nameError());
    else if (this.hasUnsaved()) return true;
    else this.toast.showSuccessMessageToast('edit');
    return false;
  }

  protected onDeleteScene(): void {
    const { id } = this.scene();
    if (this.state() !== 'editing' || !this.discover.canEdit()) return;
    if (!this.store.isTemplate) {
      return void this.write('delete', this.store.delete(this.visit, this.kind(), id));
    }
    this.store.deleteFromTemplate(this.kind(), id);
    this.onWritten('delete');
  }

  private initScene(): void {
    const scene = this.intelligent.getCurrentScene();
    this.edited.set(scene);
    this.intelligent.activeType.set(this.kind());
    this.intelligent.setCondition();
    this.intelligent.setAction();
    this.change({
      name: scene.name || this.nameAnew(),
      logic: settledLogic(scene),
      actions: scene.actions.filter((action) => !scene.id || saysAnything(action)),
    });
  }

  private nameAnew(): string {
    const stem = this.texts.get(`scene.new_${this.kind()}`);
    const taken = this.otherNames();
    return (this.givenName = defaultName(stem, (name) => taken.includes(name)));
  }

  /** Takes what has been told of this record since. What the user has changed here goes first. */
  private reload(): void {
    if (this.visit.closed || this.state() !== 'editing' || !this.isStored()) return;
    if (this.stored.isSending()) return;
    // The page that is about to open has been handed a step of the record as it is.
    if (!this.navigator.leadsTo('/scene/detail')) return;
    const told = this.stored.told();
    if (!told) return;
    if (this.isChanged()) return this.stored.takeLook(told);
    this.begin(told);
    this.initScene();
    this.stored.set(this.scene());
  }

  private begin(scene: EditingScene): void {
    this.intelligent.setCurrentScene(scene);
    this.turn = this.intelligent.turn;
  }

  private change(change: Partial<EditingScene>): void {
    this.intelligent.changeCurrentScene(change);
    this.edited.set(this.intelligent.getCurrentScene());
  }

  private open(target: 'condition' | 'action', index: number | undefined, next: StepPage): void {
    if (this.state() !== 'editing') return;
    const { intelligent } = this;
    intelligent.setMotion({ target, type: index === undefined ? 'add' : 'edit', index });
    intelligent.setFilterDevices(next.filter);
    intelligent[target === 'action' ? 'setAction' : 'setCondition'](next.draft);
    if (next.page) return this.navigator.navigateForward(...next.page);
    if (next.draft.type === 'notification') intelligent.updateCurrentScene();
    this.initScene();
  }

  private leave(): void {
    const isTried = !this.uiData.isNormalMode();
    if (this.store.isTemplate) this.navigator.navigateBack(stepPage('add-scene'));
    else if (this.scene().is_template && !isTried && this.state() !== 'over') this.navigator.pop();
    else this.navigator.navigateBack('/scene');
  }

  private otherNames(): string[] {
    return this.store.otherNames(this.kind(), this.scene().id);
  }

  private isNameTaken(): boolean {
    const { name } = this.scene();
    return this.otherNames().includes(name) && !this.writes.isTried(this.stored, { name });
  }

  private resetNameError(): void {
    if (this.isNameTaken()) this.nameError.set('scene.name_repeat');
    else if (this.common.isHasSpecialChar(this.scene().name))
      this.nameError.set('errors.name_input_special_char');
    else this.nameError.set('');
  }

  /** Not into a template: there a save leaves the page, and the scenes that it starts with have no action yet. */
  private saveIfStored(): void {
    if (this.isChanged() && !this.store.isTemplate) void this.onSave();
  }

  /** Before that, a new one's name may be taken, and the home be full. */
  private knowsOthers = () =>
    !!this.scene().id || !this.uiData.isNormalMode() || this.knowledge.has('scenes');

  /** Tells the user why not. */
  private maySave(): boolean {
    this.change({ name: this.scene().name.trim() });
    // The other names may have been told since it was given.
    if (this.scene().name === this.givenName && this.isNameTaken()) {
      this.change({ name: this.nameAnew() });
    }
    this.resetNameError();
    const fault = verifyScene(this.scene(), {
      isTaken: this.isNameTaken(),
      count: this.store.listOf(this.kind()).length,
      language: this.texts.language,
    });
    // The name's field may have been scrolled out of sight.
    if (fault) this.toast.showErrorToast(fault);
    return !fault && this.discover.canEdit();
  }

  /** An action without its code would be stored, and do nothing. */
  private async loadInfraredCodes(visit: Visit): Promise<boolean> {
    this.toast.showWaitMessageToast('load_infrared_code');
    const actions = await this.infrared.withCodes(this.scene().actions);
    if (!actions) return false;
    this.toast.hideToast();
    if (!visit.closed) this.change({ actions });
    return !visit.closed;
  }

  private tellCrowded(hubs: readonly string[]): void {
    const names = hubs.map((id) => this.uiData.getDeviceById(id)?.name || id).join(',');
    const message = this.texts.get('errors.infrared_device_delay').replace('#', () => names);
    this.toast.showToast({ message, noType: true });
    this.state.set('editing');
  }

  private async write(operation: Operation, work: Promise<boolean>): Promise<void> {
    this.state.set('saving');
    const isDone = await work;
    this.state.set('editing');
    if (isDone) this.onWritten(operation);
  }

  private onWritten(operation: Operation): void {
    this.toast.showSuccessMessageToast(operation);
    this.state.set(operation === 'edit' ? 'editing' : 'over');
    if (operation !== 'edit') return this.wayOut.leadOn(this.visit, LEAVE_MS, () => this.leave());
    // With what others have changed in the meantime.
    this.reload();
  }
}

const lookOf = ({ name, icon }: EditingScene) => ({ name, icon });

/** All that was chosen for a new record is to be saved, and only what is added to a recommended one. */
const begunAs = (scene: EditingScene): EditingScene =>
  scene.id || scene.is_template
    ? scene
    : { ...scene, conditions: scene.conditions.filter(isManual), actions: [] };
const isManual = ({ type }: SceneStep) => type === 'manual';

const actionsOf = (form: SaveForm) => ('lists' in form ? form.lists : form.action);
const hasSameActions = (form: SaveForm, other?: SaveForm) =>
  !!other && isEqual(actionsOf(form), actionsOf(other));

const stepCount = ({ conditions, actions }: EditingScene) => conditions.length + actions.length;

/** One whose scene is gone has no name any more, and is still shown. */
const saysAnything = ({ type, name, payload, isDelete, stored }: SceneStep) =>
  type === 'notification' || name || payload || isDelete || stored;
