import { Injectable, inject } from '@angular/core';
import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../environments/environment';
import { isPhone } from '../platform/phone';
import { hostAddress } from '../utils/host-address';
import { parseJson } from '../utils/parse-json';
import { isRecord, list } from '../utils/shape';
import { HttpService } from './api/http.service';
import { CustomToastService } from './custom-toast.service';
import { UIDataService } from './helper/ui-data.service';
import { type IrCodeSet, getPayload, irCodeSet, stateKeys } from './infrared/key-payload';
import { lacksInfraredCode } from './intelligent/stored-form';
import type { SceneStep } from './model/scene';
import { TextService } from './text.service';

/** The codes of infrared remotes, from the outside library that knows them. It tells the user of its failures. */
@Injectable({ providedIn: 'root' })
export class InfraredService {
  private readonly http = inject(HttpService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** The first is the remote's own. @param rid its number in the library */
  async getCodeList(id?: string, rid?: string): Promise<IrCodeSet[] | undefined> {
    if (!id || !rid) return undefined;
    const hub = this.uiData.getDeviceById(this.uiData.getDeviceById(id)?.irDeviceId);
    const registration = hub?.payload?.RegistrationCode;
    if (!registration) return void this.toast.showErrorToast('register_key_empty');
    const reply = await this.request('d', { f: registration, m: 'none', r: rid });
    return reply === undefined ? undefined : list(irCodeSet)(reply);
  }

  /**
   * The actions, each remote's with the code for its state; nothing when one of those can't be had.
   * @param isExact takes no key that leaves the swing out
   */
  async withCodes(
    actions: readonly SceneStep[],
    { isExact = false } = {},
  ): Promise<SceneStep[] | undefined> {
    const coded = [...actions];
    for (const [place, action] of actions.entries()) {
      if (!lacksInfraredCode(action)) continue;
      const { device = {}, payload: state } = action;
      const codes = await this.getCodeList(device.id, device.rid);
      if (!codes) return undefined;
      const [key, substitute] = stateKeys(device, state);
      const sent = getPayload(device, codes[0], key, isExact ? undefined : substitute);
      if (!sent) return void this.toast.showModuleErrorToast('infrared', 10001);
      coded[place] = { ...action, infraredCode: { state, sent } };
    }
    return coded;
  }

  /** @param signed in the order of the alphabet */
  private async request(kind: string, signed: Record<string, string>): Promise<unknown> {
    const fields = { appid: environment.infraredAppId, c: kind, ...signed };
    const { language } = this.texts;
    const headers = { client: signature(Object.values(signed)), 'Accept-Language': language };
    const url = `${hostAddress(environment.infraredBase, 'http')}/chip/m2.php`;
    const body = isPhone() ? fields : formOf(fields);
    try {
      const reply = await firstValueFrom(
        this.http.post(`infrared${language}`, body, null, { headers }, url, true, fields),
      );
      return (isPhone() && isRecord(reply) ? parseJson(reply['data']) : reply) || {};
    } catch (failure) {
      const told = isRecord(failure) && (parseJson(failure['error']) || failure['error']);
      const code = isRecord(told) && told['code'];
      if (code) this.toast.showModuleErrorToast('infrared', String(code));
      else this.toast.showErrorToast(1109);
      return undefined;
    }
  }
}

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
