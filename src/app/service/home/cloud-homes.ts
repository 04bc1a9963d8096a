import { Injectable, inject } from '@angular/core';
import { firstValueFrom, tap } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import type { HomeRecord } from '../model/home';
import { type Result, isFresh } from '../model/result';
import type { Records, Sent } from '../writes/records';
import { HomeStore, addressOf } from './home-store';

export interface NewHome {
  id: string;
  name: string;
  address: string;
  areaCode?: string;
  /** Of the template that is to be installed in it. */
  templateId?: string;
}

interface PlacedHome {
  id: string;
  name: string;
  areaCode: string;
}

/** The user's homes, to be written with `Writes`. */
@Injectable({ providedIn: 'root' })
export class CloudHomes implements Records<NewHome> {
  private readonly api = inject(HttpApiService);
  private readonly store = inject(HomeStore);
  /** The installations of templates, by home. */
  private readonly setups = new Map<string, string>();

  readonly kind = 'home';
  readonly essence = ({ name }: NewHome) => name;
  readonly list = () =>
    this.store.getHomeListFromStorage().map((home) => ({
      id: home.homeId,
      name: home.homeName,
      address: addressOf(home)?.trim() ?? '',
    }));

  readonly renew = async (): Promise<boolean> => {
    const reply = await firstValueFrom(this.api.getHomeList());
    if (!isFresh(reply)) return false;
    this.store.setHomeList(reply.body);
    return true;
  };

  readonly add = ({ name, address, areaCode, templateId }: NewHome): Sent => {
    const request: Sent = templateId
      ? this.api.createTplHome(templateId, name, areaCode ?? '')
      : this.api.createHome(name, address, areaCode);
    return request.pipe(
      tap((reply) => {
        const { code, body } = (reply ?? {}) as Partial<Result<HomeRecord & { setupId?: string }>>;
        if (code !== 200 || !body?.homeId) return;
        const { setupId, ...home } = body;
        if (setupId) this.setups.set(home.homeId, setupId);
        this.store.addHomeToHomeList({ ...home, homeName: home.homeName || name });
      }),
    );
  };

  readonly edit = ({ id, name, address }: NewHome): Sent => this.api.renameHome(id, name, address);

  readonly delete = (id: string): Sent => this.api.deleteHome(id);

  /** Where they are. The cloud takes that only together with the name, which another phone may have changed. */
  readonly places: Records<PlacedHome> = {
    kind: 'home',
    list: () =>
      this.store.getHomeListFromStorage().map(({ homeId, homeName, homeAreaCode }) => ({
        id: homeId,
        name: homeName,
        areaCode: homeAreaCode,
      })),
    renew: this.renew,
    edit: ({ id, name, areaCode }) => this.api.editHomeAddress(id, name, areaCode),
  };

  /** The installation of a template in that home. When the answer was lost, the installer's list tells it. */
  async setupOf({ id, name }: NewHome): Promise<string | undefined> {
    const told = this.setups.get(id);
    if (told) return told;
    const reply = await firstValueFrom(this.api.getUnFinishedTpl());
    return isFresh(reply)
      ? reply.body.findLast(({ homeName }) => homeName === name)?.setupId
      : undefined;
  }
}
