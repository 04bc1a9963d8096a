/*
 * Asks the cloud for the newest version of the app and brings it onto the phone. `checkAppVersion`
 * publishes the answer on the event bus, and on Android it also remembers the address and version
 * of the package. `upgradeApp` relies on these, so a check must have come before it; on iOS it
 * opens the store page instead. A download counts as complete only when the package has proved to
 * be the app's own.
 */
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../environments/environment';
import { appVersion } from '../platform/app-life';
import { isOwnPackage, openInstaller, openStorePage } from '../platform/app-update';
import { isPhone, phoneKind } from '../platform/phone';
import { versionNumber } from '../utils/version';
import { HttpApiService } from './api/http-api.service';
import { EventBusService } from './event/event-bus.service';
import { FileService } from './file.service';
import { isSecureAddress } from './file/secure-address';
import { LogService } from './log.service';

/** From 0 to 100, with the file's address once it is complete; -1 when the download has failed. */
export type UpgradeProgress = (percentage: number, file?: string) => void;

/** New versions of the app itself. */
@Injectable({ providedIn: 'root' })
export class UpdateService {
  private readonly api = inject(HttpApiService);
  private readonly bus = inject(EventBusService);
  private readonly files = inject(FileService);
  private readonly log = inject(LogService);
  private packUrl = '';
  private packVersion = '';

  /** Publishes `app_version_check`, whatever happens. */
  checkAppVersion(): void {
    // Both handlers go to one `then`, so a listener that throws while the answer is published
    // doesn't cause a second event.
    this.check().then(
      (answer) => this.bus.publish('app_version_check', answer),
      (error: unknown) => {
        this.log.warn('UpdateService checkAppVersion', error);
        this.bus.publish('app_version_check', { need: false, force: false });
      },
    );
  }

  /** On iOS the store takes over, and nothing is reported. */
  upgradeApp(progress: UpgradeProgress): void {
    if (phoneKind() === 'ios') {
      openStorePage(environment.appStoreUrl);
      return;
    }
    const fail = (error: unknown) => {
      this.log.error('UpdateService upgradeApp', error);
      progress(-1);
    };
    // The download may already have reported 100; only this step adds the file, which tells the
    // caller that it can be installed.
    const check = (file: string) =>
      isOwnPackage(file).then(
        (isOwn) => (isOwn ? progress(100, file) : fail('not this app')),
        fail,
      );
    // The version comes from the cloud and becomes part of a file name, so only digits, dots and
    // hyphens are kept.
    const name = `${this.packVersion.replace(/[^\d.-]/g, '')}.apk`;
    if (!isSecureAddress(this.packUrl)) fail('not secure');
    else this.files.download(this.packUrl, check, fail, (part) => progress(part), name);
  }

  onInstall(file: string): void {
    openInstaller(file);
  }

  checkUpdate(): void {
    if (isPhone()) this.log.log('UpdateService checkUpdate');
  }

  private async check(): Promise<{ need: boolean; force: boolean }> {
    if (!isPhone()) return { need: false, force: false };
    const { version, versionCode } = await appVersion();
    const current = `${version}-${versionCode}`;
    const os = phoneKind() === 'ios' ? 'ios' : 'android';
    const reply = await firstValueFrom(this.api.getLatestAppVersion('APP', os, current));
    const newest = reply?.code === 200 ? reply.body.version : '';
    if (!reply || !newest || newest === 'LATEST') return { need: false, force: false };

    // Anything but "optional", even a missing field, makes the update compulsory.
    const force = reply.body.required !== 'optional';
    // iOS leaves before the comparison: any version but "LATEST" is offered there.
    if (os === 'ios') return { need: true, force };
    this.packUrl = reply.body.url;
    this.packVersion = newest;
    return { need: isNewerApp(current, newest), force };
  }
}

/** Compares texts like "2.1.0-57": the version decides, then the code of the build. */
export function isNewerApp(current: string, newest: string): boolean {
  const [now, next] = [current.split('-'), newest.split('-')];
  // Exactly one hyphen is required, so "9.9.9" is never newer.
  if (now.length !== 2 || next.length !== 2) return false;
  if (now[0] === next[0]) return Number(next[1]) > Number(now[1]);
  return versionNumber(next[0]) > versionNumber(now[0]);
}
