/*
 * Asks the Tuya platform for the state of one lock and offers it as signals for as long as a page
 * visit lasts. A question goes out when following starts, on a platform event for that lock, on
 * resume and when the network returns; its answer is merged into the told members, and a changed
 * alive is passed on to the home. A failed question may instead lead to an offer to delete the
 * lock. A waiting notice covers the time until the first question ends, and a running number keeps
 * outdated answers out.
 */
import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { firstValueFrom, from, timeout } from 'rxjs';
import { onResume } from '../../../platform/app-life';
import { onNativeEvent } from '../../../platform/native-events';
import { connectionType } from '../../../platform/network';
import { isMissing } from '../../../platform/phone';
import { type TuyaLockInfo, isUnbound, tuya } from '../../../platform/tuya';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { WayOut } from '../../../service/navigator/way-out';
import { GlobalService } from '../../../service/helper/global.service';
import { HomeService } from '../../../service/home.service';
import { CloudRemoval } from '../../../service/home/cloud-removal';
import { DEVICES, HomeKnowledge } from '../../../service/home/home-knowledge';
import { LogService } from '../../../service/log.service';
import type { DeviceRecord } from '../../../service/model/device';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { References } from '../../../service/references';
import { TextService } from '../../../service/text.service';
import { Visit } from '../../../utils/visit';
import { toldByPlatform } from './lock-state';

type Lock = Readonly<DeviceRecord>;

const PATIENCE_MS = 20_000;
/** A phone that has just woken up finds its network within this. */
const WAKES_MS = 3000;
const LEAVE_MS = 1000;
const nothing = () => undefined;

