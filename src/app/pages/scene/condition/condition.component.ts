import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { stepName, stepPicture } from '../../../service/intelligent/device-states';
import { conditionWording, sentence } from '../../../service/intelligent/wording';
import type { SceneStep, StepPayload } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { triggerChoices } from '../device/state-choices';
import { EditorPage } from '../editor-page';
import { KindPictureComponent } from '../kind-picture/kind-picture.component';
import { SceneOrbComponent } from '../orb/scene-orb.component';
import { TRIGGER_KINDS } from './trigger-kinds';
import { triggerState } from './trigger-state';

type TriggerKind = keyof typeof TRIGGER_KINDS;

/** One trigger of the automation that is edited, or the choice of its kind. Each change is in the record at once. */
@Component({
  selector: 'app-condition',
  templateUrl: './condition.component.html',
  styleUrl: './condition.component.scss',
  imports: [ShareModule, ChoiceSheetComponent, KindPictureComponent, SceneOrbComponent],
})
export class ConditionComponent extends EditorPage {
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  /** None while its kind is chosen. */
  protected readonly condition = signal<SceneStep | undefined>(undefined);
  protected readonly logic = signal('');
  private readonly hasTimer = signal(false);

  /** A moment can't be true together with something else, and one is enough. */
  protected readonly kinds = computed(() =>
    (Object.keys(TRIGGER_KINDS) as TriggerKind[]).map((type) => ({
      type,
      text: `scene.${TRIGGER_KINDS[type][0]}`,
      isRefused: type === 'timer' && (this.hasTimer() || this.logic() === 'and'),
    })),
  );

  protected readonly view = computed(() => {
    const condition = this.condition();
    if (!condition) return undefined;
    const state = triggerState(condition);
    const { minutes } = state ?? {};
    return {
      picture: state?.picture ?? stepPicture(condition),
      tone: condition.isDelete ? 'rest' : (state?.tone ?? ''),
      name: stepName(condition) || sentence(conditionWording(condition, this.texts)),
      // Another app may have stored a time that has no words.
      state:
        state && (this.texts.find(state.text) ?? `${minutes} ${this.texts.get('scene.minute')}`),
      canChange:
        !condition.isDelete && !condition.stored && (!!state?.other || minutes !== undefined),
      minutes,
      // The ring is a clock's face, with as many of its marks lit as minutes must pass.
      marks: minutes ? `${'3 3 '.repeat(Math.min(minutes, 60))}0 360` : '',
    } as const;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { conditions, logic = '' } = this.intelligent.getCurrentScene();
    const { index } = this.intelligent.getMotion();
    this.condition.set(this.currentCondition());
    this.logic.set(logic);
    this.hasTimer.set(
      conditions.some(
        ({ type, is_template }, place) => type === 'timer' && !is_template && place !== index,
      ),
    );
  }

  /** From the choice of another kind, back leads to the trigger as it is. */
  override onBack(): void {
    const condition = !this.condition() && this.currentCondition();
    if (condition) this.condition.set(condition);
    else super.onBack();
  }

  protected onAddCondition(type: TriggerKind): void {
    const [, page, param] = TRIGGER_KINDS[type];
    this.intelligent.setCondition({ type });
    this.navigator.navigateForward(page, param);
  }

  protected onShowPrompt(): void {
    this.toast.showAlertDialog('alert.disabled', 'scene_condition.conflict', { text: 'alert.ok' });
  }

  protected onChangeCondition(): void {
    this.condition.set(undefined);
  }

  protected onChangeStatus(): void {
    const condition = this.condition()!;
    const { other, minutes } = triggerState(condition) ?? {};
    if (other) return this.save(other);
    const choices = triggerChoices(condition.device ?? {}).map(({ label, payload }) => ({
      label,
      value: payload,
    }));
    const value = choices.find((choice) => choice.value.delay === minutes)?.value;
    this.sheet().show(
      { title: stepName(condition), isTitleName: true, choices, value },
      (payload) => this.save(payload),
    );
  }

  protected onDeleteCondition(): void {
    this.finish(this.intelligent.deleteCurrentCondition);
  }

  private save(payload: StepPayload): void {
    const condition = { ...this.condition()!, payload };
    this.condition.set(condition);
    this.putCondition(condition);
  }

  /** A picker that was left without a choice leaves only a type behind. */
  private currentCondition(): SceneStep | undefined {
    const { type, ...condition } = this.intelligent.getCondition();
    return type && (condition.payload || condition.stored) ? { ...condition, type } : undefined;
  }
}
