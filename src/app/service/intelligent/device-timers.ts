import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { Visit } from '../../utils/visit';
import { CmdApiService } from '../cmd/cmd-api.service';
import type { TextCode } from '../custom-toast.service';
import type { GatewayAutomation } from '../model/scene';
import { GatewayCalls } from '../writes/gateway-calls';
import type { Records } from '../writes/records';
import { type Words, Writes } from '../writes/writes';
import { GatewayLists } from './gateway-lists';
import { type Meant, isAbout, storedActions } from './stored-actions';

export const NO_GATEWAY = 2014;

/**
 * The timers of devices, as the gateway keeps them. Only a device's own pages show its timers, so whatever
 * takes the device away, or gives it another id, has to see to them.
 */
@Injectable({ providedIn: 'root' })
export class DeviceTimers implements Records<GatewayAutomation> {
  private readonly api = inject(CmdApiService);
  private readonly calls = inject(GatewayCalls);
  private readonly gateway = inject(GatewayLists);
  private readonly writes = inject(Writes);

  readonly kind = 'timer';
  readonly list = () => this.gateway.timers;
  readonly renew = () => this.calls.renew('automation');
  readonly edit = (timer: GatewayAutomation) => {
    const { id, name = '', icon = '', validTime } = timer;
    const trigger = (parseJson(timer.trigger) || []) as object[];
    const how = [parseJson(validTime) || {}, timer.logic === 'and' ? 'and' : 'or', icon] as const;
    return this.calls.write(
      () => this.api.editAutomation(Number(id), name, trigger, storedActions(timer.action), ...how),
      'automation/edit/rsp',
    );
  };
  readonly delete = (id: string) =>
    this.calls.write(() => this.api.deleteAutomation(Number(id)), 'automation/del/rsp');

  /** Those of a device; with a hub, also those of its remotes. */
  of(device: Meant): GatewayAutomation[] {
    return this.list().filter(({ action }) =>
      storedActions(action).some((it) => isAbout(it, device)),
    );
  }

  /** Answers why one may be left. */
  async deleteOf(device: Meant): Promise<TextCode | undefined> {
    if (!(await this.renew())) return NO_GATEWAY;
    return this.each(this.of(device), ({ id }, words) =>
      this.writes.delete(new Visit(), this, id, words),
    );
  }

  /** Answers why one may be as before. */
  changeAll(
    timers: readonly GatewayAutomation[],
    change: (fresh: GatewayAutomation, before: GatewayAutomation) => GatewayAutomation,
  ): Promise<TextCode | undefined> {
    return this.each(timers, (before, words) =>
      this.writes.change(new Visit(), this, before.id, (fresh) => change(fresh, before), words),
    );
  }

  private async each(
    timers: readonly GatewayAutomation[],
    write: (timer: GatewayAutomation, words: Words) => Promise<unknown>,
  ): Promise<TextCode | undefined> {
    let fault: TextCode | undefined;
    const say = (code: TextCode) => void (fault = code);
    for (const timer of timers) await write(timer, { notice: false, say });
    return fault;
  }
}
