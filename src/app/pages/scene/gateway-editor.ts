/*
 * Carries what editing pages share: saving, deleting, leaving and asking about unsaved changes.
 * Saves and deletions run through one private method that lets a single write run at a time, and a
 * success ends in one closing step that shows a toast and leads off the page. A confirmation that
 * comes late takes the same closing step, which acts only once. Subclasses supply the form's
 * records, the id, the change signal and the save action.
 */
import { Directive, type Signal, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { IntelligentService } from '../../service/intelligent.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { TextService } from '../../service/text.service';
import { GatewayCalls } from '../../service/writes/gateway-calls';
import type { Records } from '../../service/writes/records';
import type { Failure } from '../../service/writes/settle';
import { Writes } from '../../service/writes/writes';
import { Visit } from '../../utils/visit';
import { UnsavedWork } from '../share/unsaved-work';
import { LEAVE_MS, type Operation } from './writing';

/** A page that edits one record of the gateway: a timer, a linkage, a light group. A failure keeps the form. */
@Directive()
export abstract class GatewayEditor<Form extends { id: string } = { id: string }>
  implements ViewWillEnter, ViewWillLeave
{
  protected readonly api = inject(CmdApiService);
  protected readonly calls = inject(GatewayCalls);
  protected readonly intelligent = inject(IntelligentService);
  protected readonly navigator = inject(NavigatorService);
  protected readonly texts = inject(TextService);
  protected readonly toast = inject(CustomToastService);
  protected readonly uiData = inject(UIDataService);
  protected readonly writes = inject(Writes);
  private readonly wayOut = inject(WayOut);
  private readonly discover = inject(DiscoverHelperService);
  /**
   * All three are functions because their answers change or come later: visit is replaced on
   * entering, and isChanged is set by the subclass after this field. Once the record is written,
   * nothing counts as unsaved.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !this.isOver() && this.isChanged(),
    save: () => this.onSave(),
  });

  /**
   * Stands for one stay on the page. A write takes the visit current at its start, so a later stay
   * has its own.
   */
  protected visit = new Visit();
  /**
   * Held while a write is awaited; it blocks a second write and also finish.
   */
  private isWriting = false;

  /** It is written, and the page is about to go. */
  readonly isOver = signal(false);
  protected abstract readonly isChanged: Signal<boolean>;
  protected abstract readonly records: Records<Form>;

  ionViewWillEnter(): void {
    this.visit = new Visit();
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  /**
   * The pop is handed over, not called, so that unsaved changes can be dealt with before it.
   */
  onBack(): void {
    this.unsaved.leave(() => this.navigator.pop());
  }

  /**
   * Nothing is deleted until the dialog's first button is pressed.
   */
  onDelete(): void {
    this.toast.showAlertDialog(
      'alert.sure_to_delete',
      '',
      { text: 'delete', handler: () => void this.delete() },
      { text: 'alert.cancel' },
    );
  }

  abstract onSave(): void | Promise<void>;
  /** The id of the record that the page is about. */
  protected abstract recordId(): string;

  /** @param written the record as it is now; none after a deletion */
  protected leaveAfter(operation: Operation, written?: Form): void {
    // A subclass may override this to lead elsewhere; the void expression only marks the
    // parameters as used.
    void [operation, written];
    this.navigator.pop();
  }

  /** Tells the user why not. */
  protected canWrite(): boolean {
    // The gateway check comes last, so a second tap during a write is ignored without a message.
    return !this.isOver() && !this.isWriting && this.discover.canGatewayEdit();
  }

  /** @param opened what the page started with */
  protected async save(now: Form, opened: Form): Promise<void> {
    const { writes, visit, records } = this;
    // An empty id means that the record doesn't exist yet, which also selects add over edit below.
    const operation = now.id ? 'edit' : 'add';
    // Only "unread" is given a code of its own; undefined leaves other failures to the writer. A
    // late success goes straight to finish, as the awaited call has already returned by then.
    const words = {
      errors: (failure: Failure) => (failure === 'unread' ? 2014 : undefined),
      late: (written: Form) => this.finish(operation, written),
    };
    await this.write(operation, () =>
      now.id
        ? writes.edit(visit, records, { opened, now }, words)
        : writes.add(visit, records, now, { draft: this, ...words }),
    );
  }

  protected async delete(): Promise<void> {
    const late = () => this.finish('delete');
    // For write(), undefined means failure. A deletion has no record to return, so an empty object
    // marks its success.
    await this.write('delete', async () =>
      (await this.writes.delete(this.visit, this.records, this.recordId(), { late }))
        ? ({} as Form)
        : undefined,
    );
  }

  private async write(operation: Operation, work: () => Promise<Form | undefined>): Promise<void> {
    if (!this.canWrite()) return;
    this.isWriting = true;
    const written = await work();
    // Must be cleared before finish, which does nothing while a write is running. After a failure
    // this also lets the user try again.
    this.isWriting = false;
    if (written) this.finish(operation, written);
  }

  private finish(operation: Operation, written?: Form): void {
    // An awaited result and a late one can both arrive; the first closes the page and the other is
    // dropped.
    if (this.isOver() || this.isWriting) return;
    // Set before the page goes, so that during LEAVE_MS no further write starts and leaving raises
    // no question about changes.
    this.isOver.set(true);
    this.toast.showSuccessMessageToast(operation);
    this.wayOut.leadOn(this.visit, LEAVE_MS, () => this.leaveAfter(operation, written));
  }
}
