/*
 * Edits the state of one device as a map of texts by field, under the rules of device-values.
 * Entering the page finds the device part and fills `record` and `values`; `view` is derived from
 * these two, so a change replaces `values` and the rows, locks and temperatures follow. Saving
 * turns the map into a payload, which goes into one entry of the timer list if there is such a
 * list, and otherwise into the scene step. The handlers for changing and saving assert that
 * `record` is set, so a device without values has to be left again.
 */
import {
  Component,
  computed,
  inject,
  input,
  numberAttribute,
  signal,
  viewChild,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import { getThermostatMultiEquipmentName } from '../../../service/device/show-type';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { onTone, payloadFor, stepPicture } from '../../../service/intelligent/device-states';
import type { DeviceRecord } from '../../../service/model/device';
import type { StepPayload } from '../../../service/model/scene';
import { ShareModule } from '../../share/share.module';
import { EditorPage } from '../editor-page';
import { SceneOrbComponent } from '../orb/scene-orb.component';
import * as rules from './device-values';

/** The state that a thermostat, an air conditioner or a light is to take: in a scene, or at a time of its timer. */
@Component({
  selector: 'app-device-panel',
  templateUrl: './device-panel.component.html',
  styleUrl: './device-panel.component.scss',
  imports: [ShareModule, ChoiceSheetComponent, SceneOrbComponent, WheelPickerComponent],
})
export class DevicePanelComponent extends EditorPage implements ViewDidEnter {
  private readonly uiData = inject(UIDataService);

  /** The id. The parts of a thermostat share it, and differ in their type. */
  readonly device = input('');
  /**
   * Empty matches the first part that has the id.
   */
  readonly type = input('');
  readonly switchIndex = input(1, { transform: numberAttribute });
  /** "HH:mm" of a timer's state. */
  readonly time = input('');

  private readonly sheet = viewChild.required(ChoiceSheetComponent);
  private readonly record = signal<DeviceRecord | undefined>(undefined);
  protected readonly values = signal<rules.Values>({});
  /**
   * The values are texts and "0" is truthy, hence the way through a number.
   */
  protected readonly isOn = computed(() => !!Number(this.values()['status']));
  protected readonly title = computed(() => this.time() || this.record()?.name);

  /**
   * Undefined until a record is set. A field without a value matches no option and gives its row
   * no word, and a missing temperature makes `degrees` NaN. Locks follow the values: with workMode
   * "7" an air conditioner locks its temperature and ThemorstatESM.
   */
  protected readonly view = computed(() => {
    const [device, values] = [this.record(), this.values()];
    if (!device) return undefined;
    const locked = rules.lockedFields(device, values);
    return {
      picture: stepPicture({ type: 'device', device }),
      tone: this.isOn() ? onTone(device) : ('rest' as const),
      rows: rules.optionRows(device).map((row) => ({
        ...row,
        word: row.options.find(({ value }) => value === values[row.field])?.word,
        isLocked: locked.includes(row.field),
      })),
      temperature: rules.hasTemperature(device) && {
        degrees: Number(values[rules.TEMPERATURE]),
        otherwise: rules.isRemote(device) ? 'scene_panel.unset' : 'scene_panel.unchanged',
        isLocked: locked.includes(rules.TEMPERATURE),
        choices: rules
          .temperatureOptions(device, values)
          .map((value) => ({ value, label: `${value}℃` })),
      },
      light: rules.isLight(device) && {
        temp: Number(values['lightTemp']),
        level: Number(values['lightLevel']),
      },
    };
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const device = this.uiData
      .getDeviceParts(this.device())
      .find(({ type }) => !this.type() || type === this.type());
    if (!device || !rules.hasValues(device)) return;
    // A payload is taken over just when an existing step is edited. A new one starts from what
    // `startValues` chooses for the kind of device.
    const isEdited = this.intelligent.getMotion().type === 'edit';
    const stored = isEdited ? this.intelligent.getAction().payload : undefined;
    this.record.set({ ...device, name: getThermostatMultiEquipmentName(device) || device.name });
    this.values.set(rules.startValues(device, stored, this.switchIndex()));
  }

  /**
   * Without a record there is nothing to edit. Going back waits until the page has fully entered,
   * so that it doesn't cut into the running transition.
   */
  ionViewDidEnter(): void {
    if (!this.record()) this.onBack();
  }

  /**
   * Undefined stays undefined and unsets the field, while 0 becomes "0" and counts as a choice.
   */
  protected onChangeValue(field: string, value?: string | number): void {
    this.values.update((values) =>
      rules.withValue(this.record()!, values, field, value?.toString()),
    );
  }

  protected onSelectOption({ field, name, options }: rules.OptionRow): void {
    // Choosing this unsets the field, which `stateOf` then leaves out of the payload. A remote
    // doesn't get it, as it needs a value to send.
    const keep = { value: undefined, word: 'unchanged' };
    const choices = [...(rules.isRemote(this.record()!) ? [] : [keep]), ...options].map(
      ({ value, word }) => ({ value, label: `scene_panel.${word}` }),
    );
    // Choosing the marked value again must change nothing: for an air conditioner, setting the
    // same workMode once more would drop the temperature.
    const marked = this.values()[field];
    this.sheet().show(
      { title: `scene_panel.${name}`, choices, value: marked, hasCancel: true },
      (value) => value !== marked && this.onChangeValue(field, value),
    );
  }

  /**
   * The two fields are set one after the other, each on top of the result before. A 0 is raised to
   * 1, the least that `startValues` gives too.
   */
  protected onLightConfirm(light: Record<'lightTemp' | 'lightLevel', number>): void {
    for (const field of rules.LIGHT_FIELDS) this.onChangeValue(field, Math.max(1, light[field]));
  }

  protected onSave(): void {
    const device = this.record()!;
    const state = rules.stateOf(device, this.values(), this.switchIndex());
    const timers = this.intelligent.getTimerList();
    if (!timers.length) return this.finish(() => this.saveAction(device, state));
    const { index } = this.intelligent.getMotion();
    // Copies the list with one entry changed: with three timers and index 1, the middle one gets
    // the state and the others stay the same objects.
    const changed = timers.map((each, place) =>
      place === index ? { ...each, payload: state } : each,
    );
    this.finish(
      () => this.intelligent.setTimerList(changed),
      () => this.onBack(),
    );
  }

  /**
   * `stateOf` gives a light's status as a plain number, so it is put under its channel here:
   * channel 2 switched on becomes { 2: 1 }. Switched off, the payload is just { 2: 0 } as status,
   * without level or temperature. Other devices get their form from `payloadFor`.
   */
  private saveAction(device: DeviceRecord, state: StepPayload): void {
    const { id, name } = device;
    const switchIndex = this.switchIndex();
    this.intelligent.saveDevice(
      rules.isLight(device)
        ? {
            id,
            name,
            payload: { ...state, status: { [switchIndex]: Number(state.status) } },
            device: { ...device, switchIndex },
          }
        : { id, name, payload: payloadFor(device, state), device },
    );
  }
}
