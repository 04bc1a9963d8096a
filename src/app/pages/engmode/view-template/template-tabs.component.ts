/*
 * Shows one template in four tabs, all derived from the single content input. Rooms, floors, scene
 * lists and panel faces are computed, so new content redraws them without any loading here. The
 * tab and the two inner indexes are the state kept here, and a change of the main tab or the room
 * scrolls back to the top.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { SceneKeyFaceComponent } from '../../../components/scene-keys/scene-key-face.component';
import { SCENE_CONTROLLER } from '../../../service/device/type-derivation';
import type { TemplateDevice, WorkingContent } from '../../../service/model/template';
import { frameByFrame, groupsByFrame } from '../../../utils/frame-by-frame';
import { sceneTone } from '../../scene/scene-tone';
import { ShareModule } from '../../share/share.module';
import { ChannelPlaceComponent } from '../wizard/channel-place.component';
import { isScenePanel, keysOf } from '../wizard/key-bindings';

const TABS = ['room_equipment', 'equipment_name', 'intelligence', 'scene_btn'] as const;
const PER_FRAME = 6;
/** What a home calls a scene controller. */
const CONTROLLER = { type: 'SceneSwitch_6gang', modelId: SCENE_CONTROLLER } as const;

/** All that a template holds, in four views. */
@Component({
  selector: 'app-template-tabs',
  templateUrl: './template-tabs.component.html',
  styleUrl: './template-tabs.component.scss',
  imports: [ShareModule, ChannelPlaceComponent, RoomPictureComponent, SceneKeyFaceComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TemplateTabsComponent {
  readonly content = input.required<WorkingContent>();

  private readonly page = viewChild.required(IonContent);

  protected readonly tabs = TABS;
  protected readonly sceneTone = sceneTone;
  protected readonly activeTab = signal<(typeof TABS)[number]>(TABS[0]);
  protected readonly deviceActiveTab = signal(0);
  protected readonly sceneActiveTab = signal(0);

  protected readonly rooms = computed(() => this.content().rooms);
  /** As they were saved, like all that stands on them; a room is shown also where its floor is missing. */
  protected readonly floors = groupsByFrame(() => {
    // The Set drops repeats and keeps the order of insertion: constructed floors come first, then
    // those that only a room names. With '1F' constructed and rooms on '2F' and '1F' the result is
    // '1F', '2F'.
    const names = new Set([
      ...this.content().constructedRooms.map(({ name }) => name),
      ...this.rooms().map(({ floor }) => floor),
    ]);
    return [...names].map((name) => ({
      name,
      entries: this.rooms().filter(({ floor }) => floor === name),
    }));
  }, PER_FRAME);
  protected readonly typedDevices = computed(
    () => this.rooms()[this.deviceActiveTab()]?.devices ?? [],
  );
  protected readonly smart = computed(() => [
    { text: 'scene.manual', list: this.content().scenes },
    { text: 'scene.intellect', list: this.content().automation },
  ]);

  private readonly panels = computed(() => this.content().devices.filter(isScenePanel));
  private readonly drawn = frameByFrame(this.panels, PER_FRAME, this.activeTab);
  /**
   * A 'SceneController' is drawn with the look of CONTROLLER, yet its keys and scenes still come
   * from the panel itself.
   */
  protected readonly faces = computed(() =>
    this.drawn().map((panel) => ({
      panel,
      device: panel.type === 'SceneController' ? CONTROLLER : panel,
      keys: keysOf(panel).map((element) => ({ element, scene: this.sceneOf(panel, element) })),
    })),
  );

  constructor() {
    effect(() => {
      // These two are read only to make the effect depend on them; without the reads a change of
      // tab would not scroll.
      this.activeTab();
      this.deviceActiveTab();
      void this.page().scrollToTop();
    });
  }

  /** "TouchPanelGateway" is wider than its place: it may break between its words. */
  protected breakable(name = ''): string {
    return name.replace(/([a-z])([A-Z])/g, '$1\u200b$2');
  }

  private sceneOf(panel: TemplateDevice, key: number) {
    // Keys count from 1 and the list from 0. In [1, 2, 'Away'] key 3 finds 'Away', while key 1
    // finds the number 1 and so counts as free.
    const name = panel.scenes?.[key - 1];
    if (typeof name !== 'string') return undefined;
    // A name without a matching scene is still shown, as an object with the name alone.
    return this.content().scenes.find((scene) => scene.name === name) ?? { name };
  }
}
