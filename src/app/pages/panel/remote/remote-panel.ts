import { Directive, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { isLandscape } from '../../../platform/screen';
import { InfraredService } from '../../../service/infrared.service';
import { type IrCodeSet, getPayload } from '../../../service/infrared/key-payload';
import type { DeviceRecord } from '../../../service/model/device';
import type { Order } from '../../../service/cmd/control.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { TextService } from '../../../service/text.service';
import { DevicePanel } from '../panel-frame/device-panel';

const isSet = (flag: unknown) => String(flag) === 'true';
const hasKeys = (codes?: IrCodeSet) => Object.keys(codes?.rc_command ?? {}).length > 0;

/**
 * The panel of a remote whose codes come from the library. It sends its keys, or learns one anew
 * (`isRepairKey`), or tries a brand's candidates (`isTestRC`), for a new remote or in the place of its codes.
 */
@Directive()
export abstract class RemotePanel extends DevicePanel {
  protected readonly infrared = inject(InfraredService);
  protected readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  abstract readonly type: 'a_c' | 'tv' | 'setbox' | 'internet_box' | 'fan';
  /** Which candidates the library is asked for. */
  protected abstract readonly candidates: 'm1' | 'l';

  readonly isTestRC = input(false, { transform: isSet });
  readonly isRepairKey = input(false, { transform: isSet });
  readonly irDeviceId = input('');
  readonly typeId = input('');
  readonly brandId = input('');
  readonly brandName = input('');

  /** None while a new one is being found. */
  private readonly remote = computed(() => this.uiData.getDeviceById(this.deviceId()));
  protected readonly hubId = computed(() => this.remote()?.irDeviceId ?? this.irDeviceId());
  protected readonly hub = computed(() => super.findDevice(this.hubId()));
  override readonly roomId = computed(() => this.uiData.getDeviceRoomId(this.hubId()));

  /** The remote's own code set, or the candidates; the one in use is counted from 1. */
  readonly controllerList = signal<readonly IrCodeSet[]>([]);
  readonly currentIdx = signal(1);
  readonly controller = computed(() => this.controllerList().at(this.currentIdx() - 1));
  /** Whose keys are drawn: they stay as they are until the next candidate's codes have come. */
  readonly shownCodes = linkedSignal<IrCodeSet | undefined, IrCodeSet | undefined>({
    source: this.controller,
    computation: (codes, before) => (hasKeys(codes) ? codes : before?.value),
  });
  /** The second stage of a trial: all keys, with the candidates of one group. */
  readonly isTest2RC = signal(false);
  /** The library was asked for candidates, and none came. */
  readonly hasNoCandidates = signal(false);

  readonly title = computed(() => {
    if (this.isRepairKey()) return this.texts.get('infrared.select_repair_key');
    const name = this.shownName() || this.texts.get(`device_type.${this.type}`);
    return (this.remote()?.brandName ?? this.brandName()) + name;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.infrared.keys.addEventListener(this.visit);
    if (!this.isTestRC()) void this.loadCodes();
    else if (!this.controllerList().length) void this.loadCandidates();
  }

  override onBack(): void {
    if (!this.isTestRC() && !this.isRepairKey()) {
      const isFromAdding = ['deviceDetail', 'replace'].includes(this.from() ?? '');
      if (isFromAdding) return this.navigator.navigateBack('/myHome');
    } else if (this.remote() && this.returnsInPlace()) {
      return this.navigator.freshCurrtentPage('', { isTestRC: false, isRepairKey: false });
    }
    super.onBack();
  }

  /** The user has heard why not. */
  isReachable(): boolean {
    return !this.discover.isDeviceOffline(this.asked());
  }

  /** False when the key was neither sent nor is being learned. */
  sendFunctionKey(key: string, substitute?: string, order?: Partial<Order>): boolean {
    if (!this.isReachable()) return false;
    const { keys } = this.infrared;
    if (this.isRepairKey()) return keys.repairKey(this.visit, this.device(), key);
    const payload = getPayload(this.remote() ?? {}, this.controller(), key, substitute);
    if (payload) return keys.sendCommand(this.hubId(), payload, order);
    if (!hasKeys(this.controller())) void this.fetchMissingCodes();
    return false;
  }

  sendPowerKey(): void {
    this.sendFunctionKey('power');
  }

  async loadCandidates(): Promise<void> {
    const { visit } = this;
    const { library } = this.infrared;
    const found = library.hasHub(this.hubId())
      ? await library.getControllerList(visit, this.brandId(), this.typeId(), this.candidates)
      : undefined;
    if (visit.closed) return;
    this.controllerList.set(found ?? []);
    this.hasNoCandidates.set(!found?.length);
  }

  onCurrentIdxChange(index: number): void {
    this.currentIdx.set(index);
  }

  async onConfirmUse(): Promise<void> {
    const { visit, type } = this;
    const rid = this.controller()?.rid;
    if (!this.discover.canDeviceEdit(this.asked()) || !rid) return;
    const codes = await this.infrared.getCodeList(rid, rid, { visit, notice: this.downloading() });
    if (!codes) return;
    if (!codes.length) return this.toast.showModuleErrorToast('infrared', 10001);
    const toAdd = {
      type,
      name: this.texts.get(`device_default_name.${type}`),
      typeId: this.typeId(),
      brandId: this.brandId(),
      brandName: this.brandName(),
      rid,
      irDeviceId: this.hubId(),
    };
    this.infrared.addIRDevices(visit, toAdd, this.deviceId());
  }

  /** A trial is the hub's: its remote may not exist yet, or lose its id with its codes. */
  protected override findDevice(id: string): Readonly<DeviceRecord> {
    return this.isTestRC() ? this.hub() : super.findDevice(id);
  }

  protected override canRejoin(): boolean {
    return false;
  }

  /** Without one, the title names the type. */
  protected shownName(): string | undefined {
    return this.remote()?.name;
  }

  /** Whose being offline stops a key. */
  protected asked(): Readonly<DeviceRecord> {
    return this.hub();
  }

  /** Whether back leads from a trial or a repair to the remote itself. */
  protected returnsInPlace(): boolean {
    return isLandscape();
  }

  /** A key was pressed before its codes had come, or after they had failed to: the user sees which. */
  protected async fetchMissingCodes(): Promise<void> {
    if (!this.isTestRC()) await this.loadCodes(this.downloading());
  }

  private async loadCodes(notice?: string): Promise<void> {
    const { id, rid } = this.remote() ?? {};
    if (!this.controller()) this.controllerList.set(this.infrared.library.knownCodeList(rid));
    const codes = await this.infrared.getCodeList(id, rid, { visit: this.visit, notice });
    if (codes?.length) this.controllerList.set(codes);
  }

  private downloading(): string {
    return this.texts.get('infrared.load_codlib');
  }
}
