import { Injectable, Injector, inject, signal } from '@angular/core';
import { type Observable, defer, finalize } from 'rxjs';
import { leaveField } from '../../utils/leave-field';
import { once } from '../../utils/once';
import { Visit } from '../../utils/visit';
import { CustomToastService } from '../custom-toast.service';
import { NavigatorService } from './navigator.service';

export interface Work {
  /**
   * Of the page: what is unsaved on one that isn't in front stays there, unless that goes, too.
   * What is on the home page itself has none.
   */
  visit?(): Visit;
  isChanged(): boolean;
  save(): unknown;
}

const LOOK_MS = 50;

/**
 * The one rule for every way out of a page: the arrow, the phone's back button, a card beside the page, a
 * link and a notice. docs/pages.md tells it.
 */
@Injectable({ providedIn: 'root' })
export class WayOut {
  private readonly injector = inject(Injector);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  /** Each with the address of its page. */
  private readonly works = new Map<Work, string>();
  /** Where a page that is done is about to lead. */
  private readonly next = signal<(() => void) | undefined>(undefined);
  private readonly unanswered = signal(0);

  /** For the arrow and the back button. What is being saved is waited for: a press does nothing then. */
  back(go: () => void): void {
    if (!this.isHeld()) leaveField();
    if (!this.isHeld()) (this.next() ?? go)();
  }

  /**
   * For what takes the place of the pages in front: goes there, or asks first for what they haven't saved.
   * @param keepsHome what is being sorted on the home page stays there
   * @param dropped what the user doesn't want to save
   */
  leave(go: () => void, { keepsHome = false } = {}, dropped: readonly Work[] = []): void {
    const goOn = (given = dropped) => this.follow(() => this.leave(go, { keepsHome }, given));
    if (this.next()) return goOn();
    // In two panes, all that stands beside the home goes.
    const keepsPages = keepsHome && !this.navigator.hasPane();
    const isLost = ({ visit }: Work) => (visit ? !keepsPages || !visit().closed : !keepsHome);
    this.back(() => {
      const work = [...this.works.keys()].findLast(
        (each) => !dropped.includes(each) && isLost(each) && each.isChanged(),
      );
      if (!work) return go();
      if (!work.visit?.().closed) return this.ask(work, () => goOn([...dropped, work]));
      // Its user sees what he is asked for.
      this.navigator.navigateBack(this.works.get(work)!);
      this.follow(() => this.onceShown(work, goOn));
    });
  }

  /** A page may begin anew when it is shown again: only then it knows what is unsaved. */
  private onceShown({ visit }: Work, go: () => void): void {
    const wait = new Visit();
    this.navigator.here.add(wait);
    wait.every(LOOK_MS, () => {
      if (visit?.().closed) return;
      wait.unsubscribe();
      go();
    });
  }

  /** For a link and a notice, which come at any moment: what is under way ends first, and leads on. */
  follow(go: () => void): void {
    once(
      this.injector,
      () => !this.isHeld(),
      () => {
        leaveField();
        if (!this.isHeld()) this.next()?.();
        // What the field has begun to save, or the page that is coming now.
        if (this.isHeld()) return this.follow(go);
        this.toast.hideAlert();
        go();
      },
    );
  }

  /** The page is done. It leads on after a time to read so, or as soon as the user wants to leave. */
  leadOn(visit: Visit, ms: number, go: () => void): void {
    const wait = new Visit();
    visit.add(wait);
    if (wait.closed) return;
    const next = () => {
      wait.unsubscribe();
      go();
    };
    this.next.set(next);
    wait.add(() => this.next() === next && this.next.set(undefined));
    wait.after(ms, next);
  }

  /** The answer to a save whose wait the page shows itself, in its button: it holds the page like a notice. */
  hold<T>(answer: Observable<T>): Observable<T> {
    return defer(() => {
      this.unanswered.update((count) => count + 1);
      return answer.pipe(finalize(() => this.unanswered.update((count) => count - 1)));
    });
  }

  /** @returns the operation that ends it */
  watch(work: Work): () => void {
    this.works.set(work, this.navigator.getCurrentUrl());
    return () => this.works.delete(work);
  }

  ask({ visit = () => this.navigator.here, save }: Work, go: () => void): void {
    const here = visit();
    const hide = () => this.toast.hideAlert();
    const answer = (act: () => unknown) => () => {
      here.remove(hide);
      if (!here.closed) act();
    };
    here.add(hide);
    this.toast.showAlertDialog(
      'alert.unsave_change',
      '',
      { text: 'alert.confirm', handler: answer(save) },
      { text: 'alert.cancel', handler: answer(go) },
    );
  }

  /** Something is being saved, or another page is about to come. Live. */
  private isHeld = () =>
    this.toast.isHolding() || this.unanswered() > 0 || this.navigator.isChanging();
}
