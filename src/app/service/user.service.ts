import { Injectable, inject } from '@angular/core';
import { EMPTY, type Observable, catchError, firstValueFrom, from, map, of } from 'rxjs';
import { openPublicPage } from '../platform/browser';
import { phoneLanguage } from '../platform/language';
import { isPhone, phoneKind } from '../platform/phone';
import { type AppLanguage, isAppLanguage, languageRow } from '../utils/languages';
import { parseJson } from '../utils/parse-json';
import { HttpApiService } from './api/http-api.service';
import { setInCloud } from './api/set-in-cloud';
import { CustomToastService } from './custom-toast.service';
import { FileService } from './file.service';
import { LogService } from './log.service';
import type { NewIds } from './model/device';
import type { LegalText, TermCheck, TermData } from './model/legal-texts';
import type { LoginRecord, UserProfile } from './model/login';
import { type Result, isFresh } from './model/result';
import type { UserSettings } from './model/user-settings';
import type { WidgetCard, WidgetChange, WidgetConfig, WidgetConfigs } from './model/widgets';
import { StorageService } from './storage.service';
import { LegalTexts } from './user/legal-texts';
import { LockPlatformLogin } from './user/lock-platform-login';
import { PushRegistration } from './user/push-registration';
import * as changes from './user/settings-changes';
import { SettingsMirror } from './user/settings-mirror';
import { SignOut, type SignOutOptions } from './user/sign-out';
import { UserInfoService } from './user/user-info.service';
import { withDeviceIds } from './user/widget-cards';
import { WidgetSettings } from './user/widget-settings';

/** The signed-in account, for screens and services. Its topics lie in the folder beside this file. */
@Injectable({ providedIn: 'root' })
export class UserService {
  readonly userInfo = inject(UserInfoService);
  private readonly api = inject(HttpApiService);
  private readonly storage = inject(StorageService);
  private readonly files = inject(FileService);
  private readonly toast = inject(CustomToastService);
  private readonly log = inject(LogService);
  private readonly ending = inject(SignOut);
  private readonly push = inject(PushRegistration);
  private readonly lockPlatform = inject(LockPlatformLogin);
  private readonly mirror = inject(SettingsMirror);
  private readonly widgets = inject(WidgetSettings);
  private readonly terms = inject(LegalTexts);

  /** The phone number that the account screens are working with. */
  phoneNumber?: string;

  readonly userNameLogin = this.api.userNameLogin;
  readonly phoneNumberLogin = this.api.phoneNumberLogin;
  readonly wechatLogin = this.api.wechatLogin;
  readonly register = this.api.register;
  readonly checkPhoneNumber = this.api.checkPhoneNumber;
  readonly sendCode = this.api.sendCode;
  readonly verifyCode = this.api.verifyCode;
  readonly verifyCodeWithToken = this.api.verifyCodeWithToken;
  readonly verifyCodeWithWechatLoginPhone = this.api.verifyWechatLoginPhone;
  readonly updatePassword = this.api.updatePassword;
  readonly updateNickName = this.api.updateNickName;
  readonly changePhoneNumber = this.api.changePhoneNumber;
  readonly queryUserMessage = this.api.getUserMessage;

  // The login

  /** The tokens also go to the home-screen widgets, which would otherwise come back with older ones. */
  setUserInfo(record: Partial<LoginRecord>): void {
    this.userInfo.setUserInfo(record);
    const { accessToken = '', refreshToken = '', tokenType = '' } = record;
    this.files.saveDataToWidget({ token: accessToken, refreshToken, tokenType });
  }

  getUserInfo(): Partial<LoginRecord> {
    return this.userInfo.getUserInfo();
  }

  getAccessToken(): string | null {
    return this.userInfo.getAccessToken();
  }

  getRefreshToken(): string | null {
    return this.userInfo.getRefreshToken();
  }

  getTokenType(): string | null {
    return this.userInfo.getTokenType();
  }

  setUserId(userId?: string | null): void {
    this.userInfo.setUserId(userId);
  }

  getUserId(): string | null {
    return this.userInfo.getUserId();
  }

  setClientId(clientId?: string | null): void {
    this.userInfo.setClientId(clientId);
  }

  getClientId(): string | null {
    return this.userInfo.getClientId();
  }

  setUserName(userName?: string | null): void {
    this.userInfo.setUserName(userName);
  }

  getUserName(): string | null {
    return this.userInfo.getUserName();
  }

  setNickName(nickName?: string | null): void {
    this.userInfo.setNickName(nickName);
  }

  getNickName(): string | null {
    return this.userInfo.getNickName();
  }

