/*
 * Shows the keys of a device with the scenes they run, and changes those bindings. `bound` holds
 * them as last given by `load` or `news`, and `sceneList` joins them with the scenes. A press goes
 * to `onScene`, which unbinds, marks or binds; after a successful request `change` reads the
 * bindings again instead of editing `bound` itself. The subscriptions end with the component.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Observable } from 'rxjs';
import { GridSelectDialogComponent } from '../grid-select-dialog/grid-select-dialog.component';
import { CustomToastService } from '../../service/custom-toast.service';
import { GridSelectDialogService } from '../../service/grid-select-dialog.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import { IntelligentService } from '../../service/intelligent.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { SceneKeyFaceComponent } from '../scene-keys/scene-key-face.component';
import { type BoundKey, type SceneKey, SceneKeysService } from '../scene-keys/scene-keys.service';

/**
 * Binds scenes to the keys of a device. A free key offers the
 * scenes that no other key runs; a bound one is marked first, and loses its scene with the next press.
 */
@Component({
  selector: 'remote-controller-circle',
  templateUrl: './remote-controller-circle.component.html',
  styleUrl: './remote-controller-circle.component.scss',
  providers: [GridSelectDialogService],
  imports: [GridSelectDialogComponent, SceneKeyFaceComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RemoteControllerCircleComponent implements OnInit {
  private readonly destroyed = inject(DestroyRef);
  private readonly discover = inject(DiscoverHelperService);
  private readonly intelligent = inject(IntelligentService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly picker = inject(GridSelectDialogService);
  private readonly sceneKeys = inject(SceneKeysService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  readonly deviceId = input.required<string>();

  readonly device = computed(() => this.uiData.getDeviceById(this.deviceId()));
  private readonly bound = signal<readonly BoundKey[]>([]);
  readonly sceneList = computed(() => this.sceneKeys.withScenes(this.bound()));
  /**
   * Elements of the keys that have had their first press; the next press on one of them unbinds
   * it.
   */
  readonly wantDelete = signal<readonly number[]>([]);

  ngOnInit(): void {
    this.initSceneList();
    const device = this.device();
    if (!device) return;
    // What arrives this way replaces `bound` but leaves the marks as they are.
    this.sceneKeys
      .news(device)
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe((keys) => this.bound.set(keys));
  }

  async onScene({ element, scene }: SceneKey): Promise<void> {
    const device = this.device();
    if (!device || !this.discover.canDeviceEdit(device)) return;
    // This comes before the test for a scene, because a marked key still has one: the other way
    // round, it would be marked again and never unbound.
    if (this.wantDelete().includes(element)) {
      this.change(this.sceneKeys.unbind(device, element));
    } else if (scene) {
      this.wantDelete.update((elements) => [...elements, element]);
    } else {
      const sceneId = await this.onSelectScene();
      // The picker may have stood open for a while, so the device is checked once more before
      // anything is sent.
      if (!sceneId || !this.discover.canDeviceEdit(device)) return;
      this.change(this.sceneKeys.bind(device, element, sceneId));
    }
  }

  private async onSelectScene(): Promise<string | undefined> {
    // A function and not a value, because `ensure` may bring in scenes: the list has to be worked
    // out again after it.
    const free = () => {
      // A key without a scene adds undefined here, which equals no scene's id.
      const bound = this.sceneList().map(({ scene }) => scene?.id);
      return this.intelligent.getSceneList().filter(({ id }) => !bound.includes(id));
    };
    const { here } = this.navigator;
    // `ensure` is asked only when nothing is free. If its answer is falsy, the picker stays shut;
    // otherwise it opens, even if the list is still empty.
    if (!free().length && !(await this.knowledge.ensure(here, 'scenes'))) return undefined;
    const { confirmed, value } = await this.picker.open({
      title: 'scene.action_manual',
      position: 'bottom',
      list: free().map(({ id, name, icon }) => ({
        value: id,
        label: name,
        isName: true,
        icon: icon || 'at-home',
      })),
      empty: 'scene.no_scene',
    });
    return confirmed ? value : undefined;
  }

  private change(isDone: Observable<boolean>): void {
    isDone.pipe(takeUntilDestroyed(this.destroyed)).subscribe((done) => {
      // The toast waits for the new reading, so it comes after `bound` has been set. When `done`
      // is false, bindings and marks stay as they were.
      if (done) this.initSceneList(() => this.toast.showSuccessMessageToast('set'));
    });
  }

  private initSceneList(onLoaded?: () => void): void {
    const device = this.device();
    if (!device) return;
    this.sceneKeys
      .load(device)
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe((keys) => {
        this.bound.set(keys);
        // Marks must not outlive a reading. If key 2 kept its mark after losing its scene, the
        // next press would unbind it again instead of offering scenes.
        this.wantDelete.set([]);
        onLoaded?.();
      });
  }
}
