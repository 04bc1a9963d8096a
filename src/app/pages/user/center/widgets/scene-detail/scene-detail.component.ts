/*
 * Supplies the shared picker with the user's scenes in one list without rooms. The base class does
 * the adding, ordering and saving; only the judgement of a successful reply is stricter here.
 */
import { Component, computed, inject } from '@angular/core';
import { IntelligentService } from '../../../../../service/intelligent.service';
import { EMPTY_REPLY, type Result } from '../../../../../service/model/result';
import type { Visit } from '../../../../../utils/visit';
import { ShareModule } from '../../../../share/share.module';
import { NameStripComponent } from '../../shared/name-strip.component';
import { ItemTileComponent } from '../item-tile.component';
import { sceneItem } from '../widget-items';
import { WidgetPicker } from '../widget-picker';

/** Puts manual scenes on a widget. */
@Component({
  selector: 'app-scene-detail',
  templateUrl: '../widget-picker.html',
  styleUrl: '../widget-picker.scss',
  imports: [ShareModule, ItemTileComponent, NameStripComponent],
})
export class SceneDetailComponent extends WidgetPicker {
  private readonly scenes = inject(IntelligentService);

  protected readonly words = {
    title: 'scene_ctl',
    noItems: 'no_scene_in_widget',
    all: 'all_scene',
    noMore: 'no_more_scene',
  };
  /**
   * No `roomId` is given, and `roomNames` stays empty as in the base class, so `activeIndex` has
   * no effect here.
   */
  protected readonly offers = computed(() =>
    this.scenes
      .getSceneList()
      .map(sceneItem)
      .map((item) => ({ label: item.name, item })),
  );
  protected readonly asItem = sceneItem;

  /** For scenes only the empty body says that the card is stored. */
  protected override onSaved(reply: Result, visit: Visit): void {
    // With another message nothing is told and the page stays; the base class has already taken
    // the waiting message away.
    if (reply.message === EMPTY_REPLY) super.onSaved(reply, visit);
  }
}
