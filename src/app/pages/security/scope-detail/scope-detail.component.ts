/*
 * Edits the name and the sensors of one range, or makes a new range when there is no id. The typed
 * name and the ticks are a draft over what is stored, and leaving with a changed draft goes
 * through UnsavedWork. Saving and deleting first check whether the range is in use, then hand
 * their write to one common method, which waits for it in a visit of its own. A refusal heard on
 * the event bus closes that visit, so the wait ends without a word of success and the page stays.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { errorIn } from '../../../service/cmd/confirm-command.service';
import { getDeviceType } from '../../../service/device/type-lists';
import { CmdSecurityEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import type { Equipment } from '../../../service/model/device';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { rangeForm } from '../../../service/security/guard-records';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { TickedDevicesComponent } from '../parts/ticked-devices.component';
import { Ticks } from '../parts/ticks';
import { SecurityScreen } from '../security-screen';

/** The answers by which the gateway refuses, and what the user hears of each. */
const REFUSALS = [
  [CmdSecurityEvent.RangeAddRsp, 2015],
  [CmdSecurityEvent.RangeEditRsp, 2009],
  [CmdSecurityEvent.RangeDelRsp, 2013],
] as const;

/** The name and the sensors of a range. While it is armed, only its name can be changed. */
@Component({
  selector: 'app-scope-detail',
  templateUrl: './scope-detail.component.html',
  styleUrls: ['../_screen.scss', './scope-detail.component.scss'],
  imports: [ShareModule, GuardTroubleComponent, TickedDevicesComponent],
})
export class ScopeDetailComponent extends SecurityScreen {
  private readonly bus = inject(EventBusService);
  /**
   * These callbacks use fields that are initialised further down, so they must not run while the
   * class is being built.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.name() !== this.givenName() || this.ticks.isChanged(),
    save: () => this.onSave(),
  });

  /** None for a new range. */
  readonly id = input('');

  protected readonly range = computed(() =>
    this.id() ? this.security.getSecurityRangeFromCloud(this.id()) : undefined,
  );
  private readonly givenName = computed(() =>
    this.id() ? (this.range()?.name ?? '') : this.getRangeName(),
  );
  /**
   * What the user has typed holds until givenName yields another value, which then replaces it.
   */
  readonly name = linkedSignal(this.givenName);
  readonly ticks = new Ticks(
    () =>
      this.uiData
        .getRoster()
        .filter(
          (device) => getDeviceType(device) === 'sensor' && device.type !== 'AirQualitySensor',
        ),
    () => this.range()?.deviceList ?? [],
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // The list has just asked.
    if (this.security.isCurrent) this.reading.set('fresh');
    else this.load();
    for (const [topic, code] of REFUSALS) {
      // Answers without an error are passed over, since success is told by save. Closing the
      // pending visit makes save stop at its check of pending.closed.
      const onAnswer = (event: ReplyEvent) => {
        if (!errorIn(event)) return;
        this.pending.unsubscribe();
        this.toast.showErrorToast(code);
      };
      this.visit.add(this.bus.subscribe(topic, onAnswer));
    }
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  onCheck(sensors: readonly Equipment[]): void {
    if (this.isUsingRange()) this.showUsingAlert();
    else this.ticks.toggle(sensors);
  }

  async onSave(): Promise<void> {
    // Both are taken before the first await, so the name that was checked is also the one that is
    // written.
    const [range, name] = [this.range(), this.name()];
    if (this.isUsingRange() && this.ticks.isChanged()) return this.showUsingAlert();
    const fault = this.verifyRange(name);
    if (fault) return this.toast.showErrorToast(fault);
    const now = {
      id: range ? String(range.rangeId) : '',
      name,
      deviceList: await this.keysOf(this.ticks),
    };
    const { ranges } = this.records;
    // An edit carries the form before the change as well, so that what the user left alone can
    // follow another phone: an untouched name is written as they have renamed it.
    await this.save(range ? 'edit' : 'add', (visit) =>
      range
        ? this.writes.edit(visit, ranges, { opened: rangeForm(range), now })
        : this.writes.add(visit, ranges, now, { draft: this }),
    );
  }

  async onDelete(rangeId: number): Promise<void> {
    // What this phone doesn't know may use it, too.
    const isKnown =
      this.isUsingRange() ||
      this.isUsingInScene(rangeId) ||
      (await this.knowledge.ensure(this.visit, 'scenes', 'security'));
    if (!isKnown) return;
    // Asked again, because the read above may have shown that the range is armed.
    if (this.isUsingRange()) return this.showUsingAlert();
    const deleteRange = () =>
      void this.save('delete', (visit) =>
        this.writes.delete(visit, this.records.ranges, String(rangeId)),
      );
    if (!this.isUsingInScene(rangeId)) return deleteRange();
    this.toast.showAlertDialog(
      'alert.delete_range_prompt',
      undefined,
      { text: 'alert.yes', handler: deleteRange },
      { text: 'alert.no', role: 'cancel' },
    );
  }

  /** A refusal of the gateway ends the wait for the cloud. */
  private async save(
    action: 'add' | 'edit' | 'delete',
    write: (visit: Visit) => Promise<unknown>,
  ): Promise<void> {
    // The visit may have ended during the awaits of the callers; then nothing is written.
    if (this.visit.closed) return;
    this.pending.unsubscribe();
    // The wait of an earlier save has just been closed, so only the latest one can tell of success
    // and leave.
    const pending = (this.pending = new Visit());
    this.visit.add(pending);
    if (!(await write(pending)) || pending.closed) return;
    this.toast.showSuccessMessageToast(action);
    // The override of onBack would go through the unsaved work again.
    super.onBack();
  }

  private verifyRange(name: string): string | undefined {
    if (!name) return 'no_range_name';
    if (this.isInvalidName(name)) return 'range_name_repeat';
    return this.ticks.chosen().length ? undefined : 'range_empty_sensor';
  }

  /**
   * Counts on from the number of ranges: with two of them it tries 3 first, then 4 if that name is
   * taken.
   */
  private getRangeName(): string {
    const stem = this.texts.get('security.scope_detail.default_name');
    let number = this.security.getSecurityRangeFromCloud().length + 1;
    while (this.isInvalidName(stem + number)) number++;
    return stem + number;
  }

  private isInvalidName(name: string): boolean {
    // A first tap may have made it, though its answer was lost.
    if (this.writes.isTried(this, { name })) return false;
    // The range itself is left out by reference, so keeping its own name is no repeat. For a new
    // one, range() is undefined and all names count.
    return this.security
      .getSecurityRangeFromCloud()
      .some((other) => other !== this.range() && other.name === name);
  }

  /** Also when it was armed since the cloud was asked. */
  private isUsingRange(): boolean {
    const { securityStatus, securityRangeId } = this.security;
    const range = this.range();
    // While the home is disarmed, a usedFlag that is still set doesn't count.
    return securityStatus > 0 && !!range && (range.usedFlag || range.rangeId === securityRangeId);
  }

  private showUsingAlert(): void {
    this.toast.showAlertMessage('using_range_prompt', undefined, 'confirm');
  }

  private isUsingInScene(rangeId: number): boolean {
    // Number accepts an id stored as text; an action without a rangeID gives NaN, which equals no
    // range.
    const isArmedByScene = [...this.uiData.getScenes(), ...this.uiData.getAutomations()]
      .flatMap(({ actions }) => actions)
      .some(({ type, payload }) => type === 'security' && Number(payload?.rangeID) === rangeId);
    return isArmedByScene || this.security.getSecurityTimers().some((it) => it.rangeId === rangeId);
  }
}
