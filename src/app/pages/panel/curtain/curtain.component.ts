import { Component, computed, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { SliderComponent } from '../../../components/slider/slider.component';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { controlDevice } from '../../../service/cmd/control-device';
import { channelName } from '../../../service/device/channels';
import { isCurtainMotor, isCurtainMotorAuxSwitch } from '../../../service/device/type-lists';
import { DEVICES } from '../../../service/home/home-knowledge';
import type { ChannelPayload } from '../../../service/model/device';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { CurtainPictureComponent } from './curtain-picture.component';

const [OPEN, CLOSE, STOP] = [0, 1, 2];
const KEYS = [
  { status: CLOSE, icon: 'curtains-closed', text: 'scene_panel.single_off' },
  { status: STOP, icon: 'pause', text: 'scene_panel.stop' },
  { status: OPEN, icon: 'curtain', text: 'scene_panel.single_on' },
] as const;

/** Some motors say nothing until they have arrived. */
const CONTROL_TIMEOUT = 30_000;
/** One that tells where it is on its way, and then no more for this long, has come to rest. */
const REST_MS = 3000;

/** A curtain motor, a channel of a curtain switch, or a key of a wall switch that drives motors. */
@Component({
  selector: 'app-curtain-controller',
  templateUrl: './curtain.component.html',
  styleUrl: './curtain.component.scss',
  imports: [ShareModule, PanelFrameComponent, CurtainPictureComponent],
})
export class CurtainComponent extends DevicePanel<ChannelPayload> {
  private readonly api = inject(CmdApiService);

  protected readonly slider = viewChild(SliderComponent);
  protected readonly keys = KEYS;
  protected readonly isMotor = computed(() => isCurtainMotor(this.device().type));
  private readonly drivesMotors = computed(() => isCurtainMotorAuxSwitch(this.device().type));
  readonly title = computed(() => {
    const device = this.device();
    return this.isMotor() || !device.id ? device.name : channelName(device, this.switchIndex());
  });

  private readonly motorIds = computed(() => {
    const key = this.drivesMotors() ? this.device().payload?.[this.switchIndex()] : undefined;
    return [key?.bindDstAddr ?? []].flat();
  });
  /** A motor that another phone has just added is bound, too. */
  protected readonly isUnbound = computed(
    () =>
      this.drivesMotors() &&
      this.motorIds().every(
        (id) => !this.uiData.getDeviceById(id) && this.uiData.isGone(id, ...DEVICES),
      ),
  );
  /** A key has no state of its own: it shows what one of its motors told last. */
  private readonly motorStatus = signal(STOP);

  readonly status = this.control({
    told: () => {
      if (this.drivesMotors()) return this.motorStatus();
      return this.device().payload?.status?.[this.switchIndex()];
    },
    send: (status) => this.send({ status: { [this.switchIndex()]: status } }, 'level'),
    patienceMs: CONTROL_TIMEOUT,
    restMs: REST_MS,
  });

  private readonly toldLevel = computed(() =>
    parseFloat(this.device().payload?.Mode?.[this.switchIndex()]?.Level ?? ''),
  );
  protected readonly needsCalibration = computed(
    () => this.toldLevel() < 0 || this.toldLevel() > 100,
  );
  /** How far it is open, in per cent. An empty report leaves it where it was. */
  private readonly knownLevel = linkedSignal<number, number | undefined>({
    source: this.toldLevel,
    computation: (level, known) => (Number.isNaN(level) ? known?.value : level),
  });
  readonly level = this.control({
    told: () => (this.needsCalibration() ? 0 : this.knownLevel()),
    send: (level) => this.send({ Level: String(level) }, 'status'),
    patienceMs: CONTROL_TIMEOUT,
    restMs: REST_MS,
  });

  /** Where nothing measures it, the picture goes by the last order. */
  protected readonly opening = computed(() => {
    const level = this.isMotor() && !this.needsCalibration() ? this.level() : undefined;
    return level ?? { [OPEN]: 100, [CLOSE]: 0 }[this.status() ?? STOP] ?? 50;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.motorStatus.set(STOP);
    this.visit.add(
      this.reports.subscribe(({ id, payload }) => {
        const status = (payload as ChannelPayload | undefined)?.status?.[1];
        if (status !== undefined && this.motorIds().includes(id)) {
          this.motorStatus.set(status);
        }
      }),
    );
  }

  onToggleStatus(status: number): void {
    this.status.set(status);
  }

  protected toCurtainBindPage(): void {
    if (!this.discover.canDeviceEdit(this.device())) return;
    this.navigator.open('/manage/curtain-motor-bind', {
      id: this.deviceId(),
      switchIndex: this.switchIndex(),
    });
  }

  /** @param other the control whose order this one takes the place of: the motor won't get there */
  private send(payload: object, other: 'status' | 'level'): boolean {
    this[other].giveUp();
    return controlDevice(this.api, this.home, this.device(), payload);
  }
}
