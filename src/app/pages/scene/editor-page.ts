import { Directive, inject, input } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { IntelligentService } from '../../service/intelligent.service';
import type { StepDraft } from '../../service/intelligent/editing-state';
import { NavigatorService } from '../../service/navigator/navigator.service';

/** A page on which a trigger or an action is made or changed. It sends nothing: the editor saves. */
@Directive()
export abstract class EditorPage implements ViewWillEnter {
  protected readonly intelligent = inject(IntelligentService);
  protected readonly navigator = inject(NavigatorService);

  /** "action" on the way to a new record, whose editor isn't open yet. */
  readonly from = input('');

  private readonly turn = this.intelligent.turn;
  private isFinished = false;

  ionViewWillEnter(): void {
    this.isFinished = false;
    this.intelligent.resume(this.turn);
  }

  onBack(): void {
    this.navigator.pop();
  }

  /** Writes and leaves, once: a second tap would add the step again, or delete its neighbour. */
  protected finish(write: () => void, leave = () => this.toEditor()): void {
    if (this.isFinished) return;
    this.isFinished = true;
    write();
    leave();
  }

  /** Opens the page on which an action of this kind is chosen; a message needs none. */
  protected startAction(type: string, from?: 'action'): void {
    if (type === 'notification') return this.finish(() => this.putAction({ type }));
    this.intelligent.setAction({ type });
    if (type === 'scene') this.navigator.navigateForward('/scene/list', { from });
    else if (type === 'security') this.navigator.navigateForward('/scene/security', { from });
    else this.navigator.navigateForward('/scene/device', { type, from });
  }

  protected putAction(action: StepDraft): void {
    this.intelligent.setAction(action);
    this.intelligent.updateCurrentScene();
  }

  protected putCondition(condition: StepDraft): void {
    this.intelligent.setCondition(condition);
    this.intelligent.updateCurrentScene();
  }

  protected toEditor(): void {
    if (this.from()) this.navigator.navigateForward('/scene/detail');
    else this.navigator.navigateBack('/scene/detail');
  }
}
