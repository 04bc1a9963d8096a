/*
 * Edits one timer of a device: a list of states, each with a time and values, and the days on
 * which they apply. The timer comes from `IntelligentService`, and the page keeps its own copy in
 * signals. For the values and the days it sends the user to other pages: `handOn` puts the copy
 * into the service before leaving, and `takeBack` fetches it on return. Saving first makes sure
 * that the device's actions can be built, then writes through `records`, where `withFields` builds
 * them again for sending.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { from, of, switchMap } from 'rxjs';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import type { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { getThermostatMultiEquipmentName } from '../../../service/device/show-type';
import { InfraredService } from '../../../service/infrared.service';
import { timerLimit } from '../../../service/intelligent/catalogue';
import * as rules from '../../../service/intelligent/device-timer';
import { lacksInfraredCode } from '../../../service/intelligent/stored-form';
import { getRepeatTimeText } from '../../../service/intelligent/weekdays';
import type {
  DeviceTimerState,
  EditingScene,
  SceneStep,
  Weekdays,
} from '../../../service/model/scene';
import type { Records, Sent } from '../../../service/writes/records';
import { isEqual } from '../../../utils/is-equal';
import type { KeyOf } from '../../../utils/lay-over';
import { isRecord } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { defaultName } from '../detail/editor-rules';
import { GatewayEditor } from '../gateway-editor';
import { SceneOrbComponent } from '../orb/scene-orb.component';
import { shownStates } from '../panel-timer/timed-state';

/** A timer as this page edits it. */
interface Plan {
  id: string;
  name: string;
  states: DeviceTimerState[];
  days: Weekdays;
}

const planOf = (timer: EditingScene): Plan => ({
  id: timer.id,
  name: timer.name,
  states: rules.statesOf(timer),
  days: rules.daysOf(timer),
});
/** A device has one state at a time. */
const timeOf: KeyOf = (entry) => (isRecord(entry) ? String(entry['time']) : undefined);

/** One timer of a device: the current scene of `IntelligentService`, as up to five states in a day. */
@Component({
  selector: 'app-panel-timer-detail',
  templateUrl: './panel-timer-detail.component.html',
  styleUrl: './panel-timer-detail.component.scss',
  imports: [ShareModule, DeviceGoneComponent, SceneOrbComponent, TimePickerComponent],
})
export class PanelTimerDetailComponent extends GatewayEditor<Plan> {
  private readonly infrared = inject(InfraredService);

  readonly deviceId = input('');
  readonly type = input('');

  /**
   * Taken once, when the page is made. `handOn` later replaces the current scene in the service,
   * but this stays the timer that was opened, with its id and name.
   */
  protected readonly timer = this.intelligent.getCurrentScene();
  /**
   * One device id can stand for several parts, so the type picks the right one. Undefined when the
   * device isn't there.
   */
  protected readonly device = computed(() =>
    this.uiData.getDeviceParts(this.deviceId()).find(({ type }) => type === this.type()),
  );
  /**
   * A remote-controlled device takes its room from the device in `irDeviceId`.
   */
  protected readonly roomId = computed(() =>
    this.uiData.getDeviceRoomId(this.device()?.irDeviceId ?? this.deviceId()),
  );

  private readonly states = signal<DeviceTimerState[]>([]);
  private readonly days = signal(rules.daysOf(this.timer));
  private readonly plan = computed(() => ({ states: this.states(), days: this.days() }));
  /**
   * The plan as first shown. Unset, it marks the first entry; later it is what `isChanged`
   * compares with and what a save starts from.
   */
  private readonly firstPlan = signal<Pick<Plan, 'states' | 'days'> | undefined>(undefined);
  /**
   * Kept after the first attempt to save, so that another attempt uses the same name and doesn't
   * work out a new one.
   */
  private newName?: string;
  protected readonly isChanged = computed(() => !isEqual(this.plan(), this.firstPlan()));
  protected readonly shown = computed(() =>
    shownStates(this.states(), this.device() ?? {}, this.texts),
  );
  protected readonly hasRoom = computed(() => this.states().length < rules.MAX_STATES);
  protected readonly daysText = computed(() =>
    getRepeatTimeText(rules.repeatOf(this.days()), this.texts),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // This hook also runs on return from the pages of values and days. Reading the stored timer
    // again then would throw away the user's changes.
    if (this.firstPlan()) return this.takeBack();
    const stored = rules.statesOf(this.timer);
    // A new timer opens with one state already in it. `firstPlan` is set after that, so this state
    // doesn't count as a change.
    this.states.set(stored.length ? stored : rules.withNewState([], this.device() ?? {}));
    this.firstPlan.set(this.plan());
  }

  protected onAddState(): void {
    this.states.update((states) => rules.withNewState(states, this.device()!));
  }

  protected onDeleteState(index: number): void {
    this.states.update((states) => states.toSpliced(index, 1));
  }

  /**
   * A time that another state already has is refused, and the state keeps its old one. Otherwise
   * the list is sorted again, so the state may move to another index.
   */
  protected onEditTime(index: number, picker: TimePickerComponent): void {
    const states = this.states();
    picker.show('scene.time', states[index].time, (time) => {
      if (states.some((other, place) => place !== index && other.time === time)) {
        return this.toast.showErrorToast('security_timer_same_time');
      }
      this.states.set(rules.inOrder(states.with(index, { ...states[index], time })));
    });
  }

