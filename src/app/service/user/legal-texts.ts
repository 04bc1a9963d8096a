import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { LANGUAGES } from '../../utils/languages';
import { parseJson } from '../../utils/parse-json';
import { HttpApiService } from '../api/http-api.service';
import { LogService } from '../log.service';
import type { LegalText, TermCheck, TermData, TermRecord } from '../model/legal-texts';
import type { Result } from '../model/result';
import { StorageService } from '../storage.service';

/** One entry for each language; "LATEST" when what was accepted is up to date. */
type Version = { version: string; os: string; url: string };

/** The terms of use and the privacy policy: what was accepted on this phone, and whether there is a newer version. */
@Injectable({ providedIn: 'root' })
export class LegalTexts {
  private readonly api = inject(HttpApiService);
  private readonly storage = inject(StorageService);
  private readonly log = inject(LogService);

  accepted(): TermData {
    return (parseJson(this.storage.getLocalStorageItem('termData')) || {}) as TermData;
  }

  /** Gives nothing when the cloud could not be asked. Stores nothing: the user has to accept first. */
  async check(): Promise<TermCheck | undefined> {
    const accepted = this.accepted();
    // What was accepted before the app had all its languages is asked for once more.
    const complete = [accepted.agreement, accepted.policy].every((text) =>
      LANGUAGES.every((language) => text?.url[language]),
    );
    const ask = (type: 'AGREEMENT' | 'POLICY', text: LegalText) =>
      firstValueFrom(
        this.api.getLatestAppVersion(
          type,
          LANGUAGES.join(','),
          (complete && accepted[text]?.version) || '0.0.0',
        ),
      );
    try {
      const [agreement, policy] = await Promise.all([
        ask('AGREEMENT', 'agreement'),
        ask('POLICY', 'policy'),
      ]);
      return agreement && policy ? compare(accepted, agreement, policy) : undefined;
    } catch (error) {
      this.log.warn('LegalTexts checkTermUrls', error);
      return undefined;
    }
  }
}

function compare(
  accepted: TermData,
  agreement: Result<Version[]>,
  policy: Result<Version[]>,
): TermCheck | undefined {
  const nothing = { needUpdate: false, termData: null };
  if (agreement.code !== 200 || policy.code !== 200) return nothing;
  const termData = { ...accepted };
  for (const [text, { body }] of [
    ['agreement', agreement],
    ['policy', policy],
  ] as const) {
    if (body[0]?.version === 'LATEST') continue;
    const record = termRecord(body);
    if (!record) return undefined;
    termData[text] = record;
  }
  if (termData.agreement === accepted.agreement && termData.policy === accepted.policy) {
    return nothing;
  }
  const needUpdate =
    termData.agreement?.version !== accepted.agreement?.version ||
    termData.policy?.version !== accepted.policy?.version;
  return { needUpdate, termData };
}

/** Nothing when a language is missing. */
function termRecord(versions: Version[]): TermRecord | undefined {
  const urls = LANGUAGES.map((language) => versions.find(({ os }) => os === language)?.url);
  if (!urls.every(Boolean)) return undefined;
  const url = Object.fromEntries(LANGUAGES.map((language, index) => [language, urls[index]]));
  return { version: versions[0].version, url: url as TermRecord['url'] };
}
