/*
 * Leads a removal from the question to the way back. Both entries pass an edit gate, have the uses
 * of the device read, and then either refuse or ask the user. A yes to deleting picks a road by
 * type: the Tuya platform, the cloud, the infrared service or the gateway; a reset goes by the
 * gateway. Each road starts with begin, whose EndWait is handed along until a failure or a success
 * closes the notice. After a cloud or gateway removal, onGone drops what refers to the device and
 * reloads the rooms.
 */
import { Injectable, computed, inject } from '@angular/core';
import { type Observable, TimeoutError, firstValueFrom, from, timeout } from 'rxjs';
import { isUnbound, tuya } from '../../../platform/tuya';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { GatewayRooms } from '../../../service/cmd/gateway-rooms';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import {
  getDeviceType,
  isInfraredRemote,
  isPanelGateway,
  isSmartSocket,
  isSpsDevice,
  isTuyaLock,
  isWifiDevice,
  isZigbeeDevice,
} from '../../../service/device/type-lists';
import { EngmodeService } from '../../../service/engmode.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { WayOut } from '../../../service/navigator/way-out';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { CloudRemoval } from '../../../service/home/cloud-removal';
import { HomeKnowledge, USERS } from '../../../service/home/home-knowledge';
import { PLATFORM_PATIENCE_MS } from '../../../service/home/lock-caches';
import { InfraredService } from '../../../service/infrared.service';
import { LogService } from '../../../service/log.service';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { References } from '../../../service/references';
import { SecurityService } from '../../../service/security.service';
import { TextService } from '../../../service/text.service';
import { Visit } from '../../../utils/visit';
import { showType } from './device-facts';
import { Firmware } from './firmware/firmware';
import { delHeaderText } from '../../share/delete-question';
import { gatewayLoss } from '../../share/gateway-loss';
import { Naming } from './naming';
import { usedInText } from './removal-texts';
import { type EndWait, ShownDevice } from './shown-device';

/** Time to read that it is done. */
const LEAVE_MS = 2000;

/**
 * Text keys for one kind of reset. CLEAR_NETWORK must have the same shape, as askToReset takes
 * either; only the words differ, and the command sent is the same.
 */
const FACTORY_RESET = {
  header: 'manage.restore_confirm',
  blocked: 'manage.restore_blocked',
  effect: 'manage.restore_effect',
  success: 'restore_factory_sucess',
};
const CLEAR_NETWORK = {
  header: 'manage.clear_network_confirm',
  blocked: 'manage.clear_network_blocked',
  effect: 'manage.clear_network_effect',
  success: 'clear_network_success',
};

/**
 * Takes the device out of the home: by deleting it, or by resetting it. What was begun is seen through
 * when the page is left, so that the lists stay true; only the notices and the way back are the page's.
 */
