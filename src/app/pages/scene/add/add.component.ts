/*
 * Offers what can be made and starts the chosen one. The `type` input narrows the sections and
 * picks the title, while `from` matters just for the way back. A choice becomes the type of the
 * condition held by the intelligent service, and its entry in `CHOICES` names the page that comes
 * next. Entering the page clears the scene first, so each choice starts from a clean record.
 */
import { stepPage } from '../../../service/engmode/steps';
import { Component, computed, inject, input } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { IntelligentService } from '../../../service/intelligent.service';
import type { SceneKind } from '../../../service/intelligent/editing-state';
import { NavigatorService, type PageParams } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';
import { TRIGGER_KINDS } from '../condition/trigger-kinds';
import { KindPictureComponent } from '../kind-picture/kind-picture.component';

/** What can be made: its words under "scene.", and the first page on the way. */
const CHOICES = {
  manual: ['action_click', '/scene/action', { type: 'manual' }],
  ...TRIGGER_KINDS,
  linkage: ['add_linkage_tip', '/scene/linkage-detail', {}],
  'light-group': ['add_light_group_tip', '/scene/light-group', {}],
} as const satisfies Record<string, readonly [string, string, PageParams]>;
type Choice = keyof typeof CHOICES;

/** `title` is the page's while the section stands alone. */
const SECTIONS: readonly { kind: SceneKind; title: string; heading: string; choices: Choice[] }[] =
  [
    { kind: 'scene', title: 'add_scene', heading: 'add_manual', choices: ['manual'] },
    {
      kind: 'automation',
      title: 'add_auto',
      heading: 'add_intellect',
      choices: ['timer', 'sensor', 'device'],
    },
    { kind: 'linkage', title: 'add_linkage', heading: 'add_linkage2', choices: ['linkage'] },
    {
      kind: 'light-group',
      title: 'add_light_group',
      heading: 'add_light_group2',
      choices: ['light-group'],
    },
  ];

/** The choice of what to make: a scene, an automation, a linkage or a light group. */
@Component({
  selector: 'app-add',
  templateUrl: './add.component.html',
  styleUrl: './add.component.scss',
  imports: [ShareModule, KindPictureComponent],
})
export class AddComponent implements ViewWillEnter {
  private readonly discover = inject(DiscoverHelperService);
  private readonly uiData = inject(UIDataService);
  private readonly intelligent = inject(IntelligentService);
  private readonly navigator = inject(NavigatorService);

  /** The one kind that is offered; all without it. */
  readonly type = input('');
  readonly from = input('');

  protected readonly choices = CHOICES;
  /**
   * An empty or unknown `type` matches no section and falls back to the general title.
   */
  protected readonly title = computed(
    () => SECTIONS.find(({ kind }) => kind === this.type())?.title ?? 'add_intelligence',
  );
  /**
   * The two filters work together: a linkage that is asked for by `type` is still left out where
   * linkages aren't supported. An unknown `type` gives no sections.
   */
  protected readonly sections = computed(() =>
    SECTIONS.filter(({ kind }) => !this.type() || kind === this.type()).filter(
      ({ kind }) => kind !== 'linkage' || this.intelligent.supportLinkage(),
    ),
  );

  ionViewWillEnter(): void {
    // Runs on a return from a later page too, so what was begun there is dropped.
    this.intelligent.cleanScene();
  }

  onBack(): void {
    // Coming from home wins over the keeper; the keeper is asked only for other origins.
    if (this.from() === 'home') this.navigator.navigateBack('/myHome');
    else
      this.navigator.navigateBack(
        this.uiData.keeper() === 'template' ? stepPage('add-scene') : '/scene',
      );
  }

  protected onCreateScene(choice: Choice): void {
    // Has to come before anything is set: without the right to edit, neither the condition nor the
    // page changes.
    if (!this.discover.canEdit()) return;
    const [, page, param] = CHOICES[choice];
    // Set before leaving, as the next page may read it: for "manual", `/scene/action` finds that
    // type and shows the trigger without its "when".
    this.intelligent.setCondition({ type: choice });
    this.navigator.navigateForward(page, param);
  }
}
