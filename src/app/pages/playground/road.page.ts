/*
 * Signs in a user, finds a home with its gateway and a switch, and lets the switch be toggled
 * while the connection and the replies are shown. Connecting fills the user and home services step
 * by step and then starts the discovery service, which looks after the connection. Events on the
 * bus update the connection text and the list of what was heard. Toggling needs a device, so its
 * button stays disabled until connecting has found one.
 */
import { Component, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '../../service/api/http-api.service';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { CmdMgrEvent, CmdNetEvent, CmdShadowEvent } from '../../service/event/cmd-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { HomeService } from '../../service/home.service';
import type { DeviceRecord } from '../../service/model/device';
import { NetStatus } from '../../service/model/net-status';
import type { ReplyEvent } from '../../service/model/reply-event';
import { UserInfoService } from '../../service/user/user-info.service';
import { Visit } from '../../utils/visit';
import { ShareModule } from '../share/share.module';

const STATUS_WORDS = {
  [NetStatus.CLOSED]: 'closed',
  [NetStatus.CONNECTED]: 'connected',
  [NetStatus.CONNECTING]: 'connecting',
  [NetStatus.CLOSING]: 'closing',
};

/** The road to the home of a simulated user, with a switch at its end. */
@Component({
  selector: 'app-road',
  template: `
    <ion-content>
      <section>
        <h1>{{ road() }}</h1>
        <label>User <input [(ngModel)]="userName" /></label>
        <button type="button" (click)="connect()">connect</button>
        <button type="button" [disabled]="!device()" (click)="toggle()">switch</button>
        <output>{{ sent() }}</output>
        <ol>
          @for (line of heard(); track $index) {
            <li>{{ line }}</li>
          }
        </ol>
      </section>
    </ion-content>
  `,
  styleUrl: './playground.page.scss',
  imports: [ShareModule, FormsModule],
})
export class RoadPage implements ViewWillEnter, ViewWillLeave {
  private readonly api = inject(HttpApiService);
  private readonly bus = inject(EventBusService);
  private readonly cmd = inject(CmdApiService);
  private readonly home = inject(HomeService);
  private readonly manager = inject(DiscoverHelperService);
  private readonly user = inject(UserInfoService);
  private visit = new Visit();
  /**
   * The value last chosen here, not the state the switch reports. It starts at 0, so the first
   * toggle sends 1 even to a switch that is already on.
   */
  private on = 0;

  protected readonly userName = signal('demo');
  protected readonly device = signal<DeviceRecord | undefined>(undefined);
  protected readonly road = signal('none');
  protected readonly sent = signal('');
  protected readonly heard = signal<string[]>([]);

  ionViewWillEnter(): void {
    this.visit = new Visit();
    // Any network event just prompts a fresh look at the manager's state, so the event's own data
    // is not needed.
    for (const event of Object.values(CmdNetEvent)) {
      this.visit.add(this.bus.subscribe(event, () => this.showRoad()));
    }
    const { DeviceCtrlRsp, DeviceReport } = CmdMgrEvent;
    for (const topic of [DeviceCtrlRsp, DeviceReport, CmdShadowEvent.UpdateAccepted]) {
      // Made anew for each topic, so that each line can begin with the topic it came by.
      const hear = ({ data }: ReplyEvent) =>
        this.heard.update((lines) => [...lines, `${topic} ${JSON.stringify(data)}`]);
      this.visit.add(this.bus.subscribe(topic, hear));
    }
  }

  /**
   * Ends the subscriptions and the manager's work, but the device stays set; after a return,
   * connecting again starts the manager.
   */
  ionViewWillLeave(): void {
    this.visit.unsubscribe();
    this.manager.stop();
  }

  /** Signs in, takes the user's first home, and has the manager find the road there. */
  protected async connect(): Promise<void> {
    // Each page is a phone of its own, which the broker tells apart by this.
    const clientId = crypto.randomUUID();
    const login = await firstValueFrom(
      this.api.userNameLogin(this.userName(), 'corvant1', clientId),
    );
    // The login answer and the client id are stored before the home is asked for. The id has to be
    // the one that was sent with the login, hence the shared constant.
    this.user.setUserInfo(login!.body);
    this.user.setClientId(clientId);
    // Takes the first home of the list, so the user must have one.
    const [home] = (await firstValueFrom(this.api.getHomeList()))!.body;
    this.home.setHomeInfo(home);
    const { body: things } = (await firstValueFrom(this.api.getAllShadow(home.homeId)))!;
    // The answer maps the id of each thing to its record; the entry found gives both the gateway's
    // id and the devices behind it.
    const [hub, { devices = {} }] = Object.entries(things).find(
      ([, thing]) => thing.devices?.['0000000000000000'],
    )!;
    const switches = Object.entries(devices).filter(([, { type }]) => type === 'Switch_1gang');
    // The devices are keyed by id, so the id is put into the record here, after the spread so that
    // it wins. The home needs at least one switch of this type.
    this.device.set({ ...switches[0][1], id: switches[0][0] } as DeviceRecord);
    this.home.setGatewayInfo({ id: hub, type: 'Gateway_COO', alive: 1 });
    // The manager starts after the home and its gateway have been stored, and is then told which
    // gateway to use.
    this.manager.init(home.homeId);
    this.manager.setGatewaySerialNo(hub);
  }

  protected toggle(): void {
    const device = this.device()!;
    // Returns before the flip, so a press while the device is offline does not change what the
    // next one sends.
    if (this.manager.isDeviceOffline(device)) return;
    // Flips between 1 and 0.
    this.on = 1 - this.on;
    const status = { 1: this.on };
    // The result says whether the command was sent, not whether the switch obeyed; an answer shows
    // up in the list of what was heard.
    const sent = this.cmd.controlDevicePayload(device.id, device.type, { status });
    this.sent.set(sent ? 'sent' : 'not sent');
  }

  private showRoad(): void {
    const { netModel, netStatus } = this.manager.getAppState();
    // Joins the kind of network and the word for its status into one line, such as the model
    // followed by "connected".
    this.road.set(`${netModel} ${STATUS_WORDS[netStatus]}`);
  }
}
