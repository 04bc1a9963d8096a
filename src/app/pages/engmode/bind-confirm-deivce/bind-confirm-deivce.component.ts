import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { firstValueFrom, from } from 'rxjs';
import { setInCloud } from '../../../service/api/set-in-cloud';
import { ControlService } from '../../../service/cmd/control.service';
import { rowOf } from '../../../service/device/device-types';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { MessageService } from '../../../service/helper/message.service';
import { HomeService } from '../../../service/home.service';
import type { DeviceRecord } from '../../../service/model/device';
import { isFresh } from '../../../service/model/result';
import type { PageParams } from '../../../service/navigator/navigator.service';
import { scrolling } from '../../../utils/motion';
import { parseJson } from '../../../utils/parse-json';
import { anything, list } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { type Joined, candidatesFor, stateOf } from '../batch-add-device/slots';
import { SlotPage } from '../installing/slot-page';
import { RollCall, controlOf, reportedStatus } from './roll-call';

const CURTAIN_KEYS = [
  { status: 0, text: 'scene_panel.open' },
  { status: 2, text: 'scene_panel.stop' },
  { status: 1, text: 'scene_panel.close' },
] as const;

/** A curtain reports on its way. */
const REST_MS = 2000;
/** Of two switches that are pressed so soon after each other, one may be a colleague's: both are marked. */
const TOGETHER_MS = 10_000;
/** A colleague may give devices their places at the same time. */
const POLL_MS = 5000;

/** Of several equal devices that have joined, the installer picks the one that he stands before. */
@Component({
  selector: 'app-bind-confirm-deivce',
  templateUrl: './bind-confirm-deivce.component.html',
  styleUrl: './bind-confirm-deivce.component.scss',
  imports: [ShareModule],
})
export class BindConfirmDeivceComponent extends SlotPage {
  private readonly controls = inject(ControlService);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private readonly home = inject(HomeService);
  private readonly injector = inject(Injector);
  private readonly messages = inject(MessageService);
  private readonly updates = inject(GlobalUpdateService);

  /** JSON text of the devices. */
  readonly filterDevices = input('');

  protected readonly curtainKeys = CURTAIN_KEYS;
  private readonly chosen = signal<RollCall | undefined>(undefined);
  /** On the wall, at last. */
  protected readonly pressed = signal<readonly RollCall[]>([]);
  private pressedAt = 0;
  /** What the cloud has told since. */
  private readonly joined = signal<Joined | undefined>(undefined);
  /** Or it is bound: what is chosen holds. */
  protected readonly isBinding = signal(false);

