import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { BaseDialogComponent } from '../../components/base-dialog/base-dialog.component';
import { IconComponent } from '../../components/icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import type { DeviceRecord } from '../../service/model/device';
import { SecurityService } from '../../service/security.service';
import { alarmHeadline, placeText } from '../../service/security/headlines';
import { ShownAlarm } from '../../service/security/shown-alarm';
import { Visit } from '../../utils/visit';
import { AlarmRule } from '../alarm-rule';

/** By then a home that has heard the stop has told so. */
const STOP_MS = 15_000;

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
  private readonly confirm = inject(ConfirmCommandService);
  private readonly home = inject(HomeService);
  private readonly rule = inject(AlarmRule);
  private readonly security = inject(SecurityService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private stopping = new Visit();

  protected readonly visible = computed(() => !!this.alarm.sources());
  protected readonly headline = computed(() => alarmHeadline(this.alarm.sources()?.[0]?.type));
  protected readonly lines = computed(() =>
    (this.alarm.sources() ?? []).map(({ id, name }) => ({
      id,
      name,
      room: placeText(this.uiData.getDeviceRoomName(id)),
    })),
  );

  /** The alarm's end is learnt from the home's next reports. If it goes on, the dialog comes back. */
  onCloseAlarm(): void {
    if (!this.stopAlarm()) {
      this.toast.showErrorToast(2014);
      return;
    }
    this.alarm.inClearProcess = true;
    this.alarm.hide();
    this.stopping.unsubscribe();
    this.stopping = new Visit();
    const effect = this.confirm.until(() => !this.alarm.inClearProcess);
    const reply = 'security/alarm/clear/rsp';
    this.confirm.wait(this.stopping, { effect, reply, ms: STOP_MS }, ({ failure }) => {
      if (!failure || !this.alarm.inClearProcess) return;
      this.alarm.inClearProcess = false;
      this.rule.checkSecurity();
      if (this.visible()) this.toast.showErrorToast(2014);
    });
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
