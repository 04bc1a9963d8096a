import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  output,
} from '@angular/core';
import { IconComponent } from '../icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { SCENE_CONTROLLER } from '../../service/device/type-derivation';
import type { DeviceRecord } from '../../service/model/device';
import { isRound, keyPlaces } from './key-places';

interface FaceKey {
  element: number;
  scene?: { name: string; icon?: string };
}

/** The face of a device with scene keys, each where it is on the wall, with the scene that it runs. */
@Component({
  selector: 'app-scene-key-face',
  templateUrl: './scene-key-face.component.html',
  styleUrl: './scene-key-face.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '[class.round]': 'isRound()',
    '[class.plan]': 'isPlan()',
    '[class.controller]': 'device().modelId === controller',
    '[style.--columns]': 'keys().length / 2',
  },
})
export class SceneKeyFaceComponent<Key extends FaceKey> {
  readonly device = input.required<Pick<DeviceRecord, 'type' | 'modelId'>>();
  readonly keys = input.required<readonly Key[]>();
  /** The elements of the keys whose next press takes their scene away. */
  readonly marked = input<readonly number[]>([]);
  /** The device is only planned: its free keys show their numbers. */
  readonly numbered = input(false, { transform: booleanAttribute });
  /** A picture: no key can be pressed. */
  readonly shownOnly = input(false, { transform: booleanAttribute });
  readonly press = output<Key>();

  protected readonly controller = SCENE_CONTROLLER;
  protected readonly isRound = computed(() => isRound(this.device().type));
  protected readonly isPlan = computed(() => this.numbered() && !this.isRound());
  protected readonly places = computed(() => keyPlaces(this.device().type, this.keys().length));
}
