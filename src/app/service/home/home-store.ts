import { Injectable, inject } from '@angular/core';
import { isPhone } from '../../platform/phone';
import { parseJson } from '../../utils/parse-json';
import { EventBusService } from '../event/event-bus.service';
import { forgetCertificates } from '../helper/forget-certificates';
import { LogService } from '../log.service';
import type { HomeRecord, MemberRecord } from '../model/home';
import { StorageService } from '../storage.service';
import { copyKey } from '../storage/home-copies';
import { LockPlatformLogin } from '../user/lock-platform-login';
import { UserInfoService } from '../user/user-info.service';

/** Which home is the current one; a link or notice may know no more of it than its id. */
export type StoredHome = Partial<HomeRecord>;
export type Owner = Pick<MemberRecord, 'memberId' | 'memberName'>;

/** In words: the names of its place, or what somebody has typed. */
export const addressOf = (home: StoredHome): string | undefined =>
  home.homeAreaCode
    ? [home.homeProvince, home.homeCity, home.homeDistrict].join('')
    : home.homeAddress;

const TUYA_KEYS = ['tuyaCountryCode', 'tuyaUid', 'tuyaPwd', 'tuyaHome'];
/** The home whose account the phone is signed in to, also while another one is open. */
const TUYA_OWNER = 'tuyaOwner';

/**
 * The user's homes as the phone keeps them. The current home is read anew each time, so that every
 * reader sees at once what another one has written.
 */
@Injectable({ providedIn: 'root' })
export class HomeStore {
  private readonly storage = inject(StorageService);
  private readonly userInfo = inject(UserInfoService);
  private readonly bus = inject(EventBusService);
  private readonly log = inject(LogService);
  private readonly lockPlatform = inject(LockPlatformLogin);
  /** The Tuya home that this run has signed in to. */
  private tuyaSignedIn: string | null = null;

  getHomeId(): string | null {
    return this.userInfo.getHomeId();
  }

  getHomeName(): string | undefined {
    return this.home()?.homeName;
  }

  getHomeAddress(): string | undefined {
    return addressOf(this.home() ?? {});
  }

  isHomeOwner(): boolean | undefined {
    return this.home()?.isOwner;
  }

  isEngmodeHome(): boolean {
    return !!this.home()?.isEngMode;
  }

  /** Makes the home the current one; without a record there is none. */
  setHomeInfo(home: StoredHome = {}): void {
    const isOther = (home.homeId ?? null) !== this.getHomeId();
    if (isOther) this.forgetTuyaAccount();
    if (home.homeId) this.storage.noteOpenHome(home.homeId);
    this.write('home', home);
    if (isOther) this.bus.publish('home_changed');
  }

  setHomeName(homeName: string): void {
    this.describe({ homeName });
  }

  setHomeAddress(homeAddress: string): void {
    this.write('home', { ...this.home(), homeAddress });
  }

  /** The user has handed the home over. */
  toBeOrdinaryMember(): void {
    this.describe({ isOwner: false });
  }

  /** As the cloud has just said. Names aren't unique: only the id makes the user the owner. */
  updateHomeOwner(homeId: string, owner: Owner): void {
    if (homeId !== this.getHomeId()) {
      this.log.log(`HomeStore updateHomeOwner for ${this.getHomeId()} not homeId ${homeId}`);
      return;
    }
    const isOwner = owner.memberId === this.userInfo.getUserId();
    this.describe({ homeOwner: owner.memberName, isOwner });
  }

  getHomeListFromStorage(): HomeRecord[] {
    const list = this.read(this.userInfo.homeListKey());
    return Array.isArray(list) ? list.filter((home) => typeof home?.homeId === 'string') : [];
  }

  isOwnHome(homeId: string | null): boolean {
    return this.getHomeListFromStorage().some((home) => home.homeId === homeId);
  }

  setHomeList(list: readonly HomeRecord[]): void {
    const isGone = ({ homeId }: HomeRecord) => !list.some((home) => home.homeId === homeId);
    const gone = this.getHomeListFromStorage().filter(isGone);
    if (gone.length) this.forgetGatewaysBut(list);
    const owner = this.storage.getLocalStorageItem(TUYA_OWNER);
    if (owner && !list.some(({ homeId }) => homeId === owner)) this.signOutOfTuya();
    this.write(this.userInfo.homeListKey(), list);
  }

  /** The user has these homes and no others: what the phone has kept of others goes. */
  replaceHomes(list: readonly HomeRecord[]): void {
    this.setHomeList(list);
    this.storage.forgetHomes((homeId) => !list.some((home) => home.homeId === homeId));
  }

  addHomeToHomeList(home: HomeRecord): void {
    const others = this.getHomeListFromStorage().filter(({ homeId }) => homeId !== home.homeId);
    this.setHomeList([...others, home]);
  }

  delHomeFromHomeList(homeId: string): void {
    this.setHomeList(this.getHomeListFromStorage().filter((home) => home.homeId !== homeId));
    this.storage.forgetHomes((other) => other === homeId);
  }

  /** Remembers the main gateway of the current home, so that it can be found on the local network. */
  setHomeGateway(homeId: string, serialNo: string): void {
    if (this.getHomeId()) this.write(this.gatewayKey(), { homeId, serialNo });
  }

