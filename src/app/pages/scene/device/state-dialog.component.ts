/*
 * Picks a way of asking for an entry's state and emits one payload, whichever way was used.
 * Devices with a level get the slider, the air sensor a list of limits followed by a wheel, and
 * the others tiles or a list, depending on how many states they have. The choices come from
 * state-choices, and the answers meet in one method that clears the tiles and emits. The caller
 * opens the dialog through its show method and listens for the result.
 */
import {
  ChangeDetectionStrategy,
  Component,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { BaseDialogComponent } from '../../../components/base-dialog/base-dialog.component';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { type Tone, onTone, takesLevel } from '../../../service/intelligent/device-states';
import type { Equipment } from '../../../service/model/device';
import type { StepPayload } from '../../../service/model/scene';
import { LevelDialogComponent } from '../level-dialog/level-dialog.component';
import { SceneOrbComponent } from '../orb/scene-orb.component';
import {
  AIR_LIMITS,
  type AirLimit,
  type StateChoice,
  actionChoices,
  hintFor,
  triggerChoices,
} from './state-choices';

interface Tiles {
  title: string;
  hint?: string;
  entry: Equipment;
  tone: Tone;
  /**
   * One or two; longer sets go to the list.
   */
  choices: StateChoice[];
}

/** Asks for the state of a device that was picked, in the way that fits it: tiles, a list, a wheel or a slider. */
@Component({
  selector: 'app-scene-state-dialog',
  templateUrl: './state-dialog.component.html',
  styleUrl: './state-dialog.component.scss',
  imports: [
    BaseDialogComponent,
    ChoiceSheetComponent,
    LevelDialogComponent,
    SceneOrbComponent,
    TranslatePipe,
    WheelPickerComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StateDialogComponent {
  readonly chosen = output<StepPayload>();

  /**
   * Required, as is the slider: reading it before the view exists throws, so show must not be
   * called earlier.
   */
  private readonly list = viewChild.required(ChoiceSheetComponent);
  private readonly slider = viewChild.required(LevelDialogComponent);
  /**
   * Found by place, so the template has to hold one wheel for each item of limits, in the same
   * order.
   */
  private readonly wheels = viewChildren<WheelPickerComponent<number>>(WheelPickerComponent);
  protected readonly limits = AIR_LIMITS;
  /**
   * Null while no tiles are asked for.
   */
  protected readonly tiles = signal<Tiles | null>(null);

  show(title: string, entry: Equipment, isCondition: boolean): void {
    // Asked first, so a device that takes a level never gets to tiles or list, as a trigger or as
    // an action.
    if (takesLevel(entry)) {
      return this.slider().show(title, undefined, (Level) => this.choose({ Level }));
    }
    if (entry.type === 'AirQualitySensor') return this.showLimits(title);
    const choices = (isCondition ? triggerChoices : actionChoices)(entry);
    const hint = hintFor(entry);
    // A door sensor with open and closed fits on tiles; a fall detector with its seven states goes
    // to the list.
    if (choices.length <= 2)
      return this.tiles.set({ title, hint, entry, choices, tone: onTone(entry) });
    this.list().show(
      {
        title,
        isTitleName: true,
        hint,
        choices: choices.map(({ label, payload }) => ({ label, value: payload })),
      },
      (payload) => this.choose(payload),
    );
  }

  /**
   * Clears the tiles before emitting, so listeners find them gone already. For the slider, the
   * list and the wheels they were not set by this call of show, and clearing changes nothing.
   */
  protected choose(payload: StepPayload): void {
    this.tiles.set(null);
    this.chosen.emit(payload);
  }

  /**
   * The field becomes the key: 60 for the upper humidity limit gives { HumidityUpper: 60 }.
   */
  protected chooseLimit({ field }: AirLimit, value: number): void {
    this.choose({ [field]: value });
  }

  private showLimits(title: string): void {
    // The value of a choice is its place in AIR_LIMITS, which then picks both the wheel and its
    // starting value. Nothing is emitted yet.
    const choices = AIR_LIMITS.map(({ label }, value) => ({ label, value }));
    this.list().show({ title, isTitleName: true, choices }, (place) =>
      this.wheels()[place].show(AIR_LIMITS[place].start),
    );
  }
}
