import { Directive, inject } from '@angular/core';
import { from } from 'rxjs';
import { CustomToastService, type TextCode } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import type { Result } from '../../service/model/result';
import { Writes } from '../../service/writes/writes';
import { lengthRules, textLength } from '../../utils/input-rules';
import { Visit } from '../../utils/visit';
import { VisitedPage } from '../share/visited-page';

const NAME_FAULTS = {
  template_name: { empty: ['engmode', 'empty_tpl_name'], long: ['engmode', 'tpl_name_length'] },
  home_name: { empty: ['engmode', 'empty_home_name'], long: ['errors', 'home_name_length'] },
} as const;

/** What the list of templates and the page of one have in common. */
@Directive()
export abstract class TemplatesPage extends VisitedPage {
  protected readonly engmode = inject(EngmodeService);
  protected readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);

  /** With a waiting notice; an answer that comes after the page was left does nothing. */
  protected waitFor<T>(answer: Promise<T>, work: (answer: T) => void): void {
    this.visit.add(this.toast.waitFor(from(answer), { canLeave: true }).subscribe(work));
  }

  /**
   * Whether it is done, which is looked for when no answer comes; also when the page has been left meanwhile.
   * @param fail tells the installer why not; no reply is one that never came
   */
  protected async write<Reply extends Result>(
    operation: 'add' | 'edit' | 'delete',
    request: Promise<Reply | null>,
    isDone: () => Promise<boolean | undefined>,
    fail: (reply: Result | null) => void,
  ): Promise<boolean> {
    const { visit } = this;
    const waiting = this.toast.waitDuring(visit);
    let reply: Result | null = null;
    const sent = from(request.then((answer) => (reply = answer)));
    const say = (code: TextCode) => {
      waiting.unsubscribe();
      if (visit.closed) return;
      if (code === 'not_known') this.toast.showErrorToast(code);
      else fail(reply);
    };
    const isWritten = await this.writes.send(new Visit(), operation, sent, isDone, {
      notice: false,
      say,
    });
    waiting.unsubscribe();
    return isWritten;
  }

  /** @param silence the text under "engmode." for a call without an answer */
  protected tellFailure(reply: Result | null, silence?: string): void {
    if (reply && reply.code !== 200) this.toast.showErrorToast(reply.code, reply.message);
    else if (silence) this.toast.showModuleErrorToast('engmode', silence);
    else this.toast.showErrorToast(549);
  }

  /** If not, the installer has heard why. */
  protected isName(name: string, kind: keyof typeof NAME_FAULTS): boolean {
    const length = textLength(name);
    if (length && length <= lengthRules[kind]) return true;
    const [module, code] = NAME_FAULTS[kind][length ? 'long' : 'empty'];
    this.toast.showModuleErrorToast(module, code);
    return false;
  }

  /** The phone keeps one draft: no other work begins over it unasked. */
  protected unlessDraft(begin: () => void): void {
    if (!this.engmode.getTmpData()) return begin();
    const discard = () => {
      this.discardDraft();
      begin();
    };
    this.toast.showAlertDialog(
      'engmode.draft_exists',
      'engmode.draft_exists_tip',
      { text: 'continue', handler: () => this.continueDraft() },
      { text: 'discard', role: 'destructive', handler: discard },
    );
  }

  protected continueDraft(): void {
    const draft = this.engmode.getTmpData();
    if (!draft) return;
    this.engmode.restoreToInstallData();
    this.navigator.navigateForward(`/engmode/${draft.path}`);
  }

  protected discardDraft(): void {
    this.engmode.clearTmpData();
  }
}
