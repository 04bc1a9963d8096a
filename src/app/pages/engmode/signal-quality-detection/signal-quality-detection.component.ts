/*
 * Asks the gateway for the network reports of its devices and builds a signal tree from what
 * arrives within ten seconds. Entering the page sorts the devices into unconnected rows, which are
 * set at once, and candidates for the tree, which is filled out of sight and published when the
 * time is up. The query, the reports and the timer all hang on the visit. The tree also gets a
 * callback through which a device can be sent a command.
 */
import { stepPage } from '../../../service/engmode/steps';
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import {
  ConfirmCommandService,
  type RoadError,
} from '../../../service/cmd/confirm-command.service';
import { ControlService } from '../../../service/cmd/control.service';
import { getDeviceShowType } from '../../../service/device/show-type';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { LogService } from '../../../service/log.service';
import { HomeService } from '../../../service/home.service';
import { type DeviceRecord, serialOf } from '../../../service/model/device';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { TextService } from '../../../service/text.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { ShareModule } from '../../share/share.module';
import { InstallPage } from '../installing/install-page';
import { SignalDeviceComponent } from './signal-device.component';
import { SignalHelpComponent } from './signal-help.component';
import { SUB_GATEWAY, type SignalDevice, SignalTree } from './signal-tree';

/** The gateway doesn't say when it has told all. */
const WAIT_MS = 10_000;
/** No report names a light group: it would stand there as a weak device. */
const NO_RADIOS = ['Gateway_COO', 'group'];

/** How the devices reach the gateway, and which of them don't. */
@Component({
  selector: 'app-signal-quality-detection',
  templateUrl: './signal-quality-detection.component.html',
  styleUrl: './signal-quality-detection.component.scss',
  imports: [ShareModule, SignalDeviceComponent, SignalHelpComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SignalQualityDetectionComponent extends InstallPage {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly controls = inject(ControlService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);
  private readonly userInfo = inject(UserInfoService);

  readonly from = input('');

  protected readonly unconnectedDevices = signal<readonly SignalDevice[]>([]);
  /** None until the reports have had their time. */
  protected readonly tree = signal<SignalTree | undefined>(undefined);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // A second visit starts without the tree of the first, and builds a new one from the devices
    // as they are now.
    this.tree.set(undefined);
    const waiting = this.toast.waitDuring(this.visit, { canLeave: true });
    const tree = new SignalTree(this.readDevices(), this.visit, (device) => this.identify(device));
    let unsent: RoadError | undefined;
    let hasAnswered = false;
    const query = () => this.api.queryAllDeviceNetworkInfo(this.userInfo.getClientId() ?? '');
    this.visit.add(this.commands.leave(query).subscribe({ error: (road) => (unsent = road) }));
    this.visit.add(
      this.bus.subscribe(CmdMgrEvent.DeviceNetInfoReport, ({ data }: ReplyEvent) => {
        // Set before the report is read, so even one that the tree turns down counts as an answer
        // and prevents the timeout message.
        hasAnswered = true;
        const why = tree.take(data['data']);
        if (why) this.log.log(`SignalQualityDetection onDeviceNetInfoReport ${why}`);
      }),
    );
    this.visit.after(WAIT_MS, () => {
      waiting.unsubscribe();
      // The tree appears even if nothing was reported. An error of the road takes precedence over
      // the timeout, and is told even when some report did arrive.
      this.tree.set(tree);
      // Else the installer would look for the fault in the walls.
      if (unsent || !hasAnswered) this.toast.showErrorToast(unsent ?? 'gateway_timeout');
    });
  }

  override onBack(): void {
    this.engmode.setIsTrial(false);
    if (this.from() === 'gateway-manage')
      this.navigator.navigateBack('/engmode/gateway-management');
    else this.navigator.navigateBack(stepPage('complete'), { finished: true });
  }

  /** Lists the unconnected ones, and answers with those of the tree. */
  private readDevices(): SignalDevice[] {
    const { uiData, texts } = this;
    // A touch panel that leads the home is the coordinator, at the root of the tree.
    const root = uiData.getGatewaySerialNO() || serialOf(this.home.getGatewayInfo());
    // The root is left out by its id, whatever its type. Sub-gateways come from a source of their
    // own and don't pass this filter.
    const devices = [
      ...uiData.getDevices().filter(({ id, type }) => id !== root && !NO_RADIOS.includes(type)),
      ...Object.values(uiData.getSubGateway() ?? {}),
    ];
    uiData.updateEquipmentsName(devices);
    // Searched from the last room to the first, so a device listed in two rooms is placed in the
    // later one.
    const rooms = uiData.getRooms().reverse();
    // The caller says what stands for a missing room: nothing in the unconnected list, a text in
    // the tree.
    const rowOf = (device: DeviceRecord, nowhere: string): SignalDevice => {
      const { id = '', type, name = '' } = device;
      const room = rooms.find(({ devlists }) => devlists.includes(id));
      const place = room ? uiData.getNameWithFloor(room.name) : nowhere;
      const own =
        type === SUB_GATEWAY
          ? { name: texts.get('engmode.subgateway') + id.slice(-4), icon: 'icon-router' }
          : { name, icon: `icon-${getDeviceShowType(device)}-def` };
      return { deviceId: id, type, place, ...own };
    };
    // A sub-gateway counts as connected whatever its alive says, so it is never listed among the
    // unconnected.
    const isConnected = ({ alive, type }: DeviceRecord) => !!alive || type === SUB_GATEWAY;
    this.unconnectedDevices.set(
      devices.filter((device) => !isConnected(device)).map((device) => rowOf(device, '')),
    );
    // Devices with an irDeviceId and those without a name are kept out of the tree only; if they
    // aren't alive, they still stand in the unconnected list.
    return devices
      .filter((device) => isConnected(device) && !device.irDeviceId)
      .map((device) => rowOf(device, texts.get('engmode.no_room')))
      .filter(({ name }) => name);
  }

  /**
   * Runs when the tree calls back with a device. The device's id serves both as the control's key
   * and as the command's target.
   */
  private identify({ deviceId, type }: SignalDevice): void {
    const send = () => this.api.controlDevicePayload(deviceId, type, { order: 1 });
    this.controls.send({ control: deviceId, send });
  }
}
