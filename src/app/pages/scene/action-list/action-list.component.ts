/*
 * Edits one action of the current scene record, or offers the kinds to choose from while `action`
 * is empty. Entering the page copies the action, its neighbours and its delay from the intelligent
 * service into signals, and `view` derives from the action what is shown. A new state or delay
 * passes through `saveAction`, which updates the signal and hands the same object to `putAction`.
 * Several handlers read `action()` with a non-null assertion, so they may run only while an action
 * is shown.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import { clockTime, minutesOf } from '../../../service/intelligent/clock-time';
import {
  hasValuePage,
  stepName,
  stepPicture,
  stepTone,
} from '../../../service/intelligent/device-states';
import { isManualScene } from '../../../service/intelligent/editing-form';
import { actionWording, goneKey, sentence, settingsOf } from '../../../service/intelligent/wording';
import type { SceneStep } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { ActionKindsComponent } from '../action-kinds/action-kinds.component';
import { choiceFor } from '../detail/step-pages';
import { EditorPage } from '../editor-page';
import { LevelDialogComponent } from '../level-dialog/level-dialog.component';
import { SceneOrbComponent } from '../orb/scene-orb.component';
import { afterTap, levelOf, stateText } from './action-state';

/** One action of the record that is edited, or the choice of its kind. Each change is in the record at once. */
@Component({
  selector: 'app-action-list',
  templateUrl: './action-list.component.html',
  styleUrl: './action-list.component.scss',
  imports: [
    ShareModule,
    FormsModule,
    ActionKindsComponent,
    LevelDialogComponent,
    SceneOrbComponent,
    TimePickerComponent,
  ],
})
export class ActionListComponent extends EditorPage {
  private readonly texts = inject(TextService);
  private readonly levelDialog = viewChild.required(LevelDialogComponent);

  /** None while its kind is chosen. */
  protected readonly action = signal<SceneStep | undefined>(undefined);
  protected readonly others = signal<readonly SceneStep[]>([]);
  protected readonly isManual = signal(false);
  protected readonly hasDelay = signal(false);
  /** "mm:ss" counts like a clock. It stays while the delay is switched off. */
  protected readonly delayTime = signal('00:00');

  /**
   * `canChange` asks `afterTap`, the same function that `onChangeStatus` follows, so the two can't
   * disagree about which states answer a tap. It is undefined while the kind is chosen.
   */
  protected readonly view = computed(() => {
    const action = this.action();
    if (!action) return undefined;
    const isDevice = action.type === 'device';
    return {
      picture: stepPicture(action),
      tone: action.isDelete ? 'rest' : stepTone(action),
      name: isDevice ? stepName(action) : sentence(actionWording(action, this.texts)),
      state: isDevice ? stateText(action, this.texts) : '',
      canChange: !!afterTap(action),
      settings: hasValuePage(action.device ?? {}) ? settingsOf(action, this.texts) : [],
      gone: action.isDelete ? goneKey(action) : '',
    } as const;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const scene = this.intelligent.getCurrentScene();
    const { index } = this.intelligent.getMotion();
    const action = this.currentAction();
    this.action.set(action);
    // Compared by place, not by content, so a second action equal to the edited one stays among
    // the others. Without an index none is left out.
    this.others.set(scene.actions.filter((_, place) => place !== index));
    this.isManual.set(isManualScene(scene));
    // A missing delay and a delay of 0 both count as switched off.
    this.hasDelay.set(!!action?.delay);
    this.delayTime.set(clockTime(action?.delay ?? 0));
  }

  ionViewWillLeave(): void {
    // The dialog's callback saves into the action of this page, so it must not outlive the visit.
    this.levelDialog().hide();
  }

  /** From the choice of another kind, back leads to the action as it is. */
  override onBack(): void {
    // This is false while an action is shown, and back then leaves the page. A security action
    // isn't put back on show either; there too the base class decides.
    const action = !this.action() && this.currentAction();
    if (action && action.type !== 'security') this.action.set(action);
    else super.onBack();
  }

  protected onChangeAction(): void {
    const action = this.action();
    // Only the signal is emptied. The service still holds the action, and that is how `onBack` can
    // restore it.
    if (!action?.isDelete) return this.action.set(undefined);
    // An action marked `isDelete` skips the choice of kinds: its draft and device filter are set
    // first, then its picker opens, if it has one.
    const { draft, filter, page } = choiceFor(action);
    this.intelligent.setFilterDevices(filter);
    this.intelligent.setAction(draft);
    if (page) this.navigator.navigateForward(...page);
  }

  protected onChangeStatus(): void {
    const action = this.action()!;
    const next = afterTap(action);
    if (next === 'values') this.onEditDeviceAction();
    else if (next === 'level') {
      // The new payload replaces the old one whole, so a `status` from before doesn't stay beside
      // the `Level`.
      this.levelDialog().show(stepName(action), levelOf(action), (Level) =>
        this.saveAction({ payload: { Level } }),
      );
    } else if (next) this.saveAction({ payload: next });
  }

  protected onEditDeviceAction(): void {
    const { id, device } = this.action()!;
    this.navigator.navigateForward('/scene/device_panel', {
      device: device?.id ?? id,
      type: device?.type,
    });
  }

  /**
   * Without an argument it saves the time already shown, under the present state of the switch.
   * Switched off, the record gets 0 while `delayTime` keeps its value for switching on again.
   */
  protected readonly onChangeDelay = (time = this.delayTime()): void => {
    this.delayTime.set(time);
    this.saveAction({ delay: this.hasDelay() ? minutesOf(time) : 0 });
  };

  protected onDeleteAction(): void {
    this.finish(this.intelligent.deleteCurrentAction);
  }

  private saveAction(change: Partial<SceneStep>): void {
    // A change has to reach the `stored` form too, or the two would differ. With `{ delay: 5 }`,
    // both the action and its `stored` get a delay of 5; an action without `stored` gets no such
    // key. The merge is shallow.
    const { stored, ...known } = this.action()!;
    const action = { ...known, ...change, ...(stored && { stored: { ...stored, ...change } }) };
    this.action.set(action);
    this.putAction(action);
  }

  /** A picker that was left without a choice leaves only a type behind. */
  private currentAction(): SceneStep | undefined {
    // A notification is whole with its type alone. Any other type needs an id, a payload,
    // `isDelete` or `stored`: `{ type: 'device' }` by itself gives undefined, and the page shows
    // the kinds.
    const { type, ...action } = this.intelligent.getAction();
    const { id, payload, isDelete, stored } = action;
    const isWhole = type === 'notification' || id || payload || isDelete || stored;
    return type && isWhole ? { ...action, type } : undefined;
  }
}
