import { Injectable, inject } from '@angular/core';
import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { TimeoutError, firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { isPhone } from '../../platform/phone';
import { hostAddress } from '../../utils/host-address';
import { parseJson } from '../../utils/parse-json';
import {
  type Shape,
  type Shaped,
  givenList,
  isRecord,
  list,
  number,
  record,
  text,
} from '../../utils/shape';
import type { Visit } from '../../utils/visit';
import { HttpService } from '../api/http.service';
import { CustomToastService } from '../custom-toast.service';
import { UIDataService } from '../helper/ui-data.service';
import { LogService } from '../log.service';
import { StorageService } from '../storage.service';
import { TextService } from '../text.service';
import { type IrCodeSet, irCodeSet } from './key-payload';

const libraryType = record({ t: number, name: text });
const brand = record({ bid: text, name: text });
const registration = record({ ret_code: number, ret_msg: text });

export type Brand = Shaped<typeof brand>;
export interface RemoteType {
  /** The type of the remote's record: "a_c". */
  type: string;
  /** The library's number for it. */
  typeId?: string;
}

/** Air conditioner, television, network box and fan. */
const OFFERED_TYPES = [7, 2, 10, 6];
const GRANTED = 1;
const REGISTERED_BEFORE = 10011;
/** The kinds of request whose replies don't change. */
const KEPT = ['t', 'f', 'm1', 'l', 'd'];

/** Who asks: a page that was left hears nothing. */
export interface Asker {
  visit?: Visit;
  /** What the waiting notice says; there is none without. */
  notice?: string;
}

/**
 * The outside library that knows appliances, their brands and the codes of their remotes. It tells the user
 * of its failures, and then answers nothing.
 */
@Injectable({ providedIn: 'root' })
export class CodeLibrary {
  private readonly http = inject(HttpService);
  private readonly log = inject(LogService);
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** The library knows each hub by a code, and serves whoever names one. */
  private registerCode = '';
  private readonly fetched = new Map<string | undefined, IrCodeSet[]>();

  /** Asks in this hub's name from now on. False when it has none; the user has heard so. */
  useHub(hubId: string | undefined): boolean {
    const code = this.uiData.getDeviceById(hubId)?.payload?.RegistrationCode;
    if (code) this.registerCode = code;
    else this.toast.showErrorToast('register_key_empty');
    return !!code;
  }

  /** The same, unless there is a hub to ask for already. */
  hasHub(hubId: string | undefined): boolean {
    return !!this.registerCode || this.useHub(hubId);
  }

  /** Registers the hub, and answers the code without which it sends none of the library's. */
  async getActivatedCode(visit: Visit): Promise<string | undefined> {
    const ask = async (kind: string) => registration(await this.request(kind, {}, waiting(visit)));
    if (![GRANTED, REGISTERED_BEFORE].includes((await ask('r')).ret_code)) return undefined;
    const { ret_code, ret_msg } = await ask('ac');
    return ret_code === GRANTED ? ret_msg : undefined;
  }

  /** Asked in English, since the names become the types of records. */
  async getInfraredDeviceTypeList(visit: Visit): Promise<RemoteType[]> {
    const reply =
      parseJson(this.storage.getLocalStorageItem('infraredDeviceTypeList')) ||
      (await this.request('t', {}, waiting(visit), 'en'));
    const known = listIn(reply, libraryType) ?? [];
    return OFFERED_TYPES.flatMap((id) => known.filter(({ t }) => t === id)).map(({ t, name }) => ({
      type: name.toLowerCase().replace(/[ /]/, '_'),
      typeId: String(t),
    }));
  }

  async getDeviceAllBrands(visit: Visit, t: string): Promise<Brand[] | undefined> {
    return t ? listIn(await this.request('f', { t }, waiting(visit)), brand) : undefined;
  }

  /** A brand's candidates: one for each group, with a few keys ("m1"), or whole ones ("l"). */
  async getControllerList(
    visit: Visit,
    bid: string,
    t: string,
    kind: 'm1' | 'l',
  ): Promise<IrCodeSet[] | undefined> {
    if (!bid || !t) return undefined;
    return listIn(await this.request(kind, { bid, t, v: '0' }, waiting(visit)), irCodeSet);
  }

  /** The candidates of a group, still without codes. */
  async getSecControllerList(
    visit: Visit,
    bid: string,
    gid: string,
    t: string,
  ): Promise<IrCodeSet[] | undefined> {
    if (!bid || !t) return undefined;
    return listIn(await this.request('m2', { bid, gid, t }, waiting(visit)), irCodeSet);
  }

  /** Such a candidate with its codes. */
  async getSecCode(visit: Visit, candidate: IrCodeSet): Promise<IrCodeSet | undefined> {
    const { rid: r, dn_code = '' } = candidate;
    const reply = r ? await this.request('md', { dn_code, r }, waiting(visit)) : undefined;
    if (reply === undefined) return undefined;
    const [entry]: unknown[] = Array.isArray(reply) ? reply : [];
    if (isRecord(entry) && entry['rc_command']) return irCodeSet({ ...candidate, ...entry });
    return void this.toast.showErrorToast(
      (isRecord(entry) && text(entry['code'])) || 'network_error',
    );
  }

  /** The first is the remote's own. @param rid its number in the library */
  async getCodeList(id?: string, rid?: string, asker?: Asker): Promise<IrCodeSet[] | undefined> {
    if (!id || !rid || !this.hasHub(this.uiData.getDeviceById(id)?.irDeviceId)) return undefined;
    const reply = await this.request('d', { r: rid }, asker);
    const codes = reply === undefined ? undefined : list(irCodeSet)(reply);
    if (codes?.length) this.fetched.set(rid, codes);
    return codes;
  }

  /** What came last in this run: a panel that is opened again has its keys at once, also without internet. */
  knownCodeList(rid?: string): readonly IrCodeSet[] {
    return this.fetched.get(rid) ?? [];
  }

  private async request(
    kind: string,
    own: Record<string, string>,
    { visit, notice }: Asker = {},
    language = this.texts.language,
  ): Promise<unknown> {
    if (visit?.closed) return undefined;
    this.log.log('CodeLibrary request', kind, own);
    const wait =
      visit && notice !== undefined
        ? this.toast.waitDuring(visit, { message: notice, canLeave: true })
        : undefined;
    try {
      const reply = await this.post(kind, { ...own, f: this.registerCode, m: 'none' }, language);
      wait?.unsubscribe();
      return visit?.closed ? undefined : reply;
    } catch (failure) {
      wait?.unsubscribe();
      if (!visit?.closed) this.tell(failure);
      return undefined;
    }
  }

  private async post(
    c: string,
    signed: Record<string, string>,
    language: string,
  ): Promise<unknown> {
    const asked = inOrder({ c, ...signed });
    const fields = { appid: environment.infraredAppId, ...asked };
    const client = signature(Object.values(inOrder(signed)));
    const options = { headers: { client, 'Accept-Language': language } };
    const url = `${hostAddress(environment.infraredBase, 'http')}/chip/m2.php`;
    const body = isPhone() ? fields : formOf(fields);
    const reply = await firstValueFrom(
      this.http.post(`infrared${language}`, body, null, options, url, KEPT.includes(c), asked),
    );
    if (reply === null && this.http.isOffline()) throw new Error('The phone has no network');
    return (isPhone() && isRecord(reply) ? parseJson(reply['data']) : reply) || {};
  }

  private tell(failure: unknown): void {
    const told = isRecord(failure) && (parseJson(failure['error']) || failure['error']);
    const code = isRecord(told) && text(told['code']);
    const hasAnswered = code || (isRecord(failure) && failure['status']);
    if (hasAnswered) this.toast.showModuleErrorToast('infrared', code || '');
    else this.toast.showErrorToast(failure instanceof TimeoutError ? 'timeout' : 1109);
  }
}

const waiting = (visit: Visit): Asker => ({ visit, notice: '' });

const listIn = <T>(reply: unknown, entry: Shape<T>): T[] | undefined =>
  givenList(entry)(isRecord(reply) && reply['rs']);

const inOrder = (fields: Record<string, string>): Record<string, string> =>
  Object.fromEntries(Object.entries(fields).sort(([one], [other]) => (one < other ? -1 : 1)));

function signature(values: readonly string[]): string {
  const time = Math.round(Date.now() / 1000);
  const digest = bytesToHex(md5(utf8ToBytes(values.join('') + time)));
  return `${time}_${[1, 3, 7, 15, 31].map((place) => digest[place]).join('')}`;
}

function formOf(fields: Record<string, string>): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  return form;
}
