/*
 * Shows the trigger that was chosen for a new scene or automation and offers the kinds of its
 * first action. The trigger is read from the intelligent service each time the page is entered,
 * and the picture and words follow from that signal. Going back strips the trigger down to its
 * type before the page is left.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { stepPicture } from '../../../service/intelligent/device-states';
import { conditionWording, sentence } from '../../../service/intelligent/wording';
import type { SceneStep } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { ActionKindsComponent } from '../action-kinds/action-kinds.component';
import { EditorPage } from '../editor-page';

/** The second step to a new scene or automation: it has its trigger, and gets its first action. */
@Component({
  selector: 'app-action',
  template: `
    <vob-nav-bar [title]="'scene.action_setting' | translate" (iconClick)="onBack()" />
    <ion-content class="page">
      <h2 class="group-title">{{ 'scene.when' | translate }}</h2>
      <section class="group">
        <p class="row choice">
          <app-icon class="tile" [picture]="picture()" />
          <b class="row-label">{{ when() }}</b>
        </p>
      </section>
      <h2 class="group-title">{{ 'scene.follow_action' | translate }}</h2>
      <app-scene-action-kinds [isManual]="isManual()" (choose)="startAction($event, 'action')" />
    </ion-content>
  `,
  styleUrl: '../_step-page.scss',
  imports: [ShareModule, ActionKindsComponent],
})
export class ActionComponent extends EditorPage {
  private readonly texts = inject(TextService);

  /**
   * The empty type lets the computed values work before the page is first entered.
   */
  private readonly condition = signal<SceneStep>({ type: '' });
  protected readonly isManual = computed(() => this.condition().type === 'manual');
  protected readonly picture = computed(() => stepPicture(this.condition()));
  protected readonly when = computed(() => {
    const words = sentence(conditionWording(this.condition(), this.texts));
    // A manual trigger stands without the "when" in front.
    return this.isManual() ? words : this.texts.get('scene_condition.when') + words;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // The default comes first, so a type held by the service wins over it.
    this.condition.set({ type: '', ...this.intelligent.getCondition() });
  }

  /** The page before chooses the trigger anew. */
  override onBack(): void {
    const { type } = this.condition();
    // The action draft is dropped and the trigger loses its payload, so the earlier page starts
    // without the old choice. The record keeps `[{ type }]`, except for a timer, which leaves its
    // conditions empty.
    this.intelligent.setAction();
    this.intelligent.setCondition({ type });
    this.intelligent.changeCurrentScene({ conditions: type === 'timer' ? [] : [{ type }] });
    super.onBack();
  }

  protected override toEditor(): void {
    // Replaces the way to the editor declared in `EditorPage`: from here the editor lies ahead, at
    // the detail page.
    this.navigator.navigateForward('/scene/detail');
  }
}
