/*
 * Three fields, filled from the page's inputs and open to editing, become a request to join a
 * device. Saving reads them once, turns away a name or a device that the home already has, and
 * then hands over to the adding service. Installers go straight there; for others the check on the
 * home's rooms decides between the join and a notice.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { environment } from '../../../../environments/environment';
import { AddingService } from '../../../service/adding/adding.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { RoomFirstService } from '../../../service/room-first.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/** For trying joins: what a label says is typed by hand. No other page leads here. */
@Component({
  selector: 'app-set-deviceinfo',
  templateUrl: './set-deviceinfo.component.html',
  imports: [ShareModule, FormsModule],
})
export class SetDeviceinfoComponent extends VisitedPage {
  private readonly adding = inject(AddingService);
  private readonly home = inject(HomeService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  readonly deviceId = input(environment.testDevice?.id ?? '');
  readonly installCode = input(environment.testDevice?.installCode ?? '');
  readonly deviceName = input('');
  readonly type = input('');
  readonly roomId = input<string>();

  /**
   * What the user types stays in the linked signal until the input behind it changes; then the
   * input's value takes its place.
   */
  private readonly id = linkedSignal(() => this.deviceId());
  private readonly code = linkedSignal(() => this.installCode());
  private readonly name = linkedSignal(
    () => this.deviceName() || this.adding.defaultName(this.type()),
  );
  /**
   * Each entry holds the signal itself and not its value, so an edit made through the list is what
   * onSave reads.
   */
  protected readonly fields = [
    { label: 'common.device_id', value: this.id, length: null },
    { label: 'common.device_name', value: this.name, length: 10 },
    { label: 'common.device_code', value: this.code, length: null },
  ];

  protected onSave(): void {
    const [mac, name, installCode] = [this.id(), this.name(), this.code()];
    if (!mac || !name || !installCode) return;
    if (this.home.duplicateDeviceNameInDevices(name)) {
      this.toast.showErrorToast('duplicate_device_name_msg');
    } else if (this.home.getDeviceById(mac.trim())) {
      this.toast.showErrorToast(2003);
    } else {
      // Name, id and code are fixed when the user saves, whereas type and room are read when this
      // runs, which may be after the room check.
      const add = () =>
        this.adding.join(this.type(), { roomId: this.roomId(), name, label: { mac, installCode } });
      const refuse = () => this.toast.showErrorToast('add_room_first');
      if (this.uiData.isInstaller()) add();
      else void this.roomFirst.check(this.visit, add, refuse);
    }
  }
}
