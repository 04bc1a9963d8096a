import { Directive, type Signal, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { Subscription, take } from 'rxjs';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { IntelligentService } from '../../service/intelligent.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { TextService } from '../../service/text.service';
import { Visit } from '../../utils/visit';
import { LEAVE_MS, type Operation, REFUSALS, SAVE_MS } from './writing';

export interface GatewayWrite {
  send(): boolean;
  /** Whether the gateway's list shows it. Any report won't do: all phones hear all of them. */
  isDone(): boolean;
}

/** A page that edits one record of the gateway: a timer, a linkage, a light group. A failure keeps the form. */
@Directive()
export abstract class GatewayEditor implements ViewWillEnter, ViewWillLeave {
  protected readonly api = inject(CmdApiService);
  protected readonly intelligent = inject(IntelligentService);
  protected readonly navigator = inject(NavigatorService);
  protected readonly texts = inject(TextService);
  protected readonly toast = inject(CustomToastService);
  protected readonly uiData = inject(UIDataService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly discover = inject(DiscoverHelperService);

  protected visit = new Visit();
  /** Listens on for a write that took too long, so that nobody adds the record twice. */
  private late = new Subscription();

  /** It is written, and the page is about to go. */
  readonly isOver = signal(false);
  protected abstract readonly isChanged: Signal<boolean>;
  protected abstract readonly kind: 'automation' | 'linkage';

  ionViewWillEnter(): void {
    this.visit = new Visit();
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onBack(): void {
    if (this.isOver() || !this.isChanged()) return this.navigator.pop();
    this.toast.showAlertDialog(
      'alert.unsave_change',
      '',
      { text: 'alert.confirm', handler: () => void this.onSave() },
      { text: 'alert.cancel', handler: () => this.navigator.pop() },
    );
  }

  onDelete(): void {
    this.toast.showAlertDialog(
      'alert.sure_to_delete',
      '',
      { text: 'delete', handler: () => this.write('delete', this.deletion()) },
      { text: 'alert.cancel' },
    );
  }

  abstract onSave(): void | Promise<void>;
  protected abstract deletion(): GatewayWrite;

  protected leaveAfter(operation: Operation): void {
    void operation;
    this.navigator.pop();
  }

  /** Tells the user why not. */
  protected canWrite(): boolean {
    if (this.isOver()) return false;
    if (!this.uiData.isNormalMode()) return true;
    return this.discover.canHomeEdit() && this.discover.canZigbeeDeviceAdd();
  }

  protected write(operation: Operation, { send, isDone }: GatewayWrite): void {
    if (!this.canWrite()) return;
    const { visit } = this;
    const effect = this.commands.until(isDone).pipe(take(1));
    const done = () => {
      this.isOver.set(true);
      this.toast.showSuccessMessageToast(operation);
      visit.after(LEAVE_MS, () => this.leaveAfter(operation));
    };
    this.late.unsubscribe();
    this.commands.confirm(visit, {
      send,
      effect,
      reply: `${this.kind}/${operation === 'delete' ? 'del' : operation}/rsp`,
      ms: SAVE_MS,
      done,
      error: REFUSALS[operation],
      failed: (failure) => {
        if (failure === 'unanswered') visit.add((this.late = effect.subscribe(done)));
      },
    });
  }
}
