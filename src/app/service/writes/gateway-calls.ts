import { Injectable, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { CmdApiService } from '../cmd/cmd-api.service';
import { ConfirmCommandService, type RoadError, errorIn } from '../cmd/confirm-command.service';
import { EventBusService } from '../event/event-bus.service';
import { GlobalUpdateService } from '../global-update.service';
import { UIDataService } from '../helper/ui-data.service';
import type { ReplyEvent } from '../model/reply-event';
import type { Result } from '../model/result';
import type { Sent } from './records';
import { within } from './settle';

type Topic = `${string}/${string}`;

const REFUSED = 0;
const LIMIT_MS = 12_000;
/** The gateway answers within this, or the cloud is asked. */
const TURN_MS = 2_000;

/** Commands to a gateway as calls that `Writes` can wait for. */
@Injectable({ providedIn: 'root' })
export class GatewayCalls {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly uiData = inject(UIDataService);
  private readonly updates = inject(GlobalUpdateService);

  /** Only a refusal is an answer: that it is done shows in the gateway's reports. */
  write(send: () => boolean, reply: Topic): Sent {
    return this.call(send, reply, (event) =>
      errorIn(event) ? { code: REFUSED, body: undefined } : undefined,
    );
  }

  /** Has the main gateway tell its list anew, or else the cloud what it has heard of it. */
  async renew(kind: 'room' | 'scene' | 'automation' | 'linkage'): Promise<boolean> {
    const { api } = this;
    const send = {
      room: () => api.queryRoom(),
      scene: () => api.queryScene(),
      automation: () => api.queryAutomation(),
      linkage: () => api.queryLinkage(),
    }[kind];
    const answer = this.call(send, `${kind}/query/rsp`, (event) => ({
      code: errorIn(event) ? REFUSED : 200,
      body: undefined,
    }));
    if ((await within(firstValueFrom(answer), TURN_MS))?.code === 200) return true;
    if (!this.uiData.isNormalMode()) return false;
    return this.updates.readThings();
  }

  private call(
    send: () => boolean,
    reply: Topic,
    read: (event: ReplyEvent) => Result | undefined,
  ): Sent {
    return new Observable((receiver) => {
      const tell = (answer: Result | null | undefined) =>
        answer !== undefined && receiver.next(answer);
      receiver.add(this.bus.subscribe(reply, (event: ReplyEvent) => tell(read(event))));
      const timer = setTimeout(() => tell(null), LIMIT_MS);
      receiver.add(() => clearTimeout(timer));
      const error = (code: RoadError) => tell({ code, body: undefined });
      receiver.add(this.commands.leave(send).subscribe({ error }));
    });
  }
}
