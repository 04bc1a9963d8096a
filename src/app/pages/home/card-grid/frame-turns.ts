import { Injectable } from '@angular/core';

/** A frame that is so old when its turn comes has no time for it. */
const BUSY_MS = 8;

/** Spreads work over frames: in each, whoever has waited longest does one step, until he leaves. */
@Injectable({ providedIn: 'root' })
export class FrameTurns {
  private readonly steps = new Set<() => void>();
  private isRunning = false;

  join(step: () => void): void {
    this.steps.add(step);
    if (!this.isRunning) this.awaitFrame();
  }

  leave(step: () => void): void {
    this.steps.delete(step);
  }

  private awaitFrame(mayPass = true): void {
    this.isRunning = this.steps.size > 0;
    if (!this.isRunning) return;
    requestAnimationFrame((start) => {
      // Never twice in a row, or a busy phone would get nothing done.
      if (mayPass && performance.now() - start > BUSY_MS) return this.awaitFrame(false);
      const [first] = this.steps;
      first?.();
      this.awaitFrame();
    });
  }
}
