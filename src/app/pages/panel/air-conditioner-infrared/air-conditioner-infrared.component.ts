import { Component, type OnInit, computed, inject, signal } from '@angular/core';
import type { IconName } from '../../../components/icon/icon.component';
import { stateWords } from '../../../service/device/state-words';
import {
  type ClimateState,
  FIRST_STATE,
  type Swing,
  flipSwing,
  hasDegrees,
  hasFanSpeeds,
  keyOf,
  nextFanSpeed,
  nextMode,
  substituteOf,
  warmer,
} from '../../../service/infrared/air-conditioner';
import { type SentState, SentStates } from '../../../service/infrared/sent-states';
import { ShareModule } from '../../share/share.module';
import { RemoteFrameComponent } from '../remote/remote-frame.component';
import { RemotePanel } from '../remote/remote-panel';

/** A run of taps on the temperature is one command. */
const GATHER_MS = 500;

const MODE_ICONS: Record<string, IconName> = {
  a: 'air-auto',
  d: 'air-arefaction',
  w: 'air-ventilation',
  h: 'air-warm',
  r: 'air-cool',
};
const WORDS = stateWords('a_c') as Record<string, Partial<Record<string, string>>>;

interface Command {
  key: string;
  swing: Swing;
  isOn: boolean;
}

/** The infrared remote of an air conditioner. The unit tells nothing: the panel shows what it has sent. */
@Component({
  selector: 'app-panel-air-conditioner-infrared',
  templateUrl: './air-conditioner-infrared.component.html',
  styleUrl: './air-conditioner-infrared.component.scss',
  imports: [ShareModule, RemoteFrameComponent],
})
export class AirConditionerInfraredComponent extends RemotePanel implements OnInit {
  private readonly sentStates = inject(SentStates);
  readonly type = 'a_c';
  protected readonly candidates = 'l';

  readonly isOn = signal(true);
  readonly state = signal(FIRST_STATE);
  private lastSent: SentState = { state: FIRST_STATE, isOn: true };
  /** It outlives the panel, like the gathered command of any other. */
  private gathering?: ReturnType<typeof setTimeout>;

  protected readonly hasDegrees = computed(() => hasDegrees(this.state()));
  protected readonly hasFanSpeeds = computed(() => hasFanSpeeds(this.state()));
  protected readonly modeIcon = computed(() => MODE_ICONS[this.state().mode]);
  protected readonly modeWord = computed(() => WORDS['workMode'][this.state().mode] ?? 'auto');
  protected readonly fanWord = computed(() => WORDS['fanMode'][this.state().fan]);

  ngOnInit(): void {
    if (this.isInUse()) this.lastSent = this.sentStates.of(this.deviceId()) ?? this.lastSent;
    this.show(this.lastSent);
  }

  override sendPowerKey(): void {
    const isOn = !this.isOn();
    this.send(this.state(), { key: isOn ? 'on' : 'off', isOn });
  }

  onSwitchMode(): void {
    this.send(nextMode(this.state()));
  }

  onSwitchFanMode(): void {
    const next = nextFanSpeed(this.state());
    if (next) this.send(next);
  }

  onSwitchWindPosition(swing: Swing): void {
    // A key that is only the swing carries no degrees.
    if (this.state() !== this.lastSent.state && !this.isRepairKey()) this.send(this.state());
    const next = flipSwing(this.state(), swing);
    this.send(next, { swing });
  }

  onChangeTemperature(by: number): void {
    const next = this.isReachable() && warmer(this.state(), by);
    if (!next) return;
    this.state.set(next);
    clearTimeout(this.gathering);
    this.gathering = setTimeout(() => this.send(next), GATHER_MS);
  }

  onSetTimeOff(): void {
    if (!this.isReachable()) return;
    const params = { deviceId: this.deviceId(), type: this.type };
    this.navigator.navigateForward('/scene/panel_timer', params);
  }

  /** It takes the place of degrees that are still being gathered: after "off", they would start the unit again. */
  private send(
    state: ClimateState,
    { key = keyOf(state), swing, isOn = this.isOn() }: Partial<Command> = {},
  ): void {
    clearTimeout(this.gathering);
    this.show({ state, isOn });
    const left = () => {
      this.lastSent = { state, isOn };
      if (this.isInUse()) this.sentStates.keep(this.deviceId(), this.lastSent);
    };
    const failed = () => this.show(this.lastSent);
    // All keys but a swing hold the whole state, so that only the last one counts.
    const order = { control: `${this.deviceId()} ${swing ?? ''}`, left, failed };
    if (!this.sendFunctionKey(key, substituteOf(state, swing), order)) failed();
    else if (this.isRepairKey()) left();
  }

  /** Neither tried nor taught. */
  private isInUse(): boolean {
    return !this.isTestRC() && !this.isRepairKey();
  }

  private show({ state, isOn }: SentState): void {
    this.state.set(state);
    this.isOn.set(isOn);
  }
}
