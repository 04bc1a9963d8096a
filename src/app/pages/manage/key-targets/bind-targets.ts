/*
 * Lets the user mark targets for one key and sends them as a single Bind. The rows combine the
 * targets on offer, what the key has now and what was chosen here; marked and canSave follow from
 * them, so onSelect has only chosen to change. onSave passes the result to the inherited change
 * and leaves the page when that is done.
 */
import { Directive, computed, input, numberAttribute, signal } from '@angular/core';
import { DEVICES } from '../../../service/home/home-knowledge';
import { UnsavedWork } from '../../share/unsaved-work';
import { keysBoundTo } from './key-targets';
import { KeyTargetsPage } from './key-targets-page';

/** Chooses what one key is to drive besides what it has; where it drives only one thing, in its place. */
@Directive()
export abstract class BindTargetsPage extends KeyTargetsPage {
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.canSave(),
    save: () => this.onSave(),
  });

  readonly switchIndex = input(1, { transform: (text: unknown) => numberAttribute(text, 1) });

  private readonly chosen = signal<readonly string[]>([]);

  protected readonly isSingle = computed(() => this.kind.perKey === 1);
  protected readonly rows = computed(() => {
    const { ids } = this.bindingAt(this.switchIndex());
    const chosen = this.chosen();
    // Where a key drives one thing, a choice displaces what is bound: with a bound and b chosen,
    // only b is marked. Until something is chosen, a stays marked.
    const kept = this.isSingle() && chosen.length ? [] : ids;
    return this.targets().map((target) => ({
      ...target,
      isBound: ids.includes(target.id),
      isMarked: kept.includes(target.id) || chosen.includes(target.id),
    }));
  });
  private readonly marked = computed(() => this.rows().filter(({ isMarked }) => isMarked));
  protected readonly canSave = computed(() => this.marked().some(({ isBound }) => !isBound));

  /**
   * The browser has ticked the box before this runs. When there is no room, chosen doesn't change
   * and nothing is redrawn, so the tick is taken back by hand.
   */
  onSelect(id: string, mark: HTMLInputElement): void {
    if (this.isSingle()) this.chosen.set([id]);
    else if (!mark.checked) this.chosen.update((ids) => ids.filter((each) => each !== id));
    else if (this.hasRoomFor(id)) this.chosen.update((ids) => [...ids, id]);
    else mark.checked = false;
  }

  onSave(): void {
    const channel = this.switchIndex();
    const targets = [...this.marked(), ...(this.isSingle() ? [] : this.unknownAt(channel))];
    // Calls the inherited onBack, because the one of this class could ask about the marks that
    // have just been saved.
    this.change({ channel, action: 'Bind', targets }, () => super.onBack());
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  /** The key is told all that it is to drive: also what another phone has just added to the home. */
  private unknownAt(channel: number) {
    const isListed = (id: string) => this.targets().some((target) => target.id === id);
    const { ids } = this.bindingAt(channel);
    return ids
      .filter((id) => !isListed(id) && !this.uiData.isGone(id, ...DEVICES))
      .map((id) => ({ id }));
  }

  /**
   * Counts before id is added, so reaching a limit already means full. With a perKey of 2, one
   * marked row leaves room (1 >= 2 is false), but one marked row and one unlisted target don't.
   */
  private hasRoomFor(id: string): boolean {
    const bound = this.marked().length + this.unknownAt(this.switchIndex()).length;
    const isKeyFull = bound >= this.kind.perKey;
    const isTargetFull = keysBoundTo(id, this.uiData.getDevices()) >= this.kind.perTarget;
    if (isKeyFull) this.toast.showMessageToast('switch_over_limit');
    else if (isTargetFull) this.toast.showMessageToast('cutain_motor_over_limit');
    return !isKeyFull && !isTargetFull;
  }
}
