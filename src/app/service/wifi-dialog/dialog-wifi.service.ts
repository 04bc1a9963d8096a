import { Injectable, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { lockModule } from '../../platform/lock-module';
import { ask, isPhone, listen, messageOf, phoneKind } from '../../platform/phone';
import { wifi } from '../../platform/wifi';
import { isRecord } from '../../utils/shape';
import { BonjourService } from '../bonjour.service';
import { MessageService } from '../helper/message.service';
import { LogService } from '../log.service';
import { type ModuleNetworkRecord, getLevel } from './module-network';

/** With "platform_error", "not_connected", "object_error", or the plug-in's own message. */
type Failure = (reason: string) => void;

const MODULE = { host: '10.0.0.1', port: 9900, password: '' };
const AFTER_DPM_MS = 500;

const ignore = () => undefined;

/** Talks to the Wi-Fi module of a lock, over the module's own hotspot. */
@Injectable({ providedIn: 'root' })
export class DialogWifiService {
  private readonly bonjour = inject(BonjourService);
  private readonly messages = inject(MessageService);
  private readonly log = inject(LogService);

  /** The phone is linked to a lock's own hotspot: the connectivity manager leaves that link alone. */
  isLockMode = false;
  isConnected = false;
  /** Stops listening to the connection that is wanted now; what an earlier one reports is of no interest. */
  private current?: () => void;

  /** Calls back once. A failure, and the loss of the connection later, is the message "socket_disconnect". */
  connectSocket(ssid: string, success: () => void, error: Failure): void {
    if (!this.legalCheck(error)) return;
    this.forget();
    this.bonjour.unwatch();
    this.bonjour.close();
    this.isLockMode = true;

    const connection = (this.current = listen(lockModule, 'lost', () => this.onLost()));
    lockModule.onConnectSocket({ ...MODULE, ssid }).then(
      () => {
        if (connection !== this.current) return;
        this.isConnected = true;
        success();
      },
      (failure: unknown) => {
        if (connection !== this.current) return;
        this.onLost();
        error(messageOf(failure));
      },
    );
  }

  onClose(success: () => void = ignore, error: Failure = ignore): void {
    if (!this.legalCheck(error)) return;
    this.forget();
    this.isLockMode = false;
    lockModule.close().then(success, failWith(error));
    if (phoneKind() === 'android') ask(() => wifi.leave());
  }

  getWifilistFromAp(success: (networks: ModuleNetworkRecord[]) => void, error: Failure): void {
    if (!this.legalCheck(error, true)) return;
    lockModule.scan().then((answer) => {
      if (!Array.isArray(answer?.list)) return error('object_error');
      success(
        answer.list
          .filter((item) => isRecord(item))
          .map(({ SSID, securityType, signal }) => ({
            name: SSID,
            security: securityType,
            level: getLevel(signal),
          })),
      );
    }, failWith(error));
  }

  /**
   * Hands the home's network to the lock, which answers with what the cloud binds it by.
   * @param bind 1 for a lock that is in the home already
   */
  configWifi(
    ssid: string,
    password: string,
    security: number,
    hidden: number,
    bind: number,
    success: (randomNo: string, serialNo: string) => void,
    error: Failure,
  ): void {
    if (!this.legalCheck(error, true)) return;
    this.log.log('DialogWifiService configWifi', ssid, security, hidden);
    lockModule.sendDPMSet().catch(ignore);
    setTimeout(() => {
      lockModule
        .sendSSIDPW({ ssid, password, security, hidden, url: environment.lockModuleUrl, bind })
        .then(({ randomNo, serialNo }) => success(randomNo, serialNo), failWith(error));
    }, AFTER_DPM_MS);
  }

  private legalCheck(error: Failure, needConnect = false): boolean {
    if (isPhone() && (this.isConnected || !needConnect)) return true;
    error(isPhone() ? 'not_connected' : 'platform_error');
    return false;
  }

  private onLost(): void {
    this.log.warn('DialogWifiService has no connection');
    this.isConnected = false;
    this.messages.sendMessage({ source: 'app', action: 'socket_disconnect' });
  }

  private forget(): void {
    this.current?.();
    this.current = undefined;
    this.isConnected = false;
  }
}

const failWith = (error: Failure) => (failure: unknown) => error(messageOf(failure));