  setLoginTag(tag?: string | null): void {
    this.userInfo.setLoginTag(tag);
  }

  getLoginTag(): boolean {
    return this.userInfo.getLoginTag();
  }

  /** Delivers the new access token, or the empty text when the cloud refuses one; fails when it can't be asked. */
  refreshTokenTest(): Observable<string> {
    return from(this.renewTokens());
  }

  /** A push message ends the login: the cloud is told first, whether or not it answers. */
  loginOut(): void {
    const login = this.ending.login;
    this.loginOutInPage()
      .pipe(catchError(() => of(null)))
      .subscribe(() => {
        this.log.log('UserService loginOut -> complete');
        if (login === this.ending.login) this.ending.run({ byCloud: {} });
      });
  }

  /** Only tells the cloud. A page that has heard from it calls `signOut`. */
  loginOutInPage(): Observable<Result | null> {
    return this.api.loginOut(this.getUserId(), this.getClientId());
  }

  /** Ends the login on this phone, with all that belongs to its user. Then opens the login page. */
  signOut(options?: Omit<SignOutOptions, 'byCloud'>): void {
    this.ending.run(options);
  }

  androidWidgetTrigger(): void {
    this.userInfo.androidWidgetTrigger();
  }

  // Push messages

  /** Has the cloud's push messages for this account come to this phone. */
  async initXGPush(): Promise<void> {
    if (!isPhone()) return;
    const token = await this.push.register();
    if (token) await this.onGetTokenResult(token);
  }

  async onGetTokenResult(token: string): Promise<void> {
    if (!isPhone()) return;
    // The locks' platform may have been given the one before, or none.
    if (token !== this.userInfo.getPushToken()) this.lockPlatform.bindPush(token);
    this.setPushToken(token);
    if (phoneKind() === 'ios' && !(await this.push.bindAccount(token))) return;
    this.setPushTokenToServer(token);
  }

  setPushToken(token: string): void {
    this.storage.setLocalStorageItem('XGPushToken', token);
  }

  /** Without it no alarm reaches this phone until the app starts again. */
  setPushTokenToServer(token: string): void {
    setInCloud(() => this.api.saveXGPushToken(token) ?? EMPTY).subscribe();
  }

  // Profile and language

  setUserMessage(profile: Partial<UserProfile> = {}): void {
    this.storage.setLocalStorageItem('userMessage', JSON.stringify(profile));
    this.setUserName(profile.userName);
    this.setNickName(profile.nickName);
  }

  /** It may have been changed on another phone, and its first reading may have failed. */
  renewUserMessage(): void {
    this.queryUserMessage().subscribe((reply) => {
      if (isFresh(reply)) this.setUserMessage(reply.body);
    });
  }

  getUserMessage(): Partial<UserProfile> | null {
    return parseJson(this.storage.getLocalStorageItem('userMessage')) || null;
  }

  getUserPhoneNumber(): string | undefined {
    return this.getUserMessage()?.telephone;
  }

  setUserPhoneNumber(telephone: string): void {
    this.setUserMessage({ ...this.getUserMessage(), telephone });
  }

  /** The language that the app shows: the user's choice, else the phone's, else English. */
  getCurrentLang(): AppLanguage {
    const chosen = this.storage.getLocalStorageItem('lang');
    if (isAppLanguage(chosen)) return chosen;
    const [language] = phoneLanguage().toLowerCase().split(/[-_]/);
    return isAppLanguage(language) ? language : 'en';
  }

  /** Has the cloud write to the user in the app's language. */
  async setUserLanguage(): Promise<void> {
    const lang = () => languageRow(this.getCurrentLang()).cloud;
    const reply = await firstValueFrom(this.api.getUserLanguage()).catch(() => null);
    if (isFresh(reply) && reply.body.lang === lang()) return;
    setInCloud(() => this.api.setUserLanguage(lang())).subscribe();
  }

  // Home-screen widgets

  get currentWidgetsData(): WidgetConfig | undefined {
    return this.widgets.current();
  }

  set currentWidgetsData(config: WidgetConfig | undefined) {
    this.widgets.current.set(config);
  }

  get widgetsData(): WidgetConfigs {
    return this.widgets.all;
  }

  getWidgetData(homeId: string, callback: (cards: WidgetCard[]) => void): void {
    this.widgets.read(homeId, callback);
  }

  setWidgetData(change: WidgetChange, homeId: string): Observable<Result | null> {
    return this.widgets.save(change, homeId);
  }

  // Legal texts

  getTermData(): TermData {
    return this.terms.accepted();
  }

  /** The address of the accepted text in the app's language. */
  getTermUrl(type: LegalText): string | undefined {
    const url = this.getTermData()[type]?.url[this.getCurrentLang()];
    if (!url) this.log.warn('UserService getTerUrl error', type);
    return url;
  }

