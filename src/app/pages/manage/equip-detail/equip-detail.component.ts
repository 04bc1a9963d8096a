import {
  Component,
  type OnInit,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { RemoteControllerCircleComponent } from '../../../components/remote-controller-circle/remote-controller-circle.component';
import { RoomSelectDialogComponent } from '../../../components/room-select-dialog/room-select-dialog.component';
import { ScanCodeWidgetComponent } from '../../../components/scan-code-widget/scan-code-widget.component';
import type { Setting } from '../../../components/setting-rows/setting';
import { ScreenReadingsComponent } from '../../../components/screen-readings/screen-readings.component';
import { AnalysisService } from '../../../service/analysis.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CommonService } from '../../../service/common.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isZigbeeDevice } from '../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { LogService } from '../../../service/log.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { parseHomePageParam } from '../../../service/touch-panel/readings';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { identityOf } from './channel-tiles';
import { CurtainDialogsComponent } from './curtain-dialogs/curtain-dialogs.component';
import { CurtainSettings } from './curtain-settings';
import { Descriptions } from './descriptions';
import { type DetailRow, type Facts, detailGroups } from './detail-rows';
import { showType, signalLevel } from './device-facts';
import { Firmware } from './firmware/firmware';
import { FirmwareRowComponent } from './firmware/firmware-row.component';
import { GatewayActions } from './gateway-actions';
import { GatewayDescriptions } from './gateway-descriptions';
import { KeyBindings } from './key-bindings';
import { KeyPlateComponent } from './key-plate/key-plate.component';
import { LockSettings } from './lock-settings';
import { NamePlateComponent } from './name-plate/name-plate.component';
import { Naming } from './naming';
import { Placing } from './placing';
import { Removal } from './removal';
import { ShownDevice } from './shown-device';

/**
 * The settings of any device. Which rows it has stands in `detail-rows.ts`; what they do, in one file
 * for each topic. The topics live as long as the page, and share `ShownDevice`.
 */
