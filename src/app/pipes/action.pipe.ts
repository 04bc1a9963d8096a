/*
 * Puts a scene's action into words for a template: `actionWording` builds them with the app's
 * texts, `wholeText` makes one string of them.
 */
import { Pipe, type PipeTransform, inject } from '@angular/core';
import { actionWording, wholeText } from '../service/intelligent/wording';
import type { SceneStep } from '../service/model/scene';
import { TextService } from '../service/text.service';

/** An action of a scene in one line. */
@Pipe({ name: 'action' })
export class ActionPipe implements PipeTransform {
  private readonly texts = inject(TextService);

  transform(action: Partial<SceneStep>): string {
    // The action is spread last, so its own type replaces the default.
    return wholeText(actionWording({ type: '', ...action }, this.texts));
  }
}
