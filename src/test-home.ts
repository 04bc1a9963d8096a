import { TestBed } from '@angular/core/testing';
import { type Observable, defer, of } from 'rxjs';
import { answerMessage, commandIn, reportMessage } from '../simulator/broker/cloud-messages';
import { execute } from '../simulator/home/commands';
import type { SimHome } from '../simulator/home/sim-home';
import { World } from '../simulator/home/world';
import { HttpApiService } from './app/service/api/http-api.service';
import { readMessage, writeMessage } from './app/service/cmd/cloud-message';
import { CmdService } from './app/service/cmd/cmd.service';
import { EventBusService } from './app/service/event/event-bus.service';
import { GlobalUpdateService } from './app/service/global-update.service';
import { GlobalService } from './app/service/helper/global.service';
import { HomeService } from './app/service/home.service';
import { type AppMessage, MessageService } from './app/service/helper/message.service';
import { LogService } from './app/service/log.service';
import { serialOf } from './app/service/model/device';
import { cloudRoom, thingShadow } from './app/service/model/home';
import { cloudScene } from './app/service/model/scene';
import type { Result } from './app/service/model/result';
import { list } from './app/utils/shape';

const quiet = (): void => undefined;

/**
 * The simulated demo home, and the app in it: the cloud answers with what the home holds, and each report
 * of a thing reaches the app as the broker would pass it on. Needs fake timers.
 */
export class TestHome {
  readonly heard: AppMessage[] = [];
  /** What the cloud answers, by the name of the call; a test puts in its own. */
  readonly cloud: Record<string, (...args: never[]) => Observable<Result | null>> = {
    getAllShadow: () => this.reply(() => thingShadow(this.sim.shadow())),
    getShadowNow: () => this.reply(() => thingShadow(this.sim.shadow())),
    getRooms: () => this.reply(() => list(cloudRoom)(structuredClone(this.sim.rooms))),
    setDeviceIconInRoom: (...[, , id, , icon, name]: string[]) =>
      this.reply(() => this.sim.renameDevice(id, name, icon)),
    getSceneList: () => this.reply(() => list(cloudScene)(this.sim.scenes)),
    getRawDataService: () => this.reply(() => ({ info: {} })),
    setRawDataService: () => this.reply(() => undefined),
  };
  readonly home: HomeService;
  readonly updates: GlobalUpdateService;

  /** @param sim another home than the furnished one */
  constructor(readonly sim: SimHome = new World().createHome('demo', { name: 'Maple Street' })) {
    const api = new Proxy({}, { get: (_, name: string) => this.call(name) });
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpApiService, useValue: api },
        { provide: LogService, useValue: { log: quiet, warn: quiet, error: quiet } },
      ],
    });
    const bus = TestBed.inject(EventBusService);
    this.sim.listen((report) => {
      const { name, event } = readMessage(JSON.stringify(reportMessage(this.sim, report)))!;
      bus.publish(name as `${string}/${string}`, event);
    });
    TestBed.inject(MessageService)
      .getMessage()
      .subscribe((message) => this.heard.push(message));
    this.home = TestBed.inject(HomeService);
    this.updates = TestBed.inject(GlobalUpdateService);
    this.home.setHomeInfo({ homeId: this.sim.homeId });
  }

  /** The app has loaded everything, and follows the home. */
  open(): this {
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    this.updates.getThingShadowByHttp();
    this.home.updateRoomsFromCloud(this.sim.homeId);
    this.updates.init();
    this.heard.length = 0;
    return this;
  }

  /** The app's commands reach the home, as through the broker, and their answers come back. */
  connect(): this {
    const bus = TestBed.inject(EventBusService);
    const serialNo = serialOf(this.home.getGatewayInfo()) ?? null;
    TestBed.inject(CmdService).send = (command) => {
      const sender = { homeId: this.sim.homeId, serialNo, clientToken: 'APP-test' };
      execute(this.sim, commandIn(writeMessage(command, sender)!.text)!, (answer) => {
        const { name, event } = readMessage(JSON.stringify(answerMessage(this.sim, answer)))!;
        bus.publish(name as `${string}/${string}`, event);
      });
      return true;
    };
    return this;
  }

  /** The id of the device that its people call so. */
  idOf(name: string): string {
    return this.sim.deviceNamed(name)!.id!;
  }

  /** The device as screens get it. */
  device(name: string) {
    return this.home.getDeviceById(this.idOf(name));
  }

  reply(body: () => unknown): Observable<Result> {
    return defer(() => of({ code: 200, body: body() }));
  }

  private call(name: string) {
    return (...args: never[]) => (this.cloud[name] ?? (() => of(null)))(...args);
  }
}
