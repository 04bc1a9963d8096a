/*
 * Edits a draft of one light scene and sends it to the light on saving. Entering the page fills
 * the draft from the device's payload and remembers it as the opened state; the name field and the
 * sliders replace the draft, so comparing the two tells whether something was changed. Saving,
 * editing and deleting all end in one write, which waits for the device state to show the scene.
 * The stage decides what going back does and whether another write may start.
 */
import { Component, computed, inject, input, numberAttribute, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { CommonService } from '../../../service/common.service';
import type { LightScene } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { isEqual } from '../../../utils/is-equal';
import { SCENE_SLOTS } from '../../panel/light/scene-slots';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { type DeviceState, SettingsPage } from '../settings-frame/settings-page';

/** Long enough to see the notice on this page. */
const CLOSING_MS = 800;

/**
 * The scene without its modeId, with each field filled in; onSave adds the id from the slot.
 */
type Draft = Required<Omit<LightScene, 'modeId'>>;

/** A scene that was deleted is empty, or missing. */
const isSame = (held: LightScene | null | undefined, { name, level, temp }: LightScene): boolean =>
  (held?.name ?? '') === (name ?? '') &&
  Number(held?.level ?? 0) === (level ?? 0) &&
  Number(held?.temp ?? 0) === (temp ?? 0);

/** Names and sets one scene of one channel of a light. The light hears nothing of it until it is saved. */
@Component({
  selector: 'app-light-scene-setting',
  templateUrl: './light-scene-setting.component.html',
  styleUrl: './light-scene-setting.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LightSceneSettingComponent extends SettingsPage {
  private readonly common = inject(CommonService);
  private readonly texts = inject(TextService);
  /**
   * Nothing counts as changed without a device, or once a write has succeeded and the page is
   * about to close.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () =>
      !!this.device().id && this.stage !== 'closing' && !isEqual(this.opened, this.draft()),
    save: () => this.onSave(this.isStored ? 'edit' : 'save'),
  });

  /** "save" for a new scene, "edit" for one that is there. */
  readonly type = input('save');
  readonly index = input(0, { transform: numberAttribute });
  readonly switchIndex = input(1, { transform: numberAttribute });

  /**
   * An index past the end falls back to the first slot. A negative one counts from the end, so -1
   * gives the last slot.
   */
  readonly slot = computed(() => SCENE_SLOTS.at(this.index()) ?? SCENE_SLOTS[0]);
  readonly showMoreBtn = computed(() => this.type() === 'edit' && !this.slot().isBuiltIn);
  readonly draft = signal<Draft>({ name: '', level: 1, temp: 1 });
  readonly lightTemp = this.slider('temp');
  readonly lightLevel = this.slider('level');
  readonly nameError = signal(false);
  protected readonly isMenuOpen = signal(false);

  /** The light has this scene already. */
  private isStored = false;
  private opened?: Draft;
  /**
   * After "failed", going back with changes asks whether to discard them instead of saving once
   * more. "closing" blocks further writes.
   */
  private stage: 'editing' | 'failed' | 'closing' = 'editing';
  /**
   * Keeps listening after a write went unanswered, so that a slow light can still complete it.
   */
  private lateAnswer = Subscription.EMPTY;

  onName(name: string): void {
    this.draft.update((draft) => ({ ...draft, name }));
    this.nameError.set(false);
  }

  verifyName(): boolean {
    this.nameError.set(this.common.isHasSpecialChar(this.draft().name));
    return !this.nameError();
  }

  onSave(action: 'save' | 'edit' = 'save'): void {
    const { name, level, temp } = this.draft();
    this.write(action, { name, modeId: this.slot().index, level, temp });
  }

  onDelete(): void {
    this.isMenuOpen.set(false);
    if (this.discover.canEdit()) this.write('delete', {});
  }

  /** Going back saves what was changed. A light that doesn't answer must not keep the user here. */
  override onBack(): void {
    const isEdited = this.isStored && this.unsaved.isChanged();
    if (!isEdited) this.unsaved.leave(() => super.onBack());
    else if (this.stage === 'failed') this.askToDiscard();
    else this.onSave('edit');
  }

  protected override onEnter(): void {
    const { index, isBuiltIn } = this.slot();
    // Scenes are kept by channel first, then by slot index.
    const scene = this.device().payload?.lightScene?.[this.switchIndex()]?.[index];
    // Slots count from 0 but names from 1, so index 2 is proposed as number 3.
    const proposed = `${this.texts.get('device.light_scene')} ${index + 1}`;
    // A stored scene without a name stays nameless unless its slot is built in; otherwise the
    // proposal steps in. Level and temp are at least 1: a missing value, 0 or unreadable text
    // gives 1, while "40" gives 40.
    const draft = {
      name: scene?.name || (scene && !isBuiltIn ? '' : this.common.afterCurrentLangReg(proposed)),
      level: Math.max(1, Number(scene?.level) || 1),
      temp: Math.max(1, Number(scene?.temp) || 1),
    };
    this.draft.set(draft);
    this.isStored = !!scene;
    // The same object as the draft. Edits must copy the draft, as onName and the sliders do, or
    // this would change along with it.
    this.opened = draft;
    this.stage = 'editing';
  }

  /**
   * Gives a getter with a set function attached. set answers false, and leaves the draft alone,
   * when the device may not be edited.
   */
  private slider(field: 'temp' | 'level'): Setting<number> {
    const set = (value: number) => {
      if (!this.discover.canDeviceEdit(this.device())) return false;
      this.draft.update((draft) => ({ ...draft, [field]: value }));
      return true;
    };
    return Object.assign(() => this.draft()[field], { set });
  }

  /** An empty scene deletes the one that was there. */
  private write(action: 'save' | 'edit' | 'delete', scene: LightScene): void {
    if (this.stage === 'closing' || !this.device().id || !this.verifyName()) return;
    const lightScene = { [this.switchIndex()]: { [this.slot().index]: scene } };
    const scenesOf = ({ payload }: DeviceState) => payload?.lightScene?.[this.switchIndex()];
    // An empty scene compares as no name, level 0 and temp 0, so a slot that is gone fulfils a
    // delete.
    const effect = this.held(
      (state) => isSame(scenesOf(state)?.[this.slot().index], scene),
      // The light lists its scenes; a deleted one isn't among them.
      (report) => {
        const scenes = scenesOf(report);
        return !!scenes && (action === 'delete' || this.slot().index in scenes);
      },
    );
    // Reached from the confirmed write or from a late answer. The stage changes before the delay,
    // so that going back or saving in those 800 ms doesn't write again.
    const done = () => {
      this.lateAnswer.unsubscribe();
      this.stage = 'closing';
      this.toast.showSuccessMessageToast(action);
      this.leadOn(CLOSING_MS, () => this.navigator.pop());
    };
    // The answer to an earlier attempt must not close the page on behalf of this one.
    this.lateAnswer.unsubscribe();
    this.commands.confirm(this.visit, {
      send: () => this.configure({ lightScene }),
      effect,
      look: this.look,
      error: 2014,
      done,
      // Only silence leaves room for a late answer; after another failure there is nothing to
      // listen for. The listener belongs to the visit and ends with it.
      failed: (failure) => {
        this.stage = 'failed';
        if (failure !== 'unanswered') return;
        this.lateAnswer = effect.subscribe({ next: done, error: () => undefined });
        this.visit.add(this.lateAnswer);
      },
    });
  }

  private askToDiscard(): void {
    this.toast.showAlertDialog(
      'common.sure_to_discard',
      undefined,
      { text: 'discard', handler: () => this.visit.closed || this.navigator.pop() },
      { text: 'common.retry', handler: () => this.onSave('edit') },
    );
  }
}
