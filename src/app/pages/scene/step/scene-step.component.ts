import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { stepPicture, stepTone } from '../../../service/intelligent/device-states';
import {
  actionWording,
  conditionWording,
  delayText,
  goneKey,
  settingText,
} from '../../../service/intelligent/wording';
import type { SceneStep } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';

/** A trigger or an action, as the inside of a row: its sign, and what it says. */
@Component({
  selector: 'app-scene-step',
  templateUrl: './scene-step.component.html',
  styleUrl: './scene-step.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SceneStepComponent {
  readonly step = input.required<SceneStep>();
  readonly kind = input.required<'condition' | 'action'>();
  /** The key of the word that joins it to the one before. */
  readonly joint = input('');
  /** Whether it says so when its device is gone. */
  readonly showsGone = input(true);

  private readonly texts = inject(TextService);
  private readonly isAction = computed(() => this.kind() === 'action');

  protected readonly settingText = settingText;
  protected readonly picture = computed(() => stepPicture(this.step()));
  protected readonly words = computed(() =>
    (this.isAction() ? actionWording : conditionWording)(this.step(), this.texts),
  );
  protected readonly delay = computed(() => {
    const { delay } = this.step();
    return this.isAction() && delay ? delayText(delay, this.texts) : '';
  });
  protected readonly fault = computed(() => {
    const step = this.step();
    return step.isDelete && this.showsGone() ? goneKey(step) : '';
  });
  protected readonly tone = computed(() => {
    const step = this.step();
    if (step.is_template || step.isDelete) return 'rest';
    return this.isAction() ? stepTone(step) : '';
  });
}
