import { type Signal, signal } from '@angular/core';
import { appVersion } from '../../../../platform/app-life';
import { ask } from '../../../../platform/phone';

/** Empty texts until the phone has told them, and in a browser. */
export function installedVersion(): Signal<{ version: string; versionCode: string }> {
  const installed = signal({ version: '', versionCode: '' });
  ask(async () => installed.set(await appVersion()));
  return installed;
}
