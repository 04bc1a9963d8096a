/*
 * Adds a second stage to the trial of RemotePanel. Confirming a candidate of the first stage
 * fetches its group and puts it into the same controllerList, after the first list and its
 * position were kept for onBack. In the second stage the codes of a candidate are loaded when it
 * becomes the current one, and isTest2RC tells the overrides which stage they are in.
 */
import { Directive } from '@angular/core';
import type { IrCodeSet } from '../../../service/infrared/key-payload';
import type { DeviceRecord } from '../../../service/model/device';
import { RemotePanel } from './remote-panel';

/** A remote that is found in two stages: its group by the power key, then itself by all others. */
@Directive()
export abstract class LibraryPanel extends RemotePanel {
  protected readonly candidates = 'm1';
  private firstStage = { list: [] as readonly IrCodeSet[], index: 1 };

  override onBack(): void {
    if (!this.isTest2RC()) return super.onBack();
    this.controllerList.set(this.firstStage.list);
    this.currentIdx.set(this.firstStage.index);
    this.isTest2RC.set(false);
  }

  override onCurrentIdxChange(index: number): void {
    super.onCurrentIdxChange(index);
    if (this.isReachable() && this.isTest2RC()) void this.loadCandidateCodes();
  }

  override async onConfirmUse(): Promise<void> {
    if (this.isTest2RC()) return super.onConfirmUse();
    const gid = this.controller()?.gid;
    if (!this.discover.canDeviceEdit(this.asked()) || !gid) return;
    const { library } = this.infrared;
    const group = await library.getSecControllerList(
      this.visit,
      this.brandId(),
      gid,
      this.typeId(),
    );
    // Without a group the first stage stays as it was, and can be confirmed again.
    if (!group?.length) return;
    this.firstStage = { list: this.controllerList(), index: this.currentIdx() };
    this.controllerList.set(group);
    // The flag is set before the index, because onCurrentIdxChange loads codes only in the second
    // stage. The other way round, the first candidate would stay without its codes until a key
    // asks for them.
    this.isTest2RC.set(true);
    this.onCurrentIdxChange(1);
  }

  protected override shownName(): string | undefined {
    return this.isTestRC() ? undefined : super.shownName();
  }

  /** A candidate is no device yet: only its gateway can be out of reach. */
  protected override asked(): Readonly<DeviceRecord> {
    return this.isTestRC() ? { id: '', type: this.type } : this.device();
  }

  protected override fetchMissingCodes(): Promise<void> {
    return this.isTest2RC() ? this.loadCandidateCodes() : super.fetchMissingCodes();
  }

  private async loadCandidateCodes(): Promise<void> {
    const asked = this.controller();
    const whole = asked && (await this.infrared.library.getSecCode(this.visit, asked));
    // The entry is found by identity, not by the current index. If the user has moved on from
    // candidate 1 to 2 meanwhile, the codes still land on 1; if the list was replaced, nothing
    // matches and they are dropped.
    if (whole) this.controllerList.update((all) => all.map((it) => (it === asked ? whole : it)));
  }
}
