import { Injectable, inject } from '@angular/core';
import { isPhone } from '../../platform/phone';
import type { Shape } from '../../utils/shape';
import { PhoneInfoService } from '../device/phone-info.service';
import { LogService } from '../log.service';
import { app } from './areas/app';
import { automation } from './areas/automation';
import { Cloud, type Reply } from './areas/cloud';
import { gateway } from './areas/gateway';
import { gatewayUi } from './areas/gateway-ui';
import { installation } from './areas/installation';
import { iotToken } from './areas/iot-token';
import { lock } from './areas/lock';
import { member } from './areas/member';
import { ota } from './areas/ota';
import { push } from './areas/push';
import { room } from './areas/room';
import { thing } from './areas/thing';
import { user } from './areas/user';
import { userAuth } from './areas/user-auth';
import { HttpService } from './http.service';

const operations = (cloud: Cloud) => ({
  ...user(cloud),
  ...userAuth(cloud),
  ...app(cloud),
  ...installation(cloud),
  ...member(cloud),
  ...room(cloud),
  ...automation(cloud),
  ...gateway(cloud),
  ...gatewayUi(cloud),
  ...thing(cloud),
  ...iotToken(cloud),
  ...lock(cloud),
  ...ota(cloud),
});

/**
 * Every call that the app makes to its cloud; `areas/` describes them, one file for each area.
 * A call is sent at once, whether or not anybody subscribes.
 */
@Injectable({ providedIn: 'root' })
export class HttpApiService extends (Object as unknown as new () => ReturnType<typeof operations>) {
  private readonly cloud = new Cloud(inject(HttpService), inject(LogService));
  private readonly phone = inject(PhoneInfoService);

  constructor() {
    super();
    Object.assign(this, operations(this.cloud));
  }

  /** Registers the phone for the account's push messages. In a browser it sends nothing. */
  saveXGPushToken(pushToken: string): Reply | undefined {
    if (!isPhone()) return undefined;
    return push(this.cloud).saveXGPushToken(pushToken, this.phone.deviceInfo);
  }

  /** A call that has no operation of its own. */
  httpRequest<T = unknown>(
    method: 'get' | 'post' | 'put' | 'delete',
    url: string,
    params?: object,
    body?: Shape<T>,
  ): Reply<T> {
    return this.cloud[method](url, params, body);
  }
}