  getHomeGateway(): { homeId: string; serialNo: string } | undefined {
    return (this.read(this.gatewayKey()) || undefined) as ReturnType<HomeStore['getHomeGateway']>;
  }

  cleanHomeGateway(): void {
    this.storage.removeLocalStorageItem(this.gatewayKey());
  }

  getTuyaCountryCode(): string {
    return this.storage.getLocalStorageItem('tuyaCountryCode') || '86';
  }

  setTuyaCountryCode(code: string): void {
    this.storage.setLocalStorageItem('tuyaCountryCode', code);
  }

  getTuyaUid(): string | null {
    return this.storage.getLocalStorageItem('tuyaUid') || null;
  }

  setTuyaUid(uid: string): void {
    this.storage.setLocalStorageItem('tuyaUid', uid);
  }

  getTuyaPwd(): string | null {
    return this.storage.getLocalStorageItem('tuyaPwd') || null;
  }

  setTuyaPwd(pwd: string): void {
    this.storage.setLocalStorageItem('tuyaPwd', pwd);
  }

  getTuyaHomeId(): string | null {
    return this.storage.getLocalStorageItem('tuyaHome') || null;
  }

  /** Signs in to the home's Tuya account, on which some of its locks live. */
  signInToTuya(): void {
    const homeId = this.getHomeId();
    const uid = this.getTuyaUid();
    // Who has lost the home may still be on one of its pages.
    if (!homeId || !uid || !this.isOwnHome(homeId)) return;
    const account = {
      countryCode: this.getTuyaCountryCode(),
      uid,
      password: this.getTuyaPwd() ?? '',
    };
    const before = this.storage.getLocalStorageItem(TUYA_OWNER);
    this.storage.setLocalStorageItem(TUYA_OWNER, homeId);
    this.lockPlatform.signIn(account).then(
      (tuyaHomeId) => {
        if (!tuyaHomeId) return;
        // Another sign-in may have failed meanwhile.
        this.storage.setLocalStorageItem(TUYA_OWNER, homeId);
        if (homeId === this.getHomeId()) this.setTuyaHomeInfo(tuyaHomeId);
      },
      (error: unknown) => {
        this.log.warn('HomeStore signInToTuya', error);
        // The phone is still signed in there.
        const isSame = this.storage.getLocalStorageItem(TUYA_OWNER) === homeId;
        if (before && isSame) this.storage.setLocalStorageItem(TUYA_OWNER, before);
      },
    );
  }

  /** The phone has signed in to the home's Tuya account; its locks may now send notices. */
  setTuyaHomeInfo(tuyaHomeId: string): void {
    this.storage.setLocalStorageItem('tuyaHome', tuyaHomeId);
    this.setTuyaAccountHasLogin(true);
    const token = this.userInfo.getPushToken();
    if (isPhone() && token) this.lockPlatform.bindPush(token);
  }

  /** Never true for another user or another home: their sign-in leaves no account behind. */
  getTuyaAccountHasLogin(): boolean {
    return this.tuyaSignedIn !== null && this.tuyaSignedIn === this.getTuyaHomeId();
  }

  setTuyaAccountHasLogin(signedIn: boolean): void {
    this.tuyaSignedIn = signedIn ? this.getTuyaHomeId() : null;
  }

  /** A home that is gone may have had gateways that the phone can't name any more. */
  private forgetGatewaysBut(homes: readonly HomeRecord[]): void {
    const kept = homes
      .map(({ homeId }) => this.read(copyKey(homeId, 'homeGateway')))
      .flatMap((gateway) => (gateway && 'serialNo' in gateway ? String(gateway.serialNo) : []));
    this.storage
      .forgetDevices(kept)
      .catch((error: unknown) => this.log.warn('HomeStore forgetDevices', error));
    if (!isPhone()) return;
    forgetCertificates(kept).catch((error: unknown) =>
      this.log.warn('HomeStore forgetCertificates', error),
    );
  }

  /** Else its locks would still ring here, and show who stands at the door. */
  private signOutOfTuya(): void {
    this.setTuyaAccountHasLogin(false);
    this.storage.removeLocalStorageItem(TUYA_OWNER);
    this.lockPlatform.signOut();
  }

  private forgetTuyaAccount(): void {
    for (const key of TUYA_KEYS) this.storage.removeLocalStorageItem(key);
  }

  /** Changes the current home here and in the list of homes. */
  private describe(change: Partial<HomeRecord>): void {
    const home = this.home();
    if (!home) return;
    this.write('home', { ...home, ...change });
    this.setHomeList(
      this.getHomeListFromStorage().map((other) =>
        other.homeId === home.homeId ? { ...other, ...change } : other,
      ),
    );
  }

  private home(): StoredHome | undefined {
    return this.read('home') || undefined;
  }

  private read(key: string): object | false {
    return parseJson(this.storage.getLocalStorageItem(key));
  }

  private write(key: string, value: object): void {
    this.storage.setLocalStorageItem(key, JSON.stringify(value));
  }

  private gatewayKey(): string {
    return copyKey(this.getHomeId(), 'homeGateway');
  }
}
