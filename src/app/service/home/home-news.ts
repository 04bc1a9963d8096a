import { Injectable, computed, inject, signal } from '@angular/core';
import { type Observable, defer, finalize, take } from 'rxjs';
import { onResume } from '../../platform/app-life';
import { CmdService } from '../cmd/cmd.service';
import { CmdCustomEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';

/**
 * Whether the phone knows how the home is now: the broker passes on each change, and since it is there the
 * cloud has told what had happened before. Else a screen has only what was so at some time.
 */
@Injectable({ providedIn: 'root' })
export class HomeNews {
  private readonly cmd = inject(CmdService);
  /** Counts the times after which something may have been missed. */
  private readonly gaps = signal(0);
  private readonly closedGaps = signal(-1);
  private readonly questions = signal(0);

  readonly isUpToDate = computed(
    () =>
      this.cmd.model() === 'mqtt' && this.cmd.isConnected() && this.closedGaps() === this.gaps(),
  );

  constructor() {
    inject(EventBusService).subscribe(CmdCustomEvent.MqttConnected, () => this.miss());
    // After a long sleep the broker has given the phone up. A new connection follows, and asks.
    onResume(() => this.cmd.isDead() && this.miss());
  }

  /** What is shown may be old: the cloud is being asked for the whole home. */
  readonly isAsking = computed(() => this.questions() > 0);

  /** To be called when the cloud is asked for the whole home; what it returns, with its fresh answer. */
  ask(): () => void {
    const gaps = this.gaps();
    return () => this.closedGaps.set(gaps);
  }

  /** To be waited for in place of the cloud's answer to that question. */
  during<T>(answer: Observable<T>): Observable<T> {
    return defer(() => {
      this.questions.update((count) => count + 1);
      const end = () => this.questions.update((count) => count - 1);
      return answer.pipe(take(1), finalize(end));
    });
  }

  private miss(): void {
    this.gaps.update((count) => count + 1);
  }
}
