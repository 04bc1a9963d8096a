import { Injectable } from '@angular/core';

/** A frame that is so old when its turn comes has no time for it. */
const BUSY_MS = 8;

/** Spreads work over frames: in each, whoever is first in the row does one step, until he leaves. */
@Injectable({ providedIn: 'root' })
export class FrameTurns {
  private steps = new Set<() => void>();
  /** Those who have come in a hurry since the last frame. */
  private readonly hurried = new Set<() => void>();
  private isRunning = false;

  /** @param isUrgent from the next frame on before all others, also for one who is in the row already */
  join(step: () => void, isUrgent = false): void {
    (isUrgent ? this.hurried : this.steps).add(step);
    if (!this.isRunning) this.awaitFrame();
  }

  leave(step: () => void): void {
    this.hurried.delete(step);
    this.steps.delete(step);
  }

  private awaitFrame(mayPass = true): void {
    this.isRunning = this.steps.size + this.hurried.size > 0;
    if (!this.isRunning) return;
    requestAnimationFrame((start) => {
      // Never twice in a row, or a busy phone would get nothing done.
      if (mayPass && performance.now() - start > BUSY_MS) return this.awaitFrame(false);
      if (this.hurried.size) this.steps = new Set([...this.hurried, ...this.steps]);
      this.hurried.clear();
      const [first] = this.steps;
      first?.();
      this.awaitFrame();
    });
  }
}