  protected onEditDevice(index: number): void {
    const { time, payload } = this.states()[index];
    // Besides all states, the service is told which one is being edited and its present values;
    // `takeBack` picks up the result on return.
    this.handOn();
    this.intelligent.setMotion({ target: 'action', type: 'edit', index });
    this.intelligent.setAction({ id: this.deviceId(), type: 'device', payload });
    const params = { device: this.deviceId(), type: this.type(), time };
    this.navigator.navigateForward('/scene/device_panel', params);
  }

  protected onEditRepeatTime(): void {
    this.handOn();
    this.navigator.navigateForward('/scene/panel_repeat');
  }

  protected get records(): Records<Plan> {
    const { api, calls } = this;
    return {
      kind: 'timer',
      list: () => this.timers().map(planOf),
      renew: () => calls.renew('automation'),
      keyOf: timeOf,
      // Adding and editing send the same fields, built by `withFields`; editing puts the timer's
      // id in front.
      add: (plan) =>
        this.withFields(plan, (...fields) =>
          calls.write(() => api.addAutomation(...fields), 'automation/add/rsp'),
        ),
      edit: (plan) =>
        this.withFields(plan, (...fields) =>
          calls.write(() => api.editAutomation(Number(plan.id), ...fields), 'automation/edit/rsp'),
        ),
      delete: (id) => calls.write(() => api.deleteAutomation(Number(id)), 'automation/del/rsp'),
    };
  }

  async onSave(): Promise<void> {
    const { id, name } = this.timer;
    // Only a stored timer can be left unsaved as unchanged: a new one is worth saving with the
    // state it opened with.
    if (id && !this.isChanged()) return this.navigator.pop();
    const all = this.uiData.getAutomations();
    // The limit concerns new timers only; for a stored one this is false.
    const limit = !id && timerLimit(all);
    if (limit) return this.toast.showErrorToast(limit);
    // The actions are built here just to see whether they can be had: without the device or a
    // remote's codes the save ends before any write. The result isn't kept.
    if (!this.canWrite() || !(await this.actions(this.states()))) return;
    const isTaken = (wanted: string) => all.some((other) => other.name === wanted);
    const named = { id, name: name || (this.newName ??= defaultName(rules.TIMER_NAME, isTaken)) };
    // Both plans bear the same id and name, so they can differ only in states and days.
    await this.save({ ...named, ...this.plan() }, { ...named, ...this.firstPlan()! });
  }

  protected recordId(): string {
    return this.timer.id;
  }

  /** Sends it with the codes of a remote. */
  private withFields(
    { id, name, states, days }: Plan,
    send: (...fields: Parameters<CmdApiService['addAutomation']>) => Sent,
  ): Sent {
    // The order matters beyond looks: the first state's time becomes the timer's start. States at
    // 22:00 and 07:00 give a start of 07:00.
    const inOrder = rules.inOrder(states);
    return from(this.actions(inOrder)).pipe(
      switchMap((actions) => {
        // Nothing is sent without actions. The caller still gets an answer in the usual form, with
        // a code and no body.
        if (!actions) return of({ code: 2009, body: undefined });
        const timer = { id, name, start: inOrder[0].time, days, actions };
        const form = rules.timerForm(timer, this.texts);
        const { trigger, action, validTime, logic, icon } = form;
        return send(form.name, trigger, action, validTime, logic, icon);
      }),
    );
  }

  private timers(): EditingScene[] {
    return this.uiData.getDeviceTimerList(this.deviceId(), this.type());
  }

  /** The pages of the values and of the days work on the editing state. */
  private handOn(): void {
    const payload = { time: this.states()[0].time, ...rules.repeatOf(this.days()) };
    // Gives the service the states; the days travel in the scene's condition below, where `daysOf`
    // finds them again.
    this.intelligent.setTimerList(this.states());
    this.intelligent.setCurrentScene({
      ...this.timer,
      conditions: [{ type: 'timer', deviceTimer: 1, payload }],
    });
  }

  private takeBack(): void {
    const states = this.intelligent.getTimerList();
    // An empty list means that nothing was handed on, so the page keeps what it has.
    if (!states.length) return;
    this.states.set(states);
    this.days.set(rules.daysOf(this.intelligent.getCurrentScene()));
    // While it has any, the page of the values takes every device for a timer's.
    this.intelligent.setTimerList();
  }

  /** Nothing when a remote's codes can't be had: the user has heard why. */
  private async actions(states: DeviceTimerState[]): Promise<SceneStep[] | undefined> {
    // Held from before the wait, so that the check at the end concerns the visit in which the work
    // began.
    const { visit } = this;
    const device = this.device();
    if (!device) return undefined;
    const name = getThermostatMultiEquipmentName(device) || device.name;
    const actions = rules.timerActions(states, { ...device, name });
    // Only steps that lack a code need the download; all others return at once.
    if (!actions.some(lacksInfraredCode)) return actions;
    this.toast.showWaitMessageToast('load_infrared_code');
    const coded = await this.infrared.withCodes(actions, { isExact: true });
    // Hidden only on success, so a message about a failure isn't taken away.
    if (coded) this.toast.hideToast();
    // If the user has left in the meantime, the codes are dropped and nothing is saved.
    return visit.closed ? undefined : coded;
  }
}
