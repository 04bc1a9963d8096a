import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IconComponent } from '../icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { SCENE_CONTROLLER } from '../../service/device/type-derivation';
import type { DeviceRecord } from '../../service/model/device';
import { isRound, keyPlaces } from './key-places';
import type { SceneKey } from './scene-keys.service';

/** The face of a device with scene keys, each where it is on the wall, with the scene that it runs. */
@Component({
  selector: 'app-scene-key-face',
  templateUrl: './scene-key-face.component.html',
  styleUrl: './scene-key-face.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '[class.round]': 'isRound()',
    '[class.controller]': 'device().modelId === controller',
    '[style.--columns]': 'keys().length / 2',
  },
})
export class SceneKeyFaceComponent {
  readonly device = input.required<Pick<DeviceRecord, 'type' | 'modelId'>>();
  readonly keys = input.required<readonly SceneKey[]>();
  /** The elements of the keys whose next press takes their scene away. */
  readonly marked = input<readonly number[]>([]);
  readonly press = output<SceneKey>();

  protected readonly controller = SCENE_CONTROLLER;
  protected readonly isRound = computed(() => isRound(this.device().type));
  protected readonly places = computed(() => keyPlaces(this.device().type, this.keys().length));
}
