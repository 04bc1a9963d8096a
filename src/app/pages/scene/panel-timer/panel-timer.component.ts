/*
 * Lists the timers of one device with their days and states, and opens one of them or a new one
 * for editing. What the list shows is worked out again from `uiData` for the device at hand. The
 * timer to edit is not passed in the address: it is put into `IntelligentService` as the current
 * scene, and the detail page reads it there.
 */
import { Component, computed, inject, input } from '@angular/core';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import { CustomToastService } from '../../../service/custom-toast.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { timerLimit } from '../../../service/intelligent/catalogue';
import { daysOf, repeatOf, statesOf } from '../../../service/intelligent/device-timer';
import { Enabling } from '../../../service/intelligent/enabling';
import { getRepeatTimeText } from '../../../service/intelligent/weekdays';
import type { DeviceRecord } from '../../../service/model/device';
import type { EditingScene } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { DevicePage } from '../../share/device-page';
import { ShareModule } from '../../share/share.module';
import { EnableSwitchComponent } from '../enable-switch/enable-switch.component';
import { shownStates } from './timed-state';

/** The timers of a thermostat or an air conditioner. */
@Component({
  selector: 'app-panel-timer',
  templateUrl: './panel-timer.component.html',
  styleUrl: './panel-timer.component.scss',
  imports: [ShareModule, DeviceGoneComponent, EnableSwitchComponent],
})
export class PanelTimerComponent extends DevicePage {
  private readonly intelligent = inject(IntelligentService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  protected readonly enabling = inject(Enabling);

  /** Tells the parts of a thermostat apart. */
  readonly type = input('');

  readonly device = computed(() => this.findDevice(this.deviceId()));
  protected readonly roomId = computed(() =>
    this.uiData.getDeviceRoomId(this.device().irDeviceId ?? this.deviceId()),
  );
  /**
   * Sorted by id as a number, so 9 comes before 10; as text, "10" would come first.
   */
  protected readonly timers = computed(() => {
    const device = this.device();
    return this.uiData
      .getDeviceTimerList(device.id, device.type)
      .sort((one, other) => Number(one.id) - Number(other.id))
      .map((record) => ({
        record,
        days: getRepeatTimeText(repeatOf(daysOf(record)), this.texts),
        states: shownStates(statesOf(record), device, this.texts),
      }));
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Clears the scene being edited each time the page is entered, so nothing of the last timer is
    // left over for the next.
    this.intelligent.cleanScene();
  }

  protected onAdd(): void {
    // Checked before the editor opens, so the user doesn't fill in a timer that can't be added. An
    // empty object stands for a new one.
    const limit = timerLimit(this.uiData.getAutomations());
    if (limit) this.toast.showErrorToast(limit);
    else this.onOpen({});
  }

  protected onOpen(timer: Partial<EditingScene>): void {
    if (!this.discover.canEdit()) return;
    const { id: deviceId, type } = this.device();
    // Must come before the navigation, as the detail page takes the current scene while it is
    // being made.
    this.intelligent.setCurrentScene(timer);
    this.navigator.navigateForward('/scene/panel_timer_detail', { deviceId, type });
  }

  protected override isOwnPart({ type }: Readonly<DeviceRecord>): boolean {
    // Without a type in the address, each part passes.
    return !this.type() || type === this.type();
  }
}
