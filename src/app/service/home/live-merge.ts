import { Injectable, inject } from '@angular/core';
import { toldEntries } from '../../utils/changed-list';
import { isRecord, text } from '../../utils/shape';
import { getDeviceIcon } from '../device/icons';
import { MessageService } from '../helper/message.service';
import { LogService } from '../log.service';
import type { DeviceRecord } from '../model/device';
import { type ReplyEvent, reportedIn } from '../model/reply-event';
import { checkedDevice } from './checked-device';
import { DeviceIntake } from './device-intake';
import { HUB_ID, delDevice, mergeHub, setSubGateways } from './devices';
import { HOME_MODEL } from './home-model.token';
import { mergeMeshReport, mergeReport } from './merge-report';

/** What is told of a device: a part of its record. */
type Told = Partial<DeviceRecord>;

/**
 * Follows the reports of gateways, locks and sockets, and tells the screens of each change. An event has
 * other receivers, too: the home takes over what it holds, so from then on nobody may change it.
 */
@Injectable({ providedIn: 'root' })
export class LiveMerge {
  private readonly model = inject(HOME_MODEL);
  private readonly intake = inject(DeviceIntake);
  private readonly messages = inject(MessageService);
  private readonly log = inject(LogService);

  /** @param netType "mqtt" for an update of the cloud's shadow, "wss" for a device report */
  saveShadowUpdateDevice(
    { gatewayType, gateway: serialNo = '', data }: ReplyEvent,
    netType: 'mqtt' | 'wss' = 'mqtt',
    engmode = false,
  ): void {
    switch (engmode ? 'gateway' : gatewayType.toLowerCase()) {
      case 'lock':
        return this.followLock(serialNo, data['lock']);
      case 'ble':
        return this.followSocket(serialNo, data);
      case 'wifi':
        return this.followThing(serialNo, data['socket']);
      default:
        if (netType === 'mqtt') this.followShadow(serialNo, reportedIn(data));
        else this.followDevices(data['data']);
    }
  }

  /** Merges what is reported of a device; null removes it. */
  updateDevice(told: Told | null, deviceId: string): void {
    const entry = told && this.checked(told, deviceId);
    const held = deviceId ? this.model.device(deviceId) : [];
    if (!held.length) {
      if (entry?.type && deviceId !== HUB_ID)
        this.add({ ...entry, type: entry.type, id: deviceId });
    } else if (!entry) {
      delDevice(this.model, deviceId);
      // Once for each part of a split thermostat.
      for (const { id } of held)
        this.messages.sendMessage({ source: 'app', action: 'delete_device', id });
    } else if (entry.type === 'Gateway_COO') {
      mergeHub(this.model, { ...entry, type: entry.type, id: deviceId });
    } else {
      this.change(deviceId, (device) => mergeReport(device, entry));
    }
  }

  private followShadow(serialNo: string, reported: Record<string, unknown>): void {
    const { devices, gateway, subgateway } = reported;
    if (isRecord(devices)) {
      this.followDevices(devices, serialNo || undefined);
    } else if (isRecord(gateway) && this.followGateway(serialNo, this.checked(gateway, serialNo))) {
      // Whoever hears this report next learns from it whether the sender is the main gateway.
      reported['gateway'] = { [serialNo]: this.model.gateways.find(({ id }) => id === serialNo) };
    } else if (isRecord(subgateway)) {
      setSubGateways(this.model, subgateway, serialNo || undefined);
    }
  }

  /** A touch panel reports its lights as its own; false for the main hub, whose record is the connectivity manager's. */
  private followGateway(serialNo: string, report: Told): boolean {
    const gateway = this.model.changeGateway(serialNo, (held) => mergeReport(held, report));
    if (gateway) this.change(serialNo, (light) => mergeReport(light, report));
    return !!gateway;
  }

  private followDevices(told: unknown, gateway?: string): void {
    for (const [id, entry] of toldEntries<DeviceRecord>(told)) {
      const [held] = this.model.device(id);
      const isElsewhere = !!held && !!gateway && this.hasMoved(held, gateway);
      // The gateway that it has left forgets it, sooner or later.
      if (!entry && isElsewhere) continue;
      const isNew = entry && gateway && (!held || isElsewhere);
      this.updateDevice(isNew ? { ...entry, gateway } : entry, id);
    }
  }

  /** A device hangs on the gateway that has told of it last: its commands must go there. */
  private hasMoved(held: Readonly<DeviceRecord>, gateway: string): boolean {
    const { view } = this.model;
    const isOther = held.gateway !== gateway;
    return isOther && view.ownGateway(held)?.id !== view.ownGateway({ ...held, gateway })?.id;
  }

  private followLock(serialNo: string, report: unknown): void {
    if (isRecord(report)) this.updateDevice(report as Told, text(report['id']) || serialNo);
  }

  /** A smart socket reports itself, or one of the Bluetooth devices that it hears. */
  private followSocket(
    serialNo: string,
    { mac, gateway, ...report }: Record<string, unknown>,
  ): void {
    if ((!mac || mac === serialNo) && isRecord(gateway)) {
      this.followThing(serialNo, gateway);
    } else if (typeof mac === 'string' && mac) {
      this.followMeshDevice({
        ...this.checked(report, mac),
        id: mac,
        gateway: text(gateway) || serialNo,
      });
    }
    this.messages.sendMessage({ source: 'app', action: 'update_home' });
  }

  /** What a socket tells of itself replaces what is held, channels and all. */
  private followThing(serialNo: string, report: unknown): void {
    if (!isRecord(report)) return;
    const { payload, ...members } = this.checked(report, serialNo);
    const isHeld = this.change(serialNo, (held) => ({
      ...held,
      ...members,
      id: held.id,
      payload: payload ? { ...held.payload, ...payload } : held.payload,
    }));
    if (!isHeld) this.log.warn('LiveMerge did not find the socket', serialNo);
  }

  private followMeshDevice(report: Told & { id: string }): void {
    const { id } = report;
    const device = { type: '' as const, ...report };
    const isHeld = this.model.changeDevice(id, (held) => mergeMeshReport(held, report)).length > 0;
    // A socket may still tell of a device that was deleted.
    if (!isHeld && device.type) this.intake.addDevice(device);
    this.tellUpdate(device);
  }

  private checked(told: object, id: string): Told {
    return checkedDevice(told, (member) => this.log.warn('LiveMerge passes over', id, member));
  }

  private add(device: DeviceRecord): void {
    const added = { ...device, icon: getDeviceIcon(device) };
    this.intake.addDevice(added);
    this.messages.sendMessage({ source: 'app', action: 'add_device', device: added });
  }

  private change(id: string, change: (held: DeviceRecord) => DeviceRecord): boolean {
    const changed = this.model.changeDevice(id, change);
    for (const device of changed) this.tellUpdate(device);
    return changed.length > 0;
  }

  private tellUpdate(device: DeviceRecord): void {
    this.messages.sendMessage({ source: 'app', action: 'update_device', device });
  }
}
