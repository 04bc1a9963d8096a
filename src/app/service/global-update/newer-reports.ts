import { Injectable } from '@angular/core';
import type { ReplyEvent } from '../model/reply-event';

type Replay = () => void;

/** The reports that come while the cloud is asked for the whole home: its answer may be older than they are. */
@Injectable({ providedIn: 'root' })
export class NewerReports {
  private readonly collections = new Set<Replay[]>();

  /** Collects from now on. What it gives ends that, and hands over the reports in their order. */
  collect(): () => Replay[] {
    const reports: Replay[] = [];
    this.collections.add(reports);
    return () => {
      this.collections.delete(reports);
      return reports;
    };
  }

  /** Before anybody follows the event: that may change it. */
  note(event: ReplyEvent, follow: (event: ReplyEvent) => void): void {
    for (const reports of this.collections) {
      const copy = structuredClone(event);
      reports.push(() => follow(copy));
    }
  }
}
