import { Directive, computed, inject, signal } from '@angular/core';
import { type Observable, from, mergeMap, take, timer } from 'rxjs';
import type { TextCode } from '../../../service/custom-toast.service';
import { LockCaches } from '../../../service/home/lock-caches';
import { type LockAccess, LockFailure, quietly } from '../../../service/lock/lock-access';
import { LockAccessService } from '../../../service/lock/lock-access.service';
import type { LockKey, LockKeyKind } from '../../../service/model/lock';
import { TextService } from '../../../service/text.service';
import { SettingsPage } from '../../manage/settings-frame/settings-page';

const READ_AGAIN_MS = 2000;
/** Long enough to read the word of success. */
export const RETURN_MS = 1000;

/** A page about the keys or the users of a lock, of whichever family. */
@Directive()
export abstract class LockKeysPage extends SettingsPage {
  protected readonly locks = inject(LockAccessService);
  protected readonly texts = inject(TextService);
  private readonly caches = inject(LockCaches);

  /** As they were last read, by whichever page. */
  protected readonly users = computed(() => this.caches.getLockUsers(this.device().id));
  protected readonly knowsUsers = computed(() => this.caches.hasRead(this.device().id, 'users'));
  protected readonly knowsKeys = computed(() => this.caches.hasRead(this.device().id, 'keys'));

  /** They couldn't be read when the page was opened, and it has nothing to show. */
  protected readonly isUnread = signal(false);

  protected get access(): LockAccess {
    return this.locks.of(this.device());
  }

  /** A return that falls due while the page slides away must not go back a second time. */
  override onBack(): void {
    this.visit.unsubscribe();
    super.onBack();
  }

  /** They may have been changed on another phone, or at the lock itself. */
  protected override onReload(): void {
    if (this.knowsUsers() || this.isUnread()) void quietly(this.access.readUsers());
    if (this.knowsKeys() || this.isUnread()) void quietly(this.access.readKeys());
  }

  protected keysOf(kind: LockKeyKind): LockKey[] {
    return this.caches.getLockKeysByType(this.device().id, kind);
  }

  /**
   * Does the work under the waiting notice, and tells why it has failed. Once the page is left, none is
   * begun, and the end of what runs goes unheard.
   */
  protected ask<T>(
    work: () => Promise<T>,
    done?: (answer: T) => void,
    notice?: string,
    canLeave = false,
  ): void {
    if (this.visit.closed || !this.device().id) return;
    this.visit.add(
      this.toast
        .waitFor(from(work()), { canLeave })
        .subscribe({ next: done, error: (failure) => this.tell(failure) }),
    );
    if (notice) this.toast.showWaitMessageToast(notice);
  }

  /** Reads what the page is about. If that fails, a page that has nothing to show says so itself. */
  protected read(work: () => Promise<unknown>, isEmpty: boolean): void {
    this.isUnread.set(false);
    const reading = () =>
      work().catch((failure: unknown) => {
        if (!isEmpty || !(failure instanceof LockFailure)) throw failure;
        this.isUnread.set(true);
      });
    this.ask(reading, undefined, undefined, true);
  }

  /** What a fresh list shows has not failed: only its answer was lost. */
  protected async unlessDone<T>(
    work: Promise<T>,
    renew: () => Promise<void>,
    isDone: () => boolean,
  ): Promise<T | undefined> {
    try {
      return await work;
    } catch (failure) {
      const isRead = await renew().then(
        () => true,
        () => false,
      );
      if (isRead && isDone()) return undefined;
      throw failure;
    }
  }

  /** For a `KeptName`: why the work has failed, or nothing. */
  protected failureOf(work: Promise<unknown>): Promise<TextCode | undefined> {
    return work.then(
      () => undefined,
      (failure: unknown) => {
        if (!(failure instanceof LockFailure)) throw failure;
        return failure.code ?? 2009;
      },
    );
  }

  protected tell(failure: unknown): void {
    if (!(failure instanceof LockFailure)) throw failure;
    if (failure.code !== undefined) this.toast.showErrorToast(failure.code);
  }

  /** Reads the keys so many times, and tells for each read its failure, or nothing. */
  protected readKeys(times: number, afterMs = 0): Observable<unknown> {
    const { access } = this;
    return timer(afterMs, READ_AGAIN_MS).pipe(
      take(times),
      mergeMap(() => access.readKeys().catch((failure: unknown) => failure)),
    );
  }
}