@Component({
  selector: 'app-equip-detail',
  templateUrl: './equip-detail.component.html',
  styleUrl: './equip-detail.component.scss',
  imports: [
    ShareModule,
    ScreenReadingsComponent,
    CurtainDialogsComponent,
    FirmwareRowComponent,
    KeyPlateComponent,
    NamePlateComponent,
    RemoteControllerCircleComponent,
    RoomSelectDialogComponent,
    ScanCodeWidgetComponent,
    SettingsFrameComponent,
  ],
  providers: [
    ShownDevice,
    CurtainSettings,
    Descriptions,
    Firmware,
    GatewayActions,
    GatewayDescriptions,
    KeyBindings,
    LockSettings,
    Naming,
    Placing,
    Removal,
  ],
})
export class EquipDetailComponent implements OnInit, ViewWillEnter, ViewDidEnter, ViewWillLeave {
  private readonly analysis = inject(AnalysisService);
  private readonly api = inject(CmdApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  protected readonly common = inject(CommonService);

  readonly shown = inject(ShownDevice);
  readonly curtain = inject(CurtainSettings);
  readonly firmware = inject(Firmware);
  readonly gateway = inject(GatewayActions);
  readonly keys = inject(KeyBindings);
  readonly lock = inject(LockSettings);
  readonly naming = inject(Naming);
  readonly placing = inject(Placing);
  readonly removal = inject(Removal);

  readonly id = input('');
  /** For its frame. */
  readonly deviceId = this.id;
  readonly type = input('');
  readonly switchIndex = input<string>();
  readonly from = input('');
  readonly cantDel = input(false, { transform: booleanAttribute });
  readonly isTouchPanelScreen = input(false, { transform: booleanAttribute });
  /** Opened for the scene keys of a dimmer, not for its light. */
  readonly dimmerScenePanel = input(false, { transform: booleanAttribute });

  private readonly rooms = viewChild.required(RoomSelectDialogComponent);
  private readonly scanner = viewChild.required(ScanCodeWidgetComponent);

  readonly device = this.shown.device;
  protected readonly showType = computed(() => showType(this.device()));
  protected readonly identity = computed(() =>
    this.dimmerScenePanel() ? 'sceneKeys' : identityOf(this.device()),
  );
  protected readonly mainParams = computed(() =>
    this.isTouchPanelScreen() && this.device().type === 'TouchPanelGateway'
      ? parseHomePageParam(this.device(), this.home.getDeviceById)
      : undefined,
  );
  protected readonly groups = computed(() =>
    detailGroups(this.facts()).map((group) => ({
      ...group,
      rows: group.rows.map((row) => ({ ...row, setting: this.settingOf(row) })),
    })),
  );

  protected readonly menuVisible = signal(false);
  protected readonly resetDialogIVisible = signal(false);
  /** The key whose name the dialog asks for, while it is open. */
  protected readonly renamedKey = signal<number | undefined>(undefined);

  ngOnInit(): void {
    this.shown.asked.set({ id: this.id(), type: this.type() });
    this.removal.from = this.from();
  }

  ionViewWillEnter(): void {
    this.shown.onEnter();
    const { id: deviceId, type } = this.device();
    if (!deviceId) return this.log.log(`EquipDetail no device for ${this.id()}`);
    this.analysis.onEvent('detailView', { deviceId, type });
    this.naming.forget();
    this.keys.onEnter();
    this.firmware.onEnter();
  }

  /** These two have no panel, where all others offer to be joined again. */
  ionViewDidEnter(): void {
    const device = this.device();
    if (device.type !== 'SosSensor' && device.type !== 'AudibleAndVisualAlarm') return;
    this.discover.showDeviceOfflineAlert(device, device.id, this.shown.roomId() ?? '');
  }

  ionViewWillLeave(): void {
    this.shown.visit.unsubscribe();
  }

  onBack(): void {
    if (this.firmware.updateLoading()) this.firmware.cancelOTAComfirm(true);
    else this.navigator.pop();
  }

  onTap({ opens, params = { id: this.device().id }, unguarded, tap }: DetailRow): void {
    if (!opens) tap?.(this);
    else if (unguarded || this.shown.canDeviceEdit()) this.navigator.open(opens, params);
  }

  onEditRoom(): void {
    if (this.placing.canMove()) void this.rooms().show(() => this.uiData.getConstructedRooms());
  }

  showChangeDeviceNamePopUp(key: number): void {
    this.renamedKey.set(key);
  }

  /** The dialog stays until the name is saved. */
  protected onRename(name: string, key: number): void {
    this.naming.changeDeviceName(name, key, () => this.renamedKey.set(undefined));
  }

  onReplaceGateway(): void {
    this.gateway.onReplaceGateway(() => this.scanner().scanAction(true));
  }

  /** A lock is reset by hand: the page only says how. */
  onRebootLock(): void {
    this.resetDialogIVisible.set(true);
  }

  presentSelfCheckAlertMessage(): void {
    const { id, type } = this.device();
    const sentences = ['device_panel.self_check_content'];
    if (type !== 'AudibleAndVisualAlarm') sentences.push('device_panel.self_check_content1');
    const selfCheck = () =>
      this.shown.canDeviceEdit() &&
      this.shown.send(() => this.api.controlDevicePayload(id, type, { selfTest: 1 }));
    this.toast.showAlertDialog(
      '',
      sentences.map((key) => this.texts.get(key)).join(', '),
      { text: 'confirm', handler: selfCheck },
      { text: 'cancel', role: 'cancel' },
    );
  }

  protected configTouchPanel(): void {
    this.navigator.navigateForward('/manage/select-param', { id: this.id(), isConfig: true });
  }

  private settingOf(row: DetailRow): Setting<boolean> | undefined {
    if (row.isOn === undefined) return undefined;
    return Object.assign(() => row.isOn, { set: () => this.onTap(row) });
  }

  private facts(): Facts {
    const device = this.device();
    const level = signalLevel(device, this.home.getDeviceById);
    const room = this.uiData.getRoomNameById(this.shown.roomId());
    return {
      ...device,
      switchIndex: this.switchIndex(),
      roomName: room?.roomName ?? this.texts.get('manage.default_room'),
      channelNames: this.naming.channels().map(({ name }) => name),
      keyNames: [this.naming.getDeviceName(0), this.naming.getDeviceName(1)],
      owningGateway: this.getOwningGateway(),
      signal: level === undefined ? undefined : this.common.getStrength(level),
      stayMode: this.lock.stayMode(),
      text: (key) => this.texts.get(key),
    };
  }

  private getOwningGateway(): Facts['owningGateway'] {
    const { id, type, gatewayId } = this.device();
    const main = this.uiData.getGatewaySerialNO();
    if (!isZigbeeDevice(type) || id === main || this.home.getGateways().length < 2)
      return undefined;
    const addressee = this.home.getAddressee(id);
    // A wired gateway takes its own commands.
    const own = gatewayId || (addressee !== id && addressee) || main;
    const gateway = this.home.getDeviceById(own);
    if (!gateway) return { name: '', roomName: '' };
    const { floorName, roomName } = this.uiData.getDeviceRoomName(gateway.id);
    return {
      name: gateway.name ?? '',
      roomName: roomName ? `${floorName}·${roomName}` : this.texts.get('manage.default_room'),
    };
  }
}
