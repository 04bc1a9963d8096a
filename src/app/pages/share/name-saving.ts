import { Injectable, type WritableSignal, computed, inject, linkedSignal } from '@angular/core';
import { CustomToastService, type TextCode } from '../../service/custom-toast.service';
import { TextService } from '../../service/text.service';
import type { Visit } from '../../utils/visit';

/** Who leaves the page so soon has not read what it said. */
const READING_MS = 1000;

/**
 * A name is saved when its field is left, while the user goes on: the tap that ended the typing must arrive.
 * So nothing lies over the page, and what is wrong is said where the name stands, or aloud when that has gone.
 */
@Injectable({ providedIn: 'root' })
export class NameSaving {
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  /**
   * @param answer the failure as a text of "errors", or nothing once it is saved
   * @param say shows what is wrong below the name
   * @returns whether it is saved
   */
  async keep(
    visit: Visit,
    answer: Promise<TextCode | undefined>,
    say: (text: string) => void,
  ): Promise<boolean> {
    const failure = await answer;
    if (failure === undefined) this.toast.showSuccessMessageToast('edit', undefined, true);
    else this.refuse(visit, failure, say);
    return failure === undefined;
  }

  /** @param failure as above, or the words for it */
  refuse(visit: Visit, failure: TextCode, say: (text: string) => void): void {
    const unknown = typeof failure === 'string' ? '' : this.texts.get('errors.invalid_code');
    const text = this.texts.find(`errors.${failure}`) ?? `${unknown}${failure}`;
    const tell = () => this.toast.showErrorToast(failure, text);
    if (visit.closed) return tell();
    say(text);
    let isRead = false;
    visit.after(READING_MS, () => (isRead = true));
    visit.add(() => isRead || tell());
  }
}

/** The text of a field: a change of what is kept takes nothing from under the finger. */
export const typedOver = (kept: () => string): WritableSignal<string> =>
  linkedSignal<string, string>({
    source: kept,
    computation: (now, before) => (before && before.value !== before.source ? before.value : now),
  });

export interface NameRules {
  /** As it is kept now. */
  saved(): string;
  /** What is wrong with a trimmed name: a text of "errors", or the words. */
  fault?(name: string): TextCode | undefined;
  /** The failure as a text of "errors", or nothing once it is saved. */
  save(name: string, before: string): Promise<TextCode | undefined>;
  visit(): Visit;
}

/** A name that is saved when its field is left: docs/pages.md shows the field. */
export class KeptName {
  private readonly saving = inject(NameSaving);
  /** The new name from the moment in which it leaves, unless that fails. */
  readonly saved = linkedSignal(computed(() => this.rules.saved()));
  readonly text = typedOver(this.saved);
  /** Until something else stands in the field. */
  readonly fault = linkedSignal({ source: this.text, computation: () => '' });
  private last = 0;
  /** What is known to be kept, while another name is on its way. */
  private before?: string;

  constructor(private readonly rules: NameRules) {}

  leave(): void {
    const { rules } = this;
    const name = this.text().trim();
    const visit = rules.visit();
    this.text.set(name);
    if (name === this.saved().trim()) return;
    const fault = rules.fault?.(name);
    if (fault) return this.saving.refuse(visit, fault, (text) => this.fault.set(text));
    const turn = ++this.last;
    const before = this.saved();
    this.before ??= before;
    this.saved.set(name);
    const answer = rules.save(name, before).then((failure) => {
      if (failure === undefined && this.before !== undefined) this.before = name;
      if (turn === this.last) this.settle(failure === undefined);
      return failure;
    });
    const say = (text: string) => turn === this.last && this.fault.set(text);
    void this.saving.keep(visit, answer, say);
  }

  private settle(isSaved: boolean): void {
    const [typed, name] = [this.text(), this.saved()];
    if (!isSaved) this.saved.set(this.before ?? '');
    // The finger may be in the field again.
    if (typed !== name) this.text.set(typed);
    this.before = undefined;
  }
}
