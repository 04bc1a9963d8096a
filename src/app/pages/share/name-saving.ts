import { Injectable, inject, linkedSignal } from '@angular/core';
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

  refuse(visit: Visit, failure: TextCode, say: (text: string) => void): void {
    if (visit.closed) return this.toast.showErrorToast(failure);
    say(
      this.texts.find(`errors.${failure}`) ?? `${this.texts.get('errors.invalid_code')}${failure}`,
    );
    let isRead = false;
    visit.after(READING_MS, () => (isRead = true));
    visit.add(() => isRead || this.toast.showErrorToast(failure));
  }
}

export interface NameRules {
  /** As it is kept now. */
  saved(): string;
  /** What is wrong with a trimmed name, as a text of "errors". */
  fault?(name: string): TextCode | undefined;
  /** Asked before each save; tells the user why not. */
  allowed?(): boolean;
  /** The failure as a text of "errors", or nothing once it is saved. */
  save(name: string): Promise<TextCode | undefined>;
  visit(): Visit;
}

/** A name that is saved when its field is left: docs/pages.md shows the field. */
export class KeptName {
  private readonly saving = inject(NameSaving);
  /** What was typed stays until the home has another name, or refuses it. */
  readonly text = linkedSignal(() => this.rules.saved());
  /** Until something else stands there. */
  readonly fault = linkedSignal({ source: this.text, computation: () => '' });
  private last = 0;

  constructor(private readonly rules: NameRules) {}

  leave(): void {
    const { rules } = this;
    const name = this.text().trim();
    const visit = rules.visit();
    const say = (text: string) => this.fault.set(text);
    this.text.set(name);
    if (name === rules.saved().trim()) return;
    const fault = rules.fault?.(name);
    if (fault) return this.saving.refuse(visit, fault, say);
    if (rules.allowed && !rules.allowed()) return this.reset();
    const turn = ++this.last;
    const answer = rules.save(name).then((failure) => {
      const isShown = turn === this.last && this.text() === name;
      if (failure !== undefined && isShown) this.reset();
      return failure;
    });
    void this.saving.keep(visit, answer, say);
  }

  /** Shows what is kept. */
  reset(): void {
    this.text.set(this.rules.saved());
  }
}
