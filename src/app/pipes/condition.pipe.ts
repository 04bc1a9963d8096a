/*
 * Does for a scene's trigger what the action pipe does for an action, with `conditionWording` in
 * place of `actionWording`.
 */
import { Pipe, type PipeTransform, inject } from '@angular/core';
import { conditionWording, wholeText } from '../service/intelligent/wording';
import type { SceneStep } from '../service/model/scene';
import { TextService } from '../service/text.service';

/** A trigger of a scene in one line. */
@Pipe({ name: 'condition' })
export class ConditionPipe implements PipeTransform {
  private readonly texts = inject(TextService);

  /**
   * The pipe is pure: a condition changed in place keeps its old words until another object is
   * passed.
   */
  transform(condition: Partial<SceneStep>): string {
    return wholeText(conditionWording({ type: '', ...condition }, this.texts));
  }
}
