import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { BaseDialogComponent } from '../../components/base-dialog/base-dialog.component';
import { IconComponent } from '../../components/icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../service/custom-toast.service';
import type { DeviceType } from '../../service/device/device-types';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import type { DeviceRecord } from '../../service/model/device';
import { SecurityService } from '../../service/security.service';
import { ShownAlarm } from '../../service/security/shown-alarm';

/** What has happened, by the type of the device that tells it. */
const HEADLINES: Partial<Record<DeviceType, string>> = {
  PIRSensor: 'action_title',
  HumanPresenceSensor: 'action_title',
  InfraredCurtainDetector: 'action_title',
  DoorSensor: 'door_alarm_1',
  SosSensor: 'sos_alarm_1',
  WaterDetector: 'water_alarm_1',
  SmokeDetector: 'smoke_alarm_1',
  CombustibleGasDetector: 'gas_alarm_1',
  AudibleAndVisualAlarm: 'audible_alarm_1',
};

/** Lies over every page while the home is in alarm, and stops it. */
@Component({
  selector: 'alarm-dialog',
  templateUrl: './alarm-dialog.component.html',
  styleUrl: './alarm-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AlarmDialogComponent {
  private readonly alarm = inject(ShownAlarm);
  private readonly commands = inject(CmdApiService);
  private readonly home = inject(HomeService);
  private readonly security = inject(SecurityService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  protected readonly visible = computed(() => !!this.alarm.sources());
  protected readonly headline = computed(() => {
    const type = this.alarm.sources()?.[0]?.type;
    const text = type && HEADLINES[type as DeviceType];
    return text && `pir_sensor.${text}`;
  });
  protected readonly lines = computed(() =>
    (this.alarm.sources() ?? []).map(({ id, name }) => {
      const { floorName, roomName } = this.uiData.getDeviceRoomName(id);
      return { id, name, room: [floorName, roomName].filter(Boolean).join('·') };
    }),
  );

  /** The alarm's end is learnt from the home's next reports. */
  onCloseAlarm(): void {
    if (!this.stopAlarm()) {
      this.toast.showErrorToast(2014);
      return;
    }
    this.alarm.inClearProcess = true;
    this.alarm.hide();
  }

  onIgnore(): void {
    this.alarm.hide();
  }

  private stopAlarm(): boolean {
    if (!this.alarm.isSecurity) return this.clearAudibleAlarm(this.alarm.alarmDev ?? []);
    // The sirens of the armed home fall silent with its alarm.
    const own = this.security.getAudibleAlarmDeviceList();
    const others = this.home.getAudibleInAlarm().filter(({ id }) => !own.includes(id));
    return this.commands.clearSecurityAlarm() && this.clearAudibleAlarm(others);
  }

  private clearAudibleAlarm(sirens: readonly Readonly<DeviceRecord>[]): boolean {
    const sent = sirens.map(({ id, type }) =>
      this.commands.controlDevicePayload(id, type, { Silence: 1 }),
    );
    return sent.every(Boolean);
  }
}