  protected readonly control = computed(() => controlOf(this.type()));
  /** The keys beside the first, which take no part. */
  protected readonly otherKeys = computed(() => {
    const keys = /^switch-(\d)$/.exec(rowOf(this.type())?.picture ?? '')?.[1] ?? 1;
    return Array.from({ length: Number(keys) - 1 });
  });
  private readonly found = computed(() =>
    (list(anything)(parseJson(this.filterDevices())) as DeviceRecord[]).map((device) =>
      untracked(() => this.rollCall(device)),
    ),
  );
  /** By a colleague, or by the cloud, for which only one device was left. */
  protected readonly isFilled = computed(() =>
    this.joined()?.finish.some(({ deviceId }) => deviceId === this.deviceTplId()),
  );
  /** Without those that have got a place meanwhile. */
  protected readonly candidates = computed(() => {
    const open = this.joined()?.confirm;
    const isOpen = ({ device }: RollCall) => !open || open.some(({ id }) => id === device.id);
    return this.isFilled() ? [] : this.found().filter(isOpen);
  });
  protected readonly selected = computed(() =>
    this.candidates().find((candidate) => candidate === this.chosen()),
  );
  protected readonly canConfirm = computed(() => !!this.selected()?.device.id && !this.isBinding());

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // What the list tells of the devices may be old.
    this.whenAnswered(this.updates.readThings(), () => this.followKeys());
    this.visit.every(POLL_MS, () =>
      this.whenAnswered(this.askForProgress(), (progress) => {
        if (isFresh(progress) && !this.isBinding()) this.joined.set(progress.body);
      }),
    );
  }

  protected choose(candidate: RollCall): void {
    this.chosen.set(candidate);
  }

  protected onConfirm(): void {
    const id = this.selected()?.device.id;
    if (!id || this.isBinding()) return;
    this.isBinding.set(true);
    this.waitFor(
      firstValueFrom(setInCloud(() => from(this.bind(id)))),
      (reply) => {
        if (reply?.code !== 200) {
          this.isBinding.set(false);
          return this.tellFailure(reply);
        }
        this.waitFor(this.askForProgress(), (progress) =>
          this.onBound(isFresh(progress) ? this.nextPlace(progress.body) : undefined),
        );
      },
      false,
    );
  }

  private askForProgress() {
    const { currSetupId: setupId } = this.engmode;
    return this.engmode.getBatchInstallProgress({ setupId, progressGateway: this.currGatewayId() });
  }

  /** Of the next equal device, in the order of the rooms. The cloud finds the last one by itself. */
  private nextPlace(joined: Joined): PageParams | undefined {
    const { toInstallGateWays, toInstallRooms } = this.engmode;
    const params = {
      type: this.type(),
      masterGatewayId: this.masterGatewayId(),
      currGatewayId: this.currGatewayId(),
    };
    const gateway = toInstallGateWays.find(({ serialNo }) => serialNo === params.currGatewayId);
    const slots = gateway?.devices ?? [];
    const equal = toInstallRooms
      .flatMap(({ devices = [] }) => devices)
      .filter(
        (device) => device.realType === params.type && slots.some(({ id }) => id === device.id),
      );
    const here = equal.findIndex(({ id }) => id === this.deviceTplId());
    const next = [...equal.slice(here + 1), ...equal.slice(0, here)].find(
      (slot) => stateOf(slot, slots, joined) === 'confirm',
    );
    if (!next) return undefined;
    const filterDevices = JSON.stringify(candidatesFor(next, joined));
    return { ...params, deviceTplId: next.id, filterDevices };
  }

  private rollCall(device: DeviceRecord): RollCall {
    const { id, type } = device;
    const live = () => this.home.getDeviceById(id) ?? device;
    const send = (payload: object) =>
      this.api.controlDevicePayload(id, type, payload, this.masterGatewayId());
    const hasChannels = ['switch', 'curtain'].includes(this.control() ?? '');
    const status = this.controls.create<number | undefined>({
      told: () => reportedStatus(live()),
      send: (status) => send({ status: hasChannels ? { 1: status } : status }),
      deviceId: () => id,
      restMs: REST_MS,
    });
    return new RollCall(device, live, status, (payload, left) =>
      this.controls.send({
        control: `${id} ${Object.keys(payload).join()}`,
        send: () => send(payload),
        left,
      }),
    );
  }

  /**
   * Who presses a switch on the wall sees which row it is. He chooses it with a tap: all phones hear of each
   * key, a colleague's too, and a wrong place can't be taken back.
   */
  private followKeys(): void {
    if (this.control() !== 'switch') return;
    for (const candidate of this.found()) candidate.wasPressed();
    this.visit.add(
      this.messages.getMessage().subscribe(({ action }) => {
        const pressed = this.found().filter((candidate) => candidate.wasPressed());
        // A state that is read anew tells of presses from before.
        if (action !== 'update_device' || !pressed.length) return;
        const isAlone = Date.now() - this.pressedAt > TOGETHER_MS;
        this.pressedAt = Date.now();
        this.pressed.set(isAlone ? pressed : [...this.pressed(), ...pressed]);
        afterNextRender(() => this.showPressed(), { injector: this.injector });
      }),
    );
  }

  private showPressed(): void {
    const row = this.element.querySelector('.pressed');
    row?.scrollIntoView({ block: 'nearest', behavior: scrolling() });
  }
}
