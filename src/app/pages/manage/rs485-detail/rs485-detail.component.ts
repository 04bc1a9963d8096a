/*
 * Edits the name, icon, room, port, protocol and address of one RS485 device, new or existing. The
 * route's inputs give the starting values, and the form holds editable copies, so comparing the
 * two tells whether anything is unsaved. Both ways of finishing go through one submit, which
 * checks the fields, merges the device into the gateway's list in DeviceService and reports
 * whether the page may close. Nothing is sent to the gateway from here.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IconDialogComponent } from '../../../components/icon-dialog/icon-dialog.component';
import { RoomSelectDialogComponent } from '../../../components/room-select-dialog/room-select-dialog.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DeviceService } from '../../../service/device.service';
import {
  COM_PORTS,
  RS485DeviceTypeList,
  RS485ProtocolOption,
  withEntry,
} from '../../../service/device/rs485';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { SelectDialogService } from '../../../service/select-dialog.service';
import { number } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { VisitedPage } from '../../share/visited-page';

/**
 * The key is what the entry stores as its `lib`; the label is a key in the text tables.
 */
const PROTOCOLS = RS485ProtocolOption.map(({ key, labelKey }) => ({
  value: key as string,
  label: `manage.rs485_protocol.${labelKey}`,
}));

/** One device on a serial bus. It is only put into the list; the list's own page sends that. */
@Component({
  selector: 'app-rs485-detail',
  templateUrl: './rs485-detail.component.html',
  styleUrl: './rs485-detail.component.scss',
  imports: [ShareModule, FormsModule, IconDialogComponent, RoomSelectDialogComponent],
  providers: [SelectDialogService],
})
export class Rs485DetailComponent extends VisitedPage {
  private readonly devices = inject(DeviceService);
  private readonly dialog = inject(SelectDialogService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.isChanged(),
    save: () => this.onFinished(),
  });

  /** The gateway's serial number. */
  readonly id = input('');
  readonly editType = input<'add' | 'edit'>('add');
  readonly deviceType = input('');
  readonly name = input('');
  readonly icon = input('');
  readonly roomId = input('');
  /**
   * 0 stands for no port chosen yet, which `missing` refuses.
   */
  readonly comPort = input(0, { transform: number });
  readonly protocol = input('');
  readonly address = input('');

  /**
   * Each copy starts from its input and can be set without touching it. The names must match those
   * of the inputs, because `isChanged` looks up both by the same key.
   */
  protected readonly form = {
    name: linkedSignal(this.name),
    icon: linkedSignal(this.icon),
    roomId: linkedSignal(this.roomId),
    comPort: linkedSignal(this.comPort),
    protocol: linkedSignal(this.protocol),
    address: linkedSignal(this.address),
  };
  protected readonly ports = COM_PORTS;
  protected readonly type = computed(() =>
    RS485DeviceTypeList.find(({ key }) => key === this.deviceType()),
  );
  /** Nothing for a room that is gone: another one must be chosen. One that is only unknown here has no name yet. */
  protected readonly roomName = computed(() => {
    // A name that is found wins. Without one, an empty id or a room known to be gone gives
    // undefined, which `missing` refuses, while an unknown room gives an empty text and may be
    // saved.
    const id = this.form.roomId();
    const isUnknown = () => !!id && !this.uiData.isGone(id, 'rooms');
    return this.uiData.getRoomNameById(id)?.roomName ?? (isUnknown() ? '' : undefined);
  });
  protected readonly protocolLabel = computed(
    () => PROTOCOLS.find(({ value }) => value === this.form.protocol())?.label ?? '',
  );
  /** A second tap, while the page slides away, would find its own address taken. */
  private isSubmitted = false;

  override onBack(): void {
    this.unsaved.leave(() => this.navigator.pop());
  }

  /** Where a port lies in the drawing, which is 320 wide. */
  protected xOf(port: number): number {
    // Each port has a strip 40 wide and this is its middle: port 1 lies at 20, port 2 at 60 and
    // port 8 at 300.
    return port * 40 - 20;
  }

  protected onEditRoom(rooms: RoomSelectDialogComponent): void {
    void rooms.show(() => this.uiData.getConstructedRooms());
  }

  protected async openComDialog(): Promise<void> {
    const list = COM_PORTS.map((value) => ({ value, label: `COM${value}` }));
    const { value } = await this.dialog.open({ title: 'COM', list, value: this.form.comPort() });
    // A dialog that ends without a value leaves the port as it was.
    if (value) this.form.comPort.set(value);
  }

  protected async openProtocolDialog(): Promise<void> {
    const { value } = await this.dialog.open({
      title: 'manage.protocol_type',
      list: PROTOCOLS,
      value: this.form.protocol(),
    });
    if (value) this.form.protocol.set(value);
  }

  /** After a new device, the next one can be picked at once. */
  protected onContinue(): void {
    // One page back is the list of device types, when the device is new.
    if (this.submit()) this.navigator.pop();
  }

  protected onFinished(): void {
    // An edited device was opened straight from the gateway's list, a new one by way of the type
    // list, so the latter needs two steps back.
    if (this.submit()) this.navigator.pop(this.editType() === 'edit' ? 1 : 2);
  }

  private isChanged(): boolean {
    const { name, icon, roomId, comPort, protocol, address } = this;
    const given = { name, icon, roomId, comPort, protocol, address };
    const fields = Object.keys(given) as (keyof typeof given)[];
    // Once submitted, the page no longer counts as changed, although the form still differs from
    // the inputs.
    return !this.isSubmitted && fields.some((field) => this.form[field]() !== given[field]());
  }

  private submit(): boolean {
    if (this.isSubmitted) return false;
    const { name, icon, roomId, comPort, protocol, address } = this.form;
    const device = {
      type: this.deviceType(),
      name: name(),
      rs485_addr: address(),
      icon: icon() || null,
      room_id: roomId(),
    };
    // The entry is looked up by the port and address the page was opened with, not by those in the
    // form. If it came from port 2 and now says port 3, `old` still names port 2; a new device
    // replaces nothing.
    const old =
      this.editType() === 'edit' ? { port: this.comPort(), address: this.address() } : undefined;
    // `withEntry` runs only if no field is missing. Either step may give a text, which is the
    // error to show; otherwise the outcome is the complete new list.
    const outcome =
      this.missing() ??
      withEntry(
        this.devices.getRS485Configs(this.id()),
        { device, port: comPort(), lib: protocol() },
        old,
      );
    if (typeof outcome === 'string') {
      this.toast.showErrorToast(outcome);
      return false;
    }
    // The list is stored before the flag is set, so a refused attempt can be corrected and
    // submitted again.
    this.devices.setRS485Configs(this.id(), outcome);
    return (this.isSubmitted = true);
  }

  /** A text of "errors". */
  private missing(): string | undefined {
    // The first gap found is the one that is told: with neither a name nor a port, the user hears
    // of the name.
    const { name, comPort, protocol, address } = this.form;
    if (this.roomName() === undefined) return 'please_select_room';
    if (!name()) return 'empty_device_name';
    if (!comPort()) return 'please_select_com';
    if (!protocol()) return 'please_select_protocol';
    return address() ? undefined : 'set_device_address';
  }
}
