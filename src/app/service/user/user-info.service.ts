import { Injectable, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { nativeEvents } from '../../platform/native-events';
import { phoneKind } from '../../platform/phone';
import { parseJson } from '../../utils/parse-json';
import { text } from '../../utils/shape';
import { LogService } from '../log.service';
import type { HomeRecord } from '../model/home';
import type { LoginRecord } from '../model/login';
import type { FavouriteDevice, HomeSettings, UserSettings } from '../model/user-settings';
import { StorageService } from '../storage.service';
import { PushRegistration } from './push-registration';
import * as changes from './settings-changes';

/** What belongs to the account alone. All else that is stored belongs to the phone, or names its user or home. */
const ACCOUNT_KEYS = [
  'home',
  'user',
  'userId',
  'clientId',
  'userName',
  'nickName',
  'userSetting',
  'userMessage',
  'templates',
  'inprogress_tpl',
  'remoteStates',
  'tuyaCountryCode',
  'tuyaUid',
  'tuyaPwd',
  'tuyaHome',
  'tuyaOwner',
] as const;

/** A burst of changes redraws the home-screen widgets once. */
const WIDGET_REFRESH_MS = 3000;

/** The signed-in account as it is stored on the phone: login, identity, and the settings of its homes. */
@Injectable({ providedIn: 'root' })
export class UserInfoService {
  private readonly storage = inject(StorageService);
  private readonly push = inject(PushRegistration);
  private readonly log = inject(LogService);
  private widgetRefresh?: ReturnType<typeof setTimeout>;

  setUserInfo(record: Partial<LoginRecord>): void {
    this.storage.setLocalStorageItem('user', JSON.stringify(record));
  }

  /** An empty record when nobody is signed in. */
  getUserInfo(): Partial<LoginRecord> {
    return this.read<LoginRecord>('user');
  }

  getAccessToken(): string | null {
    return this.getUserInfo().accessToken || null;
  }

  getRefreshToken(): string | null {
    return this.getUserInfo().refreshToken || null;
  }

  getTokenType(): string | null {
    return this.getUserInfo().tokenType || null;
  }

  setUserId(userId?: string | null): void {
    this.keep('userId', userId);
  }

  getUserId(): string | null {
    return this.storage.getLocalStorageItem('userId') || null;
  }

  setClientId(clientId?: string | null): void {
    this.keep('clientId', clientId);
  }

  getClientId(): string | null {
    return this.storage.getLocalStorageItem('clientId') || null;
  }

  setUserName(userName?: string | null): void {
    this.keep('userName', userName);
  }

  getUserName(): string | null {
    return this.storage.getLocalStorageItem('userName') || null;
  }

  setNickName(nickName?: string | null): void {
    this.keep('nickName', nickName);
  }

  getNickName(): string | null {
    return this.storage.getLocalStorageItem('nickName') || null;
  }

  /** "1" once the privacy policy was accepted on this phone. */
  setLoginTag(tag?: string | null): void {
    this.keep('loginTag', tag);
  }

  getLoginTag(): boolean {
    return this.storage.getLocalStorageItem('loginTag') === '1';
  }

  getPushToken(): string | null {
    const token = this.storage.getLocalStorageItem('XGPushToken');
    // Earlier versions of the app stored the text "null" for a phone without a token.
    return token && token !== 'null' ? token : null;
  }

  getHomeId(): string | null {
    return text(this.read<HomeRecord>('home').homeId) || null;
  }

  /** Under which the account's homes are stored. */
  homeListKey(): string {
    return this.storage.ownKey('homeList');
  }

  /** Forgets the account and its homes. Language, room pictures, accepted legal texts and push token stay with the phone. */
  clearLocalStorage(): void {
    this.storage.removeLocalStorageItem(this.homeListKey());
    this.storage.forgetHomes(() => true);
    for (const key of ACCOUNT_KEYS) this.storage.removeLocalStorageItem(key);
  }

  /** Ends the phone's registration at the push service. */
  unregisterXGPush(account: string | null): void {
    if (account) this.push.unregister(account);
  }

  /** Asks the Android home-screen widgets to draw themselves anew, once things have calmed down. */
  androidWidgetTrigger(): void {
    if (phoneKind() !== 'android') return;
    clearTimeout(this.widgetRefresh);
    this.widgetRefresh = setTimeout(() => this.refreshWidgets(), WIDGET_REFRESH_MS);
  }

  /** A copy, which may be changed freely. */
  getUserSetting(): UserSettings {
    const settings = this.read<UserSettings>('userSetting');
    return Array.isArray(settings) ? {} : settings;
  }

  /** The phone has a copy to show, of whatever age. */
  hasUserSetting(): boolean {
    return !!parseJson(this.storage.getLocalStorageItem('userSetting'));
  }

  setUserSetting(settings: UserSettings): void {
    this.storage.setLocalStorageItem('userSetting', JSON.stringify(settings));
  }

  /**
   * The setters below give the changed settings of the current home; they store them only with `needCache`.
   */
  setUserSettingByType(type: string, value?: unknown, id?: string): UserSettings {
    return this.change(changes.byType(this.getHomeId(), type, value, id));
  }

  setDefaultLocation(location: string, needCache = false): UserSettings {
    return this.change(changes.defaultLocation(location), needCache);
  }

  setDefaultRoom(roomId: string, needCache = false): UserSettings {
    return this.change(changes.defaultRoom(this.getHomeId(), roomId), needCache);
  }

  setRoomOrder(order: HomeSettings['roomOrder'], needCache = false): UserSettings {
    return this.setUserSettingByKey('roomOrder', order, needCache);
  }

  setSceneOrder(order: HomeSettings['sceneOrder'], needCache = false): UserSettings {
    return this.setUserSettingByKey('sceneOrder', order, needCache);
  }

  setUserSettingByKey<K extends keyof HomeSettings>(
    field: K,
    value: HomeSettings[K],
    needCache = false,
  ): UserSettings {
    return this.change(changes.homeField(this.getHomeId(), field, value), needCache);
  }

  setDeviceOrder(order: string[], roomId?: string, needCache = false): UserSettings {
    return this.change(changes.deviceOrder(this.getHomeId(), order, roomId), needCache);
  }

  setCommonDevice(deviceId: string, switchIndex: number, needCache = false): UserSettings {
    return this.change(changes.addFavourite(this.getHomeId(), deviceId, switchIndex), needCache);
  }

  cancelDeviceCollection(deviceId: string, switchIndex: number, needCache = false): UserSettings {
    return this.change(changes.removeFavourite(this.getHomeId(), deviceId, switchIndex), needCache);
  }

  /** A deleted device leaves the stored favourites at once. */
  deleteDeviceCollection(deviceId: string): UserSettings {
    return this.change(changes.forgetDevice(this.getHomeId(), deviceId), true);
  }

  setHiddenRoom(roomId: string, needCache = false): UserSettings {
    return this.change(changes.hideRoom(this.getHomeId(), roomId), needCache);
  }

  setUnHideRoom(roomId: string, needCache = false): UserSettings {
    return this.change(changes.showRoom(this.getHomeId(), roomId), needCache);
  }

  getDefaultRoom(): string {
    return this.home().defaultRoomId ?? '';
  }

  getDefaultLocation(): string {
    return this.getUserSetting().defaultLocation ?? '';
  }

  getRoomOrder(): NonNullable<HomeSettings['roomOrder']> {
    return changes
      .listOf(this.home().roomOrder)
      .filter((floor) => Array.isArray(floor) && Array.isArray(floor[1]));
  }

  getSceneOrder(): NonNullable<HomeSettings['sceneOrder']> {
    return changes.listOf(this.home().sceneOrder);
  }

  getHiddenRoom(): string[] {
    return changes.listOf(this.home().hiddenRoom);
  }

  getCommonDevice(): FavouriteDevice[] {
    return changes.listOf(this.home().commonDevice);
  }

  getDeviceOrder(roomId: string): string[] {
    return changes.listOf(this.home().deviceOrder?.[roomId]);
  }

  private home(): HomeSettings {
    return changes.settingsOf(this.getUserSetting(), this.getHomeId());
  }

  private change(change: changes.SettingsChange, needCache = false): UserSettings {
    const before = this.getUserSetting();
    const settings = change(before);
    if (needCache && settings !== before) this.setUserSetting(settings);
    return settings;
  }

  private keep(key: string, value?: string | null): void {
    if (value) this.storage.setLocalStorageItem(key, value);
  }

  private read<T extends object>(key: string): Partial<T> {
    return parseJson(this.storage.getLocalStorageItem(key)) || {};
  }

  private refreshWidgets(): void {
    const {
      broadcastClassPath,
      equipmentBroadcast,
      deviceBroadcast,
      sceneBroadcast,
      securityBroadcast,
      updateWidgetConfig,
    } = environment;
    nativeEvents
      .fire({
        event: 'widget',
        data: {
          broadcastClassPath,
          equipmentBroadcast,
          deviceBroadcast,
          sceneBroadcast,
          securityBroadcast,
          updateWidgetConfig,
        },
      })
      .catch((error: unknown) => this.log.warn('UserInfoService androidWidgetTrigger', error));
  }
}