@Injectable()
export class Removal {
  private readonly api = inject(CmdApiService);
  private readonly cloud = inject(HttpApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly engmode = inject(EngmodeService);
  private readonly firmware = inject(Firmware);
  private readonly home = inject(HomeService);
  private readonly infrared = inject(InfraredService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly log = inject(LogService);
  private readonly naming = inject(Naming);
  private readonly navigator = inject(NavigatorService);
  private readonly references = inject(References);
  private readonly removal = inject(CloudRemoval);
  private readonly rooms = inject(GatewayRooms);
  private readonly security = inject(SecurityService);
  private readonly shown = inject(ShownDevice);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly wayOut = inject(WayOut);

  /** Where the panel was opened that has led here. */
  from = '';
  readonly typeName = computed(() => {
    const type = showType(this.shown.device());
    return this.texts.find(`device_type.${type}`) ?? type;
  });
  /** As the questions call it. */
  readonly name = computed(() => this.naming.ownName().trim() || this.typeName());

  deviceDeleteVerification(): void {
    if (this.shown.validateNormalModeCanEdit())
      this.readUses((isKnown) => this.askToDelete(isKnown));
  }

  DeviceRestoreFactorySettings(isThermostat = false): void {
    if (!this.shown.validateNormalModeCanEdit()) return;
    this.readUses((isKnown) =>
      this.askToReset(isThermostat ? CLEAR_NETWORK : FACTORY_RESET, isKnown),
    );
  }

  /** Another phone may have put the device to use a moment ago. An installer's lists are the gateway's own. */
  private readUses(go: (isKnown: boolean) => void): void {
    if (!this.shown.isNormalMode()) return go(true);
    // The user may leave while the lists are renewed. The EndWait then runs nothing, so no
    // question comes up over another page.
    const end = this.shown.startWait(undefined, true);
    void this.knowledge.renew(...USERS).then((isKnown) => end(() => go(isKnown)));
  }

  private askToDelete(isKnown: boolean): void {
    const device = this.shown.device();
    const isSensor = getDeviceType(device) === 'sensor';
    const ranges = this.security
      .getSecurityRangeFromCloud()
      .filter(({ deviceList }) => isSensor && deviceList.includes(device.id));
    // False while securityStatus is 0. The test below checks this before it compares, since
    // Number(false) is 0 and would match a range with the id 0.
    const armed = this.security.securityStatus > 0 && this.security.getCurrentSecurityRangeId();
    const isLastSocket =
      isSmartSocket(device.type) && this.home.getDevicesOfType(device.type).length <= 1;
    const children = isLastSocket ? this.home.getSPSChilds(device) : [];
    const scenes = this.uiData.getDeviceScenes(device.id);

    // Only the first reason that applies is told. An armed range refuses outright, any other range
    // asks, sub-devices have to go first, and scenes are named in the question. isKnown counts
    // only in the last case, where the text admits that the uses are unknown.
    if (armed && ranges.some(({ rangeId }) => rangeId === Number(armed))) {
      this.toast.showAlertDialog('manage.delete_armed', '', { text: 'confirm' });
    } else if (ranges.length) {
      this.presentConfirm('manage.delete_in_range', 'alert.yes', 'alert.no');
    } else if (children.length) {
      this.deleteAlertComfirm(children);
    } else if (scenes.length) {
      this.presentConfirm(usedInText(scenes, this.texts));
    } else {
      this.presentConfirm(isKnown ? 'room_detail.del_info' : 'manage.uses_unknown');
    }
  }

  /**
   * Stricter than askToDelete: a single use blocks the reset, and so do uses that could not be
   * read. Only a known and empty list leads to a question that can be answered with yes.
   */
  private askToReset(words: typeof FACTORY_RESET, isKnown: boolean): void {
    const header = this.texts.get(words.header).replace('#deviceName#', this.name());
    const users = this.uiData.getDeviceSettings(this.shown.device().id);
    if (users.length) {
      const message = `${usedInText(users, this.texts)}\n${this.texts.get(words.blocked)}`;
      this.toast.showAlertDialog(header, message, { text: 'get_it' });
      return;
    }
    if (!isKnown) {
      this.toast.showAlertDialog(header, 'manage.uses_unknown', { text: 'get_it' });
      return;
    }
    const message = `${this.texts.get(words.effect)}\n${this.texts.get('room_detail.del_info')}`;
    this.ask(header, message, () => this.removeFromGateway(words.success, true));
  }

  private deleteAlertComfirm(children: readonly object[]): void {
    const handler = () =>
      this.navigator.navigateForward('/manage/equip-children', {
        sub_devices: JSON.stringify(children),
      });
    this.toast.showAlertDialog(
      'manage.delete_device',
      'manage.delete_sub_devices_first',
      { text: 'confirm', handler },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /**
   * The message is a text key or the finished sentence of usedInText, and both go through
   * texts.get. For a gateway, the entries of gatewayLoss follow, each on its own line.
   */
  private presentConfirm(message: string, yes?: string, no?: string): void {
    const header = delHeaderText(this.name(), this.texts);
    const { id, type } = this.shown.device();
    const isGateway = isPanelGateway(type) || type === 'HalvoGateway_KQ4';
    const loss = isGateway ? gatewayLoss(id, this.home, this.texts) : [];
    const whole = [this.texts.get(message), ...loss].join('\n');
    this.ask(header, whole, () => this.onDelDevice(), yes, no);
  }

  private ask(header: string, message: string, go: () => void, yes = 'confirm', no = 'cancel') {
    // Taken now and not when the user answers: onEnter replaces shown.visit, and an old question
    // must not act on the new visit. In the handler, canHomeEdit comes after the silent checks
    // because it tells the user why it refuses.
    const { visit } = this.shown;
    // Another phone may have deleted it while the user was thinking.
    const handler = () =>
      !visit.closed && !!this.shown.device().id && this.shown.canHomeEdit() && go();
    this.toast.showAlertDialog(
      header,
      message,
      { text: yes, role: 'destructive', handler },
      { text: no, role: 'cancel' },
    );
  }

  /**
   * The first test that fits decides, so their order matters. HalvoGateway_KQ4 is named apart so
   * that it goes by deleteGateway even if isZigbeeDevice accepts it; the other Zigbee types are
   * deleted by a command to the gateway.
   */
  private onDelDevice(): void {
    const { id, type } = this.shown.device();
    const { homeId } = this.shown;
    if (isTuyaLock(type)) {
      void this.removeTuyaLock();
    } else if (isWifiDevice(type)) {
      void this.removeFromCloud(this.cloud.deleteLock(homeId, id));
    } else if (isInfraredRemote(type)) {
      if (this.shown.isNormalMode()) void this.removeRemote();
    } else if (isSpsDevice(type)) {
      void this.removeFromCloud(
        this.cloud.deleteDeviceInSps(homeId, id, this.shown.roomId() ?? ''),
      );
    } else if (!isZigbeeDevice(type) || type === 'HalvoGateway_KQ4') {
      void this.removeFromCloud(this.cloud.deleteGateway(homeId, id));
    } else {
      this.removeFromGateway('delete_device');
    }
  }

  /**
   * Two steps under one notice: the platform lets go of the lock, and only then does the cloud
   * delete it. The refresh of the Tuya home is not waited for, and its failure is just logged.
   */
  private async removeTuyaLock(): Promise<void> {
    const { id, iotId = '' } = this.shown.device();
    const { homeId } = this.shown;
    const tuyaHome = { homeId: this.home.getTuyaHomeId() };
    const end = this.begin();
    try {
      // The timeout ends the waiting but not the call, which may still succeed. That is why a
      // TimeoutError is told as 'not_known' and other errors as 2013.
      await firstValueFrom(from(tuya.removeIPCLock({ iotId })).pipe(timeout(PLATFORM_PATIENCE_MS)));
    } catch (error) {
      this.log.warn('Removal removeIPCLock', error);
      // An earlier try may have got so far.
      if (!isUnbound(error))
        return this.fail(end, error instanceof TimeoutError ? 'not_known' : 2013);
    }
    void this.removeFromCloud(this.cloud.deleteLock(homeId, id), end);
    tuya
      .updateHomeDetail(tuyaHome)
      .catch((error: unknown) => this.log.warn('Removal updateHomeDetail', error));
  }

  private async removeRemote(): Promise<void> {
    const end = this.begin();
    const failure = await this.infrared.deleteRemote(this.shown.device());
    if (failure) this.fail(end, failure);
    else end(() => this.deviceDelSuccess('delete_device'));
  }

  /**
   * A caller that has already begun hands its end along, so that one notice covers all its steps.
   * Otherwise the default calls begin before the first line here runs.
   */
  private async removeFromCloud(
    request: Observable<Result | null>,
    end = this.begin(),
  ): Promise<void> {
    const { homeId } = this.shown;
    const { id } = this.shown.device();
    const isGone = await this.removal.remove(id, request, (code) => this.fail(end, code));
    if (isGone) this.onGone(homeId, end, 'delete_device');
  }

  /**
   * Success is judged by the home and not by the answer: the device is gone once getDeviceById
   * finds no record. Even a command reported as failed ends well if the record has vanished by
   * then.
   */
  private removeFromGateway(success: string, isReset = false): void {
    const { id, type } = this.shown.device();
    const { homeId } = this.shown;
    // Read before the removal, while the device still has a room. It is false for a reset and in
    // normal mode, and takeOut is then skipped.
    const room = !isReset && !this.shown.isNormalMode() && this.shown.roomId();
    const isGone = () => !this.uiData.getDeviceById(id);
    const end = this.begin();
    const send = () => {
      if (isReset) return this.api.factoryResetDevice(id.trim());
      // A light group is a device and a linkage in one.
      if (type === 'group') return this.api.deleteLinkage(Number(id), type);
      return this.api.delDevice(id.trim());
    };
    const effect = this.commands.until(isGone);
    // This Visit is a new one that nothing here closes, so the command is followed to its end even
    // if the page is left.
    this.commands.wait(new Visit(), { send, effect }, async ({ failure, road = 2014 }) => {
      // Only its report may be lost.
      if (failure === 'unanswered' && this.shown.isNormalMode()) await this.updates.readThings();
      if (!isGone()) return this.fail(end, road);
      // No cloud tidies an installer's rooms.
      if (room) void this.rooms.takeOut(id, room);
      this.onGone(homeId, end, success);
    });
  }

  /**
   * The record has to be kept before the home loses it; afterwards there would be nothing to copy.
   */
  private begin(): EndWait {
    this.shown.keepShown(true);
    return this.shown.startWait();
  }

  /**
   * The kept record is released even when the page was left, as that happens outside of end; the
   * toast is then dropped.
   */
  private fail(end: EndWait, code: TextCode): void {
    this.shown.keepShown(false);
    end(() => this.toast.showErrorToast(code));
  }

  private onGone(homeId: string, end: EndWait, success: string): void {
    // Every device is gone from a home that the user has left.
    if (homeId !== this.shown.homeId) return end();
    const { id } = this.shown.asked();
    // No page would be left to cancel it on, and no other device could be upgraded.
    this.firmware.bluetooth.cancelOTA();
    // The reload may fail, too.
    this.references.deviceGone({ id });
    this.updates.getThingShadowByHttp();
    // Serves as both callbacks of the reload, because the device is gone whether or not the rooms
    // could be read again. Until then the notice stays up.
    const done = () => end(() => this.deviceDelSuccess(success));
    this.home.updateRoomsFromCloud(homeId, done, done);
  }

  private deviceDelSuccess(success: string): void {
    this.toast.showSuccessMessageToast(success);
    this.wayOut.leadOn(this.shown.visit, LEAVE_MS, () => this.leave());
  }

  /** Past the panel of the device that is no more. */
  private leave(): void {
    const { from } = this;
    // Still the room of the deleted device: begin has kept it, and a success doesn't release it.
    const roomId = this.shown.roomId();
    // Has to come before the test for '/myHome', which this address contains as well.
    if (from.includes('/myHome/room_detail')) {
      this.navigator.navigateBack('/myHome/room_detail', { roomId });
    } else if (from.includes('/myHome') || from === 'deviceDetail' || from === 'welcome') {
      this.navigator.navigateBack('/myHome');
    } else if (from === '/device/ir-controller') {
      this.navigator.navigateBack(from);
    } else if (from.includes('/engmode/trial-mode')) {
      this.engmode.setTrialModeRoomIndex(
        this.uiData.getRooms().findIndex(({ id }) => id === roomId),
      );
      this.navigator.navigateBack('/engmode/trial-mode');
    } else {
      this.navigator.pop();
    }
  }
}
