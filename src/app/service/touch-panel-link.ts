import { Injectable, inject } from '@angular/core';
import { type Observable, map, of, switchMap, tap } from 'rxjs';
import { parseJson } from '../utils/parse-json';
import { Visit } from '../utils/visit';
import { AddingService } from './adding/adding.service';
import { BOUND_ELSEWHERE } from './api/bind-in-cloud';
import { HttpApiService } from './api/http-api.service';
import { CustomToastService, type TextCode } from './custom-toast.service';
import { GatewayService } from './gateway.service';
import { GlobalUpdateService } from './global-update.service';
import { HomeService } from './home.service';
import { HomeKnowledge } from './home/home-knowledge';
import { LogService } from './log.service';
import { isFresh } from './model/result';
import { NavigatorService } from './navigator/navigator.service';
import { References } from './references';
import { StorageService } from './storage.service';
import { TextService } from './text.service';
import { WayOut } from './navigator/way-out';
import { Writes } from './writes/writes';

/** Kept on the phone: who breaks the naming off has ended the app. */
const ADDED = 'touch_panels';

/** Adds the touch-panel gateway whose code the phone's camera has read, or puts it in another's place. */
@Injectable({ providedIn: 'root' })
export class TouchPanelLink {
  private readonly adding = inject(AddingService);
  private readonly api = inject(HttpApiService);
  private readonly gateway = inject(GatewayService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly references = inject(References);
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly wayOut = inject(WayOut);
  private readonly writes = inject(Writes);
  /** By home and code: the gateways that were there before the first try. */
  private readonly tried = new Map<string, Set<string>>();

  /** While the user is asked: a panel that another phone has added before isn't the one that he adds. */
  renewHome(): void {
    void this.knowledge.renew('things');
  }

  /** For a link: the scan widget has a dialog of its own, with one more choice. */
  ask(code: string): void {
    this.renewHome();
    this.toast.showAlertDialog(
      'scan.sure_add_touch_gateway',
      '',
      { text: 'scan.confirm', handler: () => this.add(code) },
      { text: 'scan.cancel', role: 'cancel' },
      false,
    );
  }

  add(code: string, asMaster = false): void {
    const homeId = this.home.getHomeId();
    if (!homeId) return this.toast.showErrorToast('home_not_found');
    void this.bind(homeId, code, asMaster);
  }

  async replace(code: string): Promise<void> {
    const homeId = this.home.getHomeId() ?? '';
    const { oldSerialNo } = this.gateway;
    const leaving = this.references.gatewayLeaves(oldSerialNo);
    const request = this.api.replaceTouchPanelGatewayWithQRCode(oldSerialNo, homeId, code);
    const isReplaced = async () =>
      (await this.readThingsOf(homeId)) ? !this.home.getDeviceById(oldSerialNo) : undefined;
    const isDone = await this.writes.send(new Visit(), 'edit', request, isReplaced, {
      errors: (failure) => {
        if (failure !== 'unknown') leaving.unsubscribe();
        return failure === 'undone' ? 'network_error' : undefined;
      },
      say: (fault) => this.toast.showErrorToast(fault),
    });
    if (!isDone) return;
    this.toast.showSuccessMessageToast('replace_gateway');
    // Nothing that the app holds of the home is true any more.
    const reopen = () => {
      if (homeId === this.home.getHomeId()) this.navigator.navigateRoot('/welcome', { homeId });
    };
    this.wayOut.leadOn(new Visit(), 3000, () => this.home.initCurrentHome(reopen, reopen));
  }

  private async bind(homeId: string, code: string, asMaster: boolean): Promise<void> {
    if (this.added.has(code)) {
      // Its adding may have been broken off. A full home can go on with it, too.
      const looking = this.toast.waitDuring(new Visit());
      const panel = await this.find(homeId, code);
      looking.unsubscribe();
      if (panel) return this.configure(panel);
    }
    if (!(await this.adding.isSure('TouchPanelGateway'))) return;
    const refusal = this.adding.refusalOf('TouchPanelGateway');
    if (refusal) return this.toast.showErrorToast(refusal);
    const attempt = `${homeId} ${code}`;
    const known = this.tried.get(attempt) ?? new Set(this.home.getGateways().map(({ id }) => id));
    this.tried.set(attempt, known);
    let named = '';
    let found: string | undefined;
    const isThere = async () => {
      found = await this.find(homeId, code);
      return found === undefined ? undefined : !!found;
    };
    const request = this.roleOf(homeId, code, asMaster).pipe(
      switchMap((keep) => this.api.bindTouchPanelGatewayWithQRCode(homeId, code, keep)),
      tap((reply) => (named = (reply?.code === 200 && reply.body.serialNo) || '')),
    );
    let fault = 'network_error' as TextCode;
    const waiting = this.toast.waitDuring(new Visit());
    await this.writes.send(new Visit(), 'add', request, isThere, {
      notice: false,
      errors: (failure) => (failure === 'undone' ? 'network_error' : undefined),
      say: (told) => (fault = told),
    });
    // An earlier try, whose answer was lost, has bound it.
    if (fault === BOUND_ELSEWHERE && (await isThere()) === undefined) fault = 'not_known';
    waiting.unsubscribe();
    if (named) {
      // One that was only found may be another phone's.
      this.tried.delete(attempt);
      const added = JSON.stringify([...this.added.set(code, named)]);
      this.storage.setLocalStorageItem(this.storage.ownKey(ADDED), added);
    }
    const serialNo = named || found;
    if (serialNo) {
      setTimeout(() => this.configure(serialNo), 1000);
    } else {
      this.log.warn('TouchPanelLink add', fault);
      const home = this.panels().length ? 'panel' : 'gateway';
      this.toast.showErrorToast(fault === BOUND_ELSEWHERE ? `${fault}_${home}` : fault);
    }
  }

  /** The panel with this code, empty when the home doesn't have it; nothing when nobody could say. */
  private async find(homeId: string, code: string): Promise<string | undefined> {
    if (!(await this.readThingsOf(homeId))) return undefined;
    const added = this.added.get(code);
    if (added && this.home.getDeviceById(added)) return added;
    const before = this.tried.get(`${homeId} ${code}`);
    const found = this.panels().filter((id) => before?.has(id) === false);
    return found.length === 1 ? found[0] : '';
  }

  /** Those of the home whose code this phone doesn't know. */
  private panels(): string[] {
    const added = [...this.added.values()];
    return this.home
      .getGateways()
      .filter(({ id, type }) => type === 'TouchPanelGateway' && !added.includes(id))
      .map(({ id }) => id);
  }

  /** The serial numbers of the panels that this phone has added, by their codes, which don't tell them. */
  private get added(): Map<string, string> {
    const kept = parseJson(this.storage.getLocalStorageItem(this.storage.ownKey(ADDED)));
    return new Map(Array.isArray(kept) ? (kept as [string, string][]) : []);
  }

  /** What the next home has says nothing about this one. */
  private async readThingsOf(homeId: string): Promise<boolean> {
    return homeId === (this.home.getHomeId() ?? '') && this.updates.readThings();
  }

  /** 2 makes it the home's master. So does the cloud's word where the app knows of no other gateway. */
  private roleOf(homeId: string, qrCode: string, asMaster: boolean): Observable<1 | 2> {
    if (asMaster || this.home.isLed()) return of(asMaster ? 2 : 1);
    return this.gateway
      .getCheckKeepVal({ homeId, qrCode })
      .pipe(map((reply) => (isFresh(reply) && reply.body.checkKeep ? 2 : 1)));
  }

  private configure(serialNo: string): void {
    this.navigator.navigateForward('/manage/select-param', {
      id: serialNo,
      name: this.texts.get('device_type.TouchPanelGateway'),
    });
  }
}