  /** A phone that was offline when it was to learn where the text lies asks now. */
  async openTerm(type: LegalText): Promise<void> {
    const ask = async () => {
      const check = await firstValueFrom(
        this.toast.waitFor(from(this.terms.check()), { canLeave: true }),
      );
      return check?.termData?.[type]?.url[this.getCurrentLang()];
    };
    const url = this.getTermUrl(type) ?? (await ask());
    if (url) openPublicPage(url);
    else this.toast.showMessageToast('network_error');
  }

  checkTermUrls(callback: (check?: TermCheck) => void): void {
    void this.terms.check().then(callback);
  }

  // The settings of the homes. What changes them is sent when the caller subscribes.

  initUserInfo(
    onDone?: (settings: UserSettings) => void,
    onError?: (error: unknown) => void,
  ): void {
    this.mirror.read(onDone, onError);
  }

  getUserSetting(): UserSettings {
    return this.userInfo.getUserSetting();
  }

  setUserSetting(settings: UserSettings = {}): void {
    this.userInfo.setUserSetting(settings);
  }

  /** Give it a change, not a document, unless all that is in the cloud is to be replaced. */
  setRawDataService(change: UserSettings | changes.SettingsChange): Observable<Result | null> {
    return this.mirror.save(typeof change === 'function' ? change : () => change);
  }

  setDefaultLocation(location: string): Observable<Result | null> {
    return this.mirror.save(changes.defaultLocation(location), { code: 2009, body: undefined });
  }

  setCommonDevice(deviceId: string, switchIndex = 0): Observable<Result | null> {
    return this.mirror.save(changes.addFavourite(this.userInfo.getHomeId(), deviceId, switchIndex));
  }

  cancelDeviceCollection(deviceId: string, switchIndex = 0): Observable<Result | null> {
    return this.mirror.save(
      changes.removeFavourite(this.userInfo.getHomeId(), deviceId, switchIndex),
    );
  }

  /** Here the device leaves the favourites at once. */
  deleteDeviceCollection(deviceId: string): Observable<Result | null> {
    this.userInfo.deleteDeviceCollection(deviceId);
    return this.mirror.save(changes.forgetDevice(this.userInfo.getHomeId(), deviceId));
  }

  /**
   * Their places among the favourites, in their rooms and on the widgets. Sent at once, and again after a failure.
   * False when that has failed, too, and the user is still there to hear it.
   */
  async renumberDevices(ids: NewIds): Promise<boolean> {
    const { login } = this.ending;
    const isHere = () => login === this.ending.login;
    const store = (save: () => Observable<Result | null>) => {
      const request = () =>
        isHere() ? save().pipe(map((reply) => (reply?.code === 200 ? reply : null))) : EMPTY;
      return firstValueFrom(setInCloud(request));
    };
    const homeId = this.userInfo.getHomeId() ?? '';
    const change = changes.renumberDevices(homeId, ids);
    this.userInfo.setUserSetting(change(this.getUserSetting()));
    const [settings, widgets] = await Promise.all([
      store(() => this.mirror.save(change)),
      store(() => this.setWidgetData(withDeviceIds(ids), homeId)),
    ]);
    if (widgets) this.androidWidgetTrigger();
    return !isHere() || !!(settings && widgets);
  }

  setHiddenRoom(roomId: string): Observable<Result | null> {
    return this.mirror.save(changes.hideRoom(this.userInfo.getHomeId(), roomId));
  }

  setUnHideRoom(roomId: string): Observable<Result | null> {
    return this.mirror.save(changes.showRoom(this.userInfo.getHomeId(), roomId));
  }

  setUserSettingByType(type: string, value?: unknown, id?: string): Observable<Result | null> {
    return this.mirror.save(changes.byType(this.userInfo.getHomeId(), type, value, id));
  }

  private async renewTokens(): Promise<string> {
    const { tokenType, refreshToken } = this.getUserInfo();
    if (!tokenType || !refreshToken) return '';
    const login = this.ending.login;
    const reply = await firstValueFrom(this.api.refreshToken(tokenType, refreshToken));
    if (!reply) throw new Error('The login could not be renewed');
    if (reply.code !== 200 || !reply.body.accessToken || login !== this.ending.login) return '';
    this.setUserInfo({
      ...this.getUserInfo(),
      accessToken: reply.body.accessToken,
      refreshToken: reply.body.refreshToken || refreshToken,
      tokenType: reply.body.tokenType || tokenType,
      replaced: undefined,
    });
    return reply.body.accessToken;
  }
}