/** A lock of the Tuya platform while its panel is shown: the cloud doesn't know how it is. */
@Injectable()
export class PlatformLock {
  private readonly api = inject(HttpApiService);
  private readonly global = inject(GlobalService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly references = inject(References);
  private readonly removal = inject(CloudRemoval);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly wayOut = inject(WayOut);
  private questions = 0;
  /**
   * Limits the dialogs to one for each call of follow, whether about the network or about removal.
   */
  private hasAlerted = false;
  private askAgain: () => void = nothing;
  private notice = new Visit();
  private readonly isAnswered = signal(false);
  private readonly hasInternet = computed(
    () => connectionType() !== 'none' && !!this.global.isNetworkAvailable(),
  );

  /** Stands in place of what the home has of these members. */
  readonly told = signal<Partial<Lock>>({ battery: undefined, doorState: undefined });
  /** The platform has answered, and would tell of a change. */
  readonly isInReach = computed(() => this.hasInternet() && this.isAnswered());

  constructor() {
    // Holds the last known state, so that the effect's first run does nothing unless the network
    // has changed since construction.
    let had = this.hasInternet();
    effect(() => {
      const has = this.hasInternet();
      if (has === had) return;
      had = has;
      // What askAgain reads must not become a dependency: the effect should run for the network
      // alone, not for each answer.
      untracked(() => {
        this.isAnswered.set(false);
        if (has) this.askAgain();
      });
    });
  }

  /**
   * Also called again within the same visit when the lock turns out to have a new iotId; askAgain
   * then points to the new record, and a new alert is allowed.
   */
  follow(visit: Visit, lock: Lock): void {
    this.hasAlerted = false;
    this.askAgain = () => void this.ask(visit, lock);
    // The network effect doesn't end with the visit, so without this a returning network would
    // still ask for a lock whose page has closed.
    visit.add(() => (this.askAgain = nothing));
    this.isAnswered.set(false);
    visit.add(
      onNativeEvent<{ devId: string }>('IPCLockDpsDidUpdate', ({ devId }) => {
        if (devId === lock.iotId) this.askAgain();
      }),
    );
    // What has changed meanwhile, the platform tells to nobody.
    visit.add(
      onResume(() => {
        this.isAnswered.set(false);
        this.askAgain();
      }),
    );
    // Must come before the question, whose end takes this notice away.
    this.notice = this.wait(visit);
    if (this.global.isNetworkAvailable()) void this.ask(visit, lock);
    else {
      visit.after(WAKES_MS, () => {
        // If the network is back by now, the effect in the constructor has already asked, and that
        // question ends the notice.
        if (this.hasInternet()) return;
        this.stopWaiting();
        this.tellNoNetwork(visit);
      });
    }
  }

  /** Takes the waiting notice away from over the page: somebody is at the door. */
  stopWaiting(): void {
    this.notice.unsubscribe();
  }

  private async ask(visit: Visit, lock: Lock): Promise<void> {
    // With question 4 still open, an event starts question 5; when the answer to 4 arrives, 4 no
    // longer equals 5 and it is dropped.
    const question = ++this.questions;
    try {
      const answer = from(tuya.getLockInfo({ iotId: lock.iotId ?? '' }));
      // A platform that stays silent ends up in the catch block after 20 seconds; the native call
      // itself isn't cancelled.
      const info = await firstValueFrom(answer.pipe(timeout(PATIENCE_MS)));
      if (question === this.questions) this.take(lock, info);
    } catch (error) {
      this.log.warn('PlatformLock getLockInfo', error);
      // A missing lock counts as an answer, so it is in reach but told as not alive. Other errors,
      // a timeout included, put it out of reach.
      if (question === this.questions) this.isAnswered.set(isMissing(error));
      if (isMissing(error)) this.told.set({ ...this.told(), alive: 0 });
      else if (isUnbound(error)) void this.offerRemoval(visit, lock);
    } finally {
      this.stopWaiting();
    }
  }

  private take({ id }: Lock, info: TuyaLockInfo | undefined): void {
    // An empty answer says nothing about the lock: what was told before stays, and so does its
    // reach.
    if (!info || !Object.keys(info).length) return;
    this.isAnswered.set(true);
    this.told.update((before) => toldByPlatform(info, before));
    const { alive } = this.told();
    // Its card and its other pages go by the home.
    if (this.home.getDeviceById(id)?.alive !== alive) this.home.updateDevice({ alive }, id);
  }

  private tellNoNetwork(visit: Visit): void {
    if (!this.mayAlert(visit)) return;
    // The network may have come back while this was read, and somebody may be at the door.
    const leave = () => visit.closed || this.hasInternet() || this.navigator.pop();
    const ok = { text: 'confirm', handler: leave };
    this.toast.showAlertDialog(
      'common.offline',
      'common.please_check_network',
      ok,
      undefined,
      false,
    );
  }

  /** One that another phone has added anew has another id on the platform, and isn't gone. */
  private async offerRemoval(visit: Visit, lock: Lock): Promise<void> {
    // Only fresh knowledge of the home can justify an offer to delete; the page may also have
    // closed during the wait.
    if (!(await this.knowledge.renew(...DEVICES)) || visit.closed) return;
    const now = this.home.getDeviceById(lock.id);
    if (now && now.iotId !== lock.iotId) return this.follow(visit, now);
    if (!now || !this.mayAlert(visit)) return;
    this.toast.showAlertDialog(
      'security.mobile_alarm.no_contact_title',
      this.texts.get('alert.tuya_invalid_lock_tip').replace('#', () => lock.name ?? ''),
      { text: 'confirm', handler: () => void this.remove(visit, lock) },
      { text: 'cancel', role: 'cancel' },
      false,
    );
  }

  /**
   * Not a mere question: a true result uses up the one alert, so call it last, right before the
   * dialog.
   */
  private mayAlert(visit: Visit): boolean {
    if (visit.closed || this.hasAlerted) return false;
    return (this.hasAlerted = true);
  }

  /** The platform has dropped the lock already. */
  private async remove(visit: Visit, { id }: Lock): Promise<void> {
    if (visit.closed) return;
    // Kept for comparison after the wait, as the user may have switched to another home by then.
    const homeId = this.home.getHomeId() ?? '';
    const notice = this.wait(visit);
    // Serves as both callbacks of the room update: the lock is gone even if the rooms couldn't be
    // loaded.
    const done = () => {
      if (visit.closed) return;
      notice.unsubscribe();
      this.toast.showSuccessMessageToast('delete');
      this.wayOut.leadOn(visit, LEAVE_MS, () => this.navigator.pop());
    };
    const isGone = await this.removal.remove(id, this.api.deleteLock(homeId, id), (code) => {
      notice.unsubscribe();
      this.toast.showErrorToast(code);
    });
    if (!isGone || homeId !== this.home.getHomeId()) return;
    this.references.deviceGone({ id });
    this.updates.getThingShadowByHttp();
    this.home.updateRoomsFromCloud(homeId, done, done);
  }

  private wait(visit: Visit): Visit {
    this.toast.showWaitToast();
    // Tied to the visit, so the toast also goes when the page closes before anybody ends the
    // notice.
    const notice = new Visit(() => this.toast.hideToast());
    visit.add(notice);
    return notice;
  }
}
