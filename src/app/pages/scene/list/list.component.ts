import { Component, computed, inject } from '@angular/core';
import { getDeviceType } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import type { KeyBinding } from '../../../service/model/device';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { isEqual } from '../../../utils/is-equal';
import { ShareModule } from '../../share/share.module';
import { type RunnableScene, SceneStore } from '../detail/scene-store';
import { EditorPage } from '../editor-page';

/** The choice of the manual scene that an automation runs. */
@Component({
  selector: 'app-list',
  templateUrl: './list.component.html',
  styleUrl: './list.component.scss',
  imports: [ShareModule],
})
export class ListComponent extends EditorPage {
  private readonly store = inject(SceneStore);
  protected readonly uiData = inject(UIDataService);

  protected readonly scenes = frameByFrame(() => this.store.runnable());

  private readonly onKeys = computed(
    () =>
      this.uiData
        .getDevices()
        .filter((device) => getDeviceType(device) === 'scene')
        .flatMap(({ payload }) => Object.values(payload ?? {}) as (KeyBinding | null)[])
        .flatMap((key) => Number(key?.sceneId) || []),
    { equal: isEqual },
  );

  /** Switches know a scene by the gateway's number. */
  protected isOnKey({ id, reportId }: RunnableScene): boolean {
    return this.onKeys().includes(Number(reportId ?? id));
  }

  protected onSelectScene({ id, name }: RunnableScene): void {
    this.finish(() => this.putAction({ ...this.intelligent.getAction(), id, name }));
  }
}
