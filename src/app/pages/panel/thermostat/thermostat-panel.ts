import { Directive, type Signal, computed, effect, inject, untracked } from '@angular/core';
import { Subscription } from 'rxjs';
import type { IconName } from '../../../components/icon/icon.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { type Control, type ControlOptions, switchOf } from '../../../service/cmd/control.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { getThermostatMultiEquipmentName } from '../../../service/device/show-type';
import { isThermostatMultiDevice } from '../../../service/device/type-lists';
import type { ThermostatPart } from '../../../service/intelligent/device-states';
import type { DeviceRecord, ThermostatPayload } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { numberOf } from '../../../utils/number-of';
import { DevicePanel } from '../panel-frame/device-panel';
import { type FaultTexts, faultTexts } from './fault-texts';

type Field = keyof ThermostatPayload & string;

/** A key under the display: it goes through values, is on or off, or leads somewhere. */
export interface ThermostatKey {
  icon: IconName;
  label: string;
  value?: string;
  isOn?: boolean;
  disabled?: boolean;
  press(): void;
}

/**
 * What air conditioners, floor heating and fresh air do alike, be each a device of its own or a part of a
 * split thermostat. The template stands in `<app-thermostat-frame [panel]="this">`.
 */
@Directive()
export abstract class ThermostatPanel extends DevicePanel<ThermostatPayload> {
  protected readonly toast = inject(CustomToastService);
  private readonly api = inject(CmdApiService);
  private readonly cloud = inject(HttpApiService);
  private readonly texts = inject(TextService);

  protected abstract readonly part: ThermostatPart;
  /** Whether it gives warmth or cool air. */
  abstract readonly kind: Signal<'glow' | 'cool'>;
  /** The keys that show a value, and the round ones below them. */
  abstract readonly choices: Signal<ThermostatKey[]>;
  abstract readonly extras: Signal<ThermostatKey[]>;

  protected readonly isPart = computed(() => isThermostatMultiDevice(this.device()));
  /** The part's own values. The measured `temperature` and `childLock` are those of the whole device. */
  protected readonly state = computed<Readonly<ThermostatPayload>>(() => {
    const { payload } = this.device();
    return { ...(this.isPart() ? payload?.[this.part] : payload) };
  });

  readonly title = computed(() => getThermostatMultiEquipmentName(this.device()));
  readonly isOn = this.flag('status', {
    switch: () =>
      switchOf(this.device().id, this.isPart() ? { [this.part]: { status: 1 } } : { status: 1 }),
  });
  readonly rests = computed(() => !this.isOn() || this.isOffline());
  readonly sleep = this.flag('SleepMode');
  readonly childLock = this.flag('childLock', {
    told: () => !!Number(this.device().payload?.childLock),
    done: (isLocked) => this.tellChildLock(isLocked),
  });

  readonly needsFilter = computed(() => !!Number(this.state().filterAlarmStatus));
  readonly errorCode = computed(() => {
    const { errorCode } = this.state();
    return errorCode && errorCode !== '00' ? errorCode : undefined;
  });
  /** The cloud knows the faults of the product line's air conditioners and fresh-air units. */
  readonly hasFaultHelp = computed(
    () => this.part !== 'FloorHeating' && this.device().type === `Velta${this.part}`,
  );
  private help: { code?: string; texts?: FaultTexts; asking: Subscription } = {
    asking: Subscription.EMPTY,
  };

  constructor() {
    super();
    effect(() => {
      this.state();
      untracked(() => this.lookUpFault());
    });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.lookUpFault();
  }

  showHelpAlertMessage(): void {
    const text = (key: string) => this.texts.get(`device_panel.${key}`);
    const { description = '', fix = '' } = this.help.texts ?? {};
    this.toast.showAlertDialog(
      `${text('issue')} #${this.errorCode()}`,
      `${text('issue_desp')}：${description}\n${text('issue_fix')}：${fix}`,
      { text: 'confirm' },
    );
  }

  protected override isOwnPart({ type }: Readonly<DeviceRecord>): boolean {
    return type.includes(this.part);
  }

  protected sendField(field: Field, value: number | string): boolean {
    const { id, type, realType = type } = this.device();
    const fields = { [field]: value };
    return this.isPart()
      ? this.api.controlDevicePayload(id, realType, { [this.part]: fields })
      : this.api.controlDevicePayload(id, type, fields);
  }

  protected flag(field: Field, options?: Partial<ControlOptions<boolean>>): Control<boolean> {
    return this.control({
      told: () => !!Number(this.state()[field]),
      send: (isOn) => this.sendField(field, isOn ? 1 : 0),
      ...options,
    });
  }

  protected code(field: Field): Control<number | undefined> {
    return this.control({
      told: () => numberOf(this.state()[field]),
      send: (value) => this.sendField(field, value),
    });
  }

  /** Timer, sleep and child lock, and before the lock what a panel has beyond them. */
  protected roundKeys(...own: ThermostatKey[]): ThermostatKey[] {
    const timer: ThermostatKey = {
      icon: 'timing_def',
      label: 'device_panel.timer',
      press: () => this.onSetTimeOff(),
    };
    return [
      ...(this.canHaveTimers() ? [timer] : []),
      flagKey('sleep', 'device_panel.SleepMode', this.sleep),
      ...own,
      flagKey('lock_locked', 'device_panel.childLock', this.childLock),
    ];
  }

  private onSetTimeOff(): void {
    if (this.discover.isDeviceOffline(this.device())) return;
    const { id, type } = this.device();
    this.navigator.navigateForward('/scene/panel_timer', { deviceId: id, type });
  }

  private tellChildLock(isLocked: boolean): void {
    if (this.visit.closed) return;
    this.toast.showToast({
      message: this.texts.get(isLocked ? 'alert.childLock_on' : 'alert.childLock_off'),
      description: this.texts.get('alert.childLock_desc'),
      noType: true,
    });
  }

  /** Asks with each report, until the cloud has answered for the code that is shown; texts and answers of another are dropped. */
  private lookUpFault(): void {
    const code = this.hasFaultHelp() ? this.errorCode() : undefined;
    if (code !== this.help.code) {
      this.help.asking.unsubscribe();
      this.help = { code, asking: Subscription.EMPTY };
    }
    const { help } = this;
    if (!code || this.visit.closed || help.texts || !help.asking.closed) return;
    help.asking = this.cloud.getVRFErroeCode(this.state().brand ?? '', code).subscribe((reply) => {
      if (reply?.code === 200) help.texts = faultTexts(reply.body.codeInfoList);
    });
    this.visit.add(help.asking);
  }
}

export const flagKey = (icon: IconName, label: string, flag: Control<boolean>): ThermostatKey => ({
  icon,
  label,
  isOn: flag(),
  press: () => flag.set(!flag()),
});
