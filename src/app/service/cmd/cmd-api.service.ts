import { Injectable, inject } from '@angular/core';
import { vibrate } from '../../platform/vibration';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import { CmdBody, type CmdRecord, isCmdRecord } from '../model/cmd-body';
import { UserInfoService } from '../user/user-info.service';
import { CmdService } from './cmd.service';
import * as devices from './commands/devices';
import * as gateway from './commands/gateway';
import * as homeData from './commands/home-data';
import * as joining from './commands/joining';
import * as locks from './commands/locks';
import * as sockets from './commands/sockets';

const builders = { ...gateway, ...joining, ...devices, ...homeData, ...locks, ...sockets };

type Builders = typeof builders;
type Name = keyof Builders;
/** Each answers whether a transport took the command; whether it took effect shows later, or never. */
type Operations = { [K in keyof Builders]: (...args: Parameters<Builders[K]>) => boolean };

/** What a finger on the screen operates; the phone answers it with a short buzz. */
const FELT: readonly Name[] = ['controlDevicePayload', 'controlSPSPayload', 'controlSpsDevice'];

/**
 * Every command that the app can send to the things of a home; `commands/` describes them, one file for each kind.
 * Without a serial number, a command goes to the gateway that the transport in use belongs to.
 */
@Injectable({ providedIn: 'root' })
export class CmdApiService extends (Object as unknown as new () => Operations) {
  private readonly cmd = inject(CmdService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly userInfo = inject(UserInfoService);

  constructor() {
    super();
    for (const name of Object.keys(builders) as Name[]) {
      const build = builders[name] as (...args: unknown[]) => CmdBody | CmdRecord | undefined;
      Object.assign(this, { [name]: (...args: unknown[]) => this.send(name, build(...args)) });
    }
  }

  /** A device that hangs on another gateway than the main one is spoken to through that. */
  private addressed(command: CmdBody | CmdRecord): CmdBody | CmdRecord {
    if (isCmdRecord(command) || command.serialNo) return command;
    const id = command.data?.['id'];
    const addressee = typeof id === 'string' && this.home.getAddressee(id);
    return addressee ? new CmdBody(command.topic, addressee, command.data) : command;
  }

  private send(name: Name, command: CmdBody | CmdRecord | undefined): boolean {
    const isSent = !!command && this.cmd.send(this.addressed(command));
    this.log.log('CmdApiService', name, isSent);
    if (name === 'controlDevicePayload') this.userInfo.androidWidgetTrigger();
    if (FELT.includes(name)) vibrate();
    return isSent;
  }
}
