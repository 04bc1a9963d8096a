import { Injectable, NgZone, inject } from '@angular/core';

/** Spreads work over frames: in each, whoever has waited longest does one step, until he leaves. */
@Injectable({ providedIn: 'root' })
export class FrameTurns {
  private readonly zone = inject(NgZone);
  private readonly steps = new Set<() => void>();
  private isRunning = false;

  join(step: () => void): void {
    this.steps.add(step);
    if (!this.isRunning) this.zone.runOutsideAngular(() => this.awaitFrame());
  }

  leave(step: () => void): void {
    this.steps.delete(step);
  }

  private awaitFrame(): void {
    this.isRunning = this.steps.size > 0;
    if (!this.isRunning) return;
    requestAnimationFrame(() => {
      const [first] = this.steps;
      first?.();
      this.awaitFrame();
    });
  }
}
