import { Injectable, computed, inject, signal } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { HttpApiService } from '../api/http-api.service';
import { Asking } from '../home/asking';
import { HomeList } from '../home/home-list';
import { Told } from '../home/told';
import { hasNoRight, isFresh } from '../model/result';
import type { CloudScene } from '../model/scene';
import { UserInfoService } from '../user/user-info.service';

export type OnFail = (code: number) => void;

/** The code of a request that got no answer. */
export const NO_ANSWER = 1109;

/** On most networks the cloud has answered by then, and the welcome page is still shown. */
const PATIENCE_MS = 500;

/** The manual scenes and the automations of the home, as the cloud keeps them. */
@Injectable({ providedIn: 'root' })
export class CloudLists {
  private readonly api = inject(HttpApiService);
  private readonly homes = inject(HomeList);
  private readonly userInfo = inject(UserInfoService);
  /** Most answers tell what is known: then no page reads its triggers and actions again. */
  private readonly records = signal<readonly CloudScene[]>([], { equal: isEqual });
  /** Whose records these are, and whether they are still all there. */
  private source: { homeId?: string; isFilled?: boolean } = {};
  private readonly asking = new Asking(() => this.load(this.userInfo.getHomeId()));

  readonly told = new Told();

  readonly all = this.records.asReadonly();
  readonly scenes = computed(() =>
    this.ofType('scene').map(({ id, reportId, sceneName, icon, action }) => ({
      id,
      reportId,
      name: sceneName,
      icon,
      lists: action,
    })),
  );
  readonly automations = computed(() =>
    this.ofType('auto').map((record) => ({ ...record, name: record.sceneName })),
  );

  /**
   * A failure keeps the last lists, and a kept reply fills empty ones only: then the cloud is asked again.
   * Calls neither callback when the app has gone on to another home.
   * @param onDone hears whether the cloud has told them just now
   */
  load(homeId: string | null, onDone?: (isFresh: boolean) => void, onFail?: OnFail): void {
    if (!homeId) return;
    const question = this.asking.begin();
    this.api.getSceneList(homeId).subscribe((reply) => {
      if (homeId !== this.userInfo.getHomeId()) return;
      if (homeId !== this.source.homeId) this.clear();
      if (this.asking.isOvertaken(question)) return onDone?.(true);
      if (isFresh(reply)) {
        this.asking.succeed(question);
        this.records.set(reply.body);
        this.source = { homeId, isFilled: true };
        this.told.note(homeId);
        return onDone?.(true);
      }
      if (hasNoRight(reply)) this.homes.askWhetherLeft();
      else this.asking.fail(question);
      if (reply?.code !== 200) return onFail?.(reply?.code ?? NO_ANSWER);
      this.takeKept(homeId, reply.body);
      onDone?.(false);
    });
    if (this.isEmpty(homeId)) setTimeout(() => this.recall(homeId), PATIENCE_MS);
  }

  /** Until the cloud answers, the home has the scenes that the phone has kept of it. */
  private recall(homeId: string): void {
    if (!this.isEmpty(homeId)) return;
    this.api.getKeptScenes(homeId).subscribe((kept) => {
      if (kept?.body && homeId === this.userInfo.getHomeId()) this.takeKept(homeId, kept.body);
    });
  }

  private takeKept(homeId: string, kept: readonly CloudScene[]): void {
    if (!this.isEmpty(homeId)) return;
    this.records.set(kept);
    this.source = { homeId, isFilled: true };
  }

  private isEmpty = (homeId: string) => homeId !== this.source.homeId || !this.source.isFilled;

  /** Asks again if the last question has found no answer. */
  catchUp(): void {
    if (this.asking.hasFailed) this.load(this.userInfo.getHomeId());
  }

  /** Whether the cloud has told all of them just now. */
  renew(homeId: string | null): Promise<boolean> {
    return new Promise((tell) => this.load(homeId, tell, () => tell(false)));
  }

  /** Switches an automation. Without an answer, the lists tell whether it has been done. */
  enable(homeId: string, id: string, enable: number, onDone: () => void, onFail: OnFail): void {
    const takeOver = () => {
      this.records.update((all) => all.map((it) => (it.id === id ? { ...it, enable } : it)));
      onDone();
    };
    this.api.enableAuto(enable, homeId, id).subscribe((reply) => {
      if (reply?.code === 200) {
        this.load(homeId, (isFresh) => (isFresh ? onDone() : takeOver()), takeOver);
      } else if (reply) {
        onFail(reply.code);
        this.load(homeId);
      } else {
        const fail = () => onFail(NO_ANSWER);
        const isDone = () =>
          this.records().some((it) => it.id === id && Number(it.enable) === enable);
        this.load(homeId, (isFresh) => (isFresh && isDone() ? onDone() : fail()), fail);
      }
    });
  }

  forgetScenes(): void {
    this.records.set(this.ofType('auto'));
    this.source = { homeId: this.source.homeId };
    this.told.forget();
  }

  clear(): void {
    this.records.set([]);
    this.source = {};
    this.told.forget();
  }

  private ofType(type: string): CloudScene[] {
    return this.records().filter(({ sceneType }) => sceneType === type);
  }
}
