import { Injectable, computed, inject, signal } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { HttpApiService } from '../api/http-api.service';
import { HomeList } from '../home/home-list';
import { hasNoRight, isFresh } from '../model/result';
import type { CloudScene } from '../model/scene';
import { UserInfoService } from '../user/user-info.service';

export type OnFail = (code: number) => void;

/** The code of a request that got no answer. */
export const NO_ANSWER = 1109;

/** The manual scenes and the automations of the home, as the cloud keeps them. */
@Injectable({ providedIn: 'root' })
export class CloudLists {
  private readonly api = inject(HttpApiService);
  private readonly homes = inject(HomeList);
  private readonly userInfo = inject(UserInfoService);
  /** Most answers tell what is known: then no page reads its triggers and actions again. */
  private readonly records = signal<readonly CloudScene[]>([], { equal: isEqual });
  /** Whose records these are, whether they are still all there, and whether the cloud's last answer was fresh. */
  private source: { homeId?: string; isFilled?: boolean; isFresh?: boolean } = {};
  private asked = 0;
  private taken = 0;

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
   * A failure keeps the last lists, and a kept reply fills empty ones only. Calls neither callback when the
   * app has gone on to another home.
   */
  load(homeId: string | null, onDone?: () => void, onFail?: OnFail): void {
    if (!homeId) return;
    const turn = ++this.asked;
    this.api.getSceneList(homeId).subscribe((reply) => {
      if (homeId !== this.userInfo.getHomeId()) return;
      if (homeId !== this.source.homeId) this.clear();
      if (hasNoRight(reply)) this.homes.askWhetherLeft();
      if (reply?.code !== 200) return onFail?.(reply?.code ?? NO_ANSWER);
      if (turn > this.taken) {
        const { body } = reply;
        const isKept = !isFresh(reply);
        if (!isKept) this.taken = turn;
        if (!isKept || !this.source.isFilled) this.records.set(body ?? []);
        this.source = { homeId, isFilled: true, isFresh: !!body && !isKept };
      }
      onDone?.();
    });
  }

  /** Whether the cloud has told all of them just now. */
  renew(homeId: string | null): Promise<boolean> {
    return new Promise((tell) =>
      this.load(
        homeId,
        () => tell(!!this.source.isFresh),
        () => tell(false),
      ),
    );
  }

  /** Switches an automation. Without an answer, the lists tell whether it has been done. */
  enable(homeId: string, id: string, enable: number, onDone: () => void, onFail: OnFail): void {
    const takeOver = () => {
      this.records.update((all) => all.map((it) => (it.id === id ? { ...it, enable } : it)));
      onDone();
    };
    this.api.enableAuto(enable, homeId, id).subscribe((reply) => {
      if (reply?.code === 200) {
        this.load(homeId, () => (this.hasAllOf(homeId) ? onDone() : takeOver()), takeOver);
      } else if (reply) {
        onFail(reply.code);
        this.load(homeId);
      } else {
        const fail = () => onFail(NO_ANSWER);
        const isDone = () =>
          this.hasAllOf(homeId) &&
          this.records().some((it) => it.id === id && Number(it.enable) === enable);
        this.load(homeId, () => (isDone() ? onDone() : fail()), fail);
      }
    });
  }

  hasAllOf(homeId: string): boolean {
    return homeId === this.source.homeId && !!this.source.isFresh;
  }

  forgetScenes(): void {
    this.records.set(this.ofType('auto'));
    this.source = { homeId: this.source.homeId };
  }

  clear(): void {
    this.records.set([]);
    this.source = {};
  }

  private ofType(type: string): CloudScene[] {
    return this.records().filter(({ sceneType }) => sceneType === type);
  }
}
