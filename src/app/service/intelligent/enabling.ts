/*
 * Flips the on/off state of a scene record ahead of its confirmation. `toggleAuto` and
 * `toggleLinkage` check the rights and whether the gateway can be reached, choose the way to send,
 * and hand the command to `ask`, which notes the wanted state in `asked`. While an entry is there,
 * `isOn` answers from it instead of from the record; once the wait ends, the entry goes and the
 * record counts again. The service lives in the root injector, so a wait can outlast the page that
 * began it.
 */
import { Injectable, inject, signal } from '@angular/core';
import { Observable, defer, switchMap, tap } from 'rxjs';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { Visit } from '../../utils/visit';
import { CmdApiService } from '../cmd/cmd-api.service';
import { type AwaitedCommand, ConfirmCommandService } from '../cmd/confirm-command.service';
import { CustomToastService, type TextCode } from '../custom-toast.service';
import { CmdMgrEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { UIDataService } from '../helper/ui-data.service';
import { HomeService } from '../home.service';
import type { EditingScene, LinkageRecord } from '../model/scene';
import { TextService } from '../text.service';
import { GatewayCalls } from '../writes/gateway-calls';
import { CloudLists, NO_ANSWER } from './cloud-lists';
import { isDeviceTimer } from './editing-form';

/**
 * The default wait in `ask`; a command that brings its own `ms` overrides it.
 */
const GATEWAY_MS = 10_000;
/**
 * Shown when a command did not go out, and also when the linkages could not be read anew before
 * sending.
 */
const UNSENT = 2014;
/** The change, and the reading after it. */
const CLOUD_MS = 45_000;
/**
 * A code that is missing here goes to the toast as it is.
 */
const CLOUD_WORDS: Readonly<Record<number, TextCode>> = {
  1314: 'auto_enable_error',
  [NO_ANSWER]: 'network_error',
};

type Switched = EditingScene | LinkageRecord;

/** Automations and linkages are numbered apart. */
const keyOf = (record: Switched) =>
  `${'actions' in record ? 'automation' : 'linkage'} ${record.id}`;

/**
 * Switches automations, timers and linkages on and off. The new state shows at once; what was refused or
 * not confirmed springs back with a word why, also when the page has been left.
 */
@Injectable({ providedIn: 'root' })
export class Enabling {
  private readonly api = inject(CmdApiService);
  private readonly calls = inject(GatewayCalls);
  private readonly cloud = inject(CloudLists);
  private readonly commands = inject(ConfirmCommandService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  /**
   * Keyed by `keyOf`, so automation 3 and linkage 3 don't collide. A finished wait leaves its key
   * behind with undefined, which readers must allow for.
   */
  private readonly asked = signal<Partial<Record<string, { enable: number; wait: Visit }>>>({});

  constructor() {
    // Ending a wait runs its teardown, which clears the entry, so no wanted state is left for the
    // next user.
    inject(EventBusService).subscribe('signed_out', () => {
      for (const each of Object.values(this.asked())) each?.wait.unsubscribe();
    });
  }

  isOn(record: Switched): boolean {
    // Number() comes first because the text '0' would count as true; a missing `enable` becomes
    // NaN and reads as off.
    return !!Number((this.asked()[keyOf(record)] ?? record).enable);
  }

  isWaiting(record: Switched): boolean {
    return !!this.asked()[keyOf(record)];
  }

  toggleAuto(automation: EditingScene): void {
    if (!this.discover.canEdit()) return;
    const gateway = this.home.getGatewayInfo();
    if (gateway && gateway.alive !== 1) return this.toast.showErrorToast('gw_offline');
    const { id } = automation;
    // Flips what is shown, not what is stored: a second tap while 1 is still awaited asks for 0.
    const enable = Number(!this.isOn(automation));
    // A device timer goes to the gateway even where the gateway is not the keeper.
    if (this.uiData.keeper() !== 'gateway' && !isDeviceTimer(automation)) {
      return this.ask(automation, enable, { effect: this.inCloud(id, enable), ms: CLOUD_MS });
    }
    this.ask(automation, enable, {
      send: () => this.api.cfgAutomation(Number(id), enable),
      reply: CmdMgrEvent.AutomationCfgRsp,
      effect: this.untilListed(() => this.uiData.getAutomations(), id, enable),
    });
  }

  /** It has no command of its own: the whole linkage is sent again, as it is by now. */
  toggleLinkage(linkage: LinkageRecord): void {
    const { id, devlists = {}, payload } = linkage;
    if (!this.discover.canEdit()) return;
    if (!payload) return this.toast.showErrorToast(2009);
    if (this.isGatewayOffline(payload)) return;
    // One member that the home doesn't know is enough to stop, since the members are sent along
    // with the new state.
    if (Object.keys(devlists).some((member) => !this.uiData.getDeviceById(member))) {
      return this.toast.showAlertMessage('linkage_error_tip');
    }
    const enable = Number(!this.isOn(linkage));
    // Nothing is read or sent until the wait subscribes to the effect.
    const sent = defer(() => this.calls.renew('linkage')).pipe(
      switchMap((isRead) => {
        const now = this.uiData.getLinkageById(id);
        // What is thrown here becomes the refusal text in `ask`. A linkage that is no longer
        // listed gives 'gone', even if the reading failed too; one still listed after a failed
        // reading gives 2014.
        if (!isRead || !now) throw now ? UNSENT : 'gone';
        // Sends `now`, not the record that was tapped, so that a change made elsewhere in the
        // meantime isn't overwritten with old members.
        return this.commands.leave(() => this.sendAgain(now, enable));
      }),
    );
    const isListed = this.untilListed(() => this.uiData.getLinkages(), id, enable);
    // The sending is itself the first half of the effect, which is why this command has no `send`;
    // the list is watched only after it.
    const effect = sent.pipe(switchMap(() => isListed));
    this.ask(linkage, enable, { reply: CmdMgrEvent.LinkageEditRsp, effect });
  }

  private sendAgain(linkage: LinkageRecord, enable: number): boolean {
    const { id, name = '', devlists = {}, payload = '' } = linkage;
    const channels = devlists as Record<string, number[]>;
    return this.api.editLinkage(Number(id), name, channels, payload, enable);
  }

  /** A linkage that starts at a panel's own light depends on that panel. Tells the user. */
  private isGatewayOffline(payload: string): boolean {
    // Only the first member decides: [{"id":"p"}] looks for a gateway with the id p. A payload
    // that is no list matches none, and the home's Zigbee state is asked instead.
    const members = parseJson(payload);
    const first: unknown = Array.isArray(members) && members[0];
    const panel = this.home.getGateways().find(({ id }) => isRecord(first) && id === first['id']);
    if (!panel && this.home.getGatewayInfo()) return this.discover.isZigbeeOffline();
    const isOffline = panel ? !panel.alive : this.discover.isZigbeeOffline();
    if (isOffline) this.toast.showErrorToast('gw_offline');
    return isOffline;
  }

  private inCloud(id: string, enable: number): Observable<void> {
    return new Observable((receiver) =>
      this.cloud.enable(
        this.home.getHomeId() ?? '',
        id,
        enable,
        () => receiver.next(),
        (code) => receiver.error(CLOUD_WORDS[code] ?? code),
      ),
    );
  }

  /**
   * `list` is a function so that each check reads the list as it is by then; Number() lets a
   * stored '1' match 1.
   */
  private untilListed(list: () => readonly Switched[], id: string, enable: number) {
    return this.commands.until(() =>
      list().some((record) => record.id === id && Number(record.enable) === enable),
    );
  }

  private ask(record: Switched, enable: number, command: AwaitedCommand<unknown>): void {
    const key = keyOf(record);
    const wait = new Visit();
    // The older wait must end before the new entry is written: its teardown sets the same key to
    // undefined and would wipe the new state.
    this.asked()[key]?.wait.unsubscribe();
    this.asked.update((all) => ({ ...all, [key]: { enable, wait } }));
    wait.add(() => this.asked.update((all) => ({ ...all, [key]: undefined })));

    // `refused` holds only a default; when the effect fails, the tap below puts the code of that
    // failure in its place.
    const words = { unsent: UNSENT, refused: 2009 as TextCode, unanswered: 'gateway_timeout' };
    const effect = command.effect.pipe(tap({ error: (code: TextCode) => (words.refused = code) }));
    // Later spreads win: the 45 seconds of a cloud command replace the 10 seconds, and the tapped
    // effect replaces the command's own.
    this.commands.wait(wait, { ms: GATEWAY_MS, ...command, effect }, ({ failure, road }) => {
      // Drops the wanted state first, so that after a failure the switch already shows the
      // record's value when the toast appears.
      wait.unsubscribe();
      if (!failure) return;
      this.toast.showErrorToast(road ?? words[failure], this.texts.get('errors.network_error'));
    });
  }
}
