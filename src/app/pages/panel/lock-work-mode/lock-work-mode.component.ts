/*
 * Lets the user switch two stricter modes of a lock, and shows for each what has been asked for,
 * or else what the lock's record says. A change passes through modeChange, which may first warn
 * about temporary passwords, to send, which marks the mode as asked, sends the command and waits
 * for the lock. Success and failure both clear the mark, so the page falls back on the record.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Observable, filter, merge, tap } from 'rxjs';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import type { Setting } from '../../../components/setting-rows/setting';
import { AnalysisService } from '../../../service/analysis.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isK251Lock } from '../../../service/device/type-lists';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { lockPayload } from '../../../service/lock/lock-payload';
import { DevicePage } from '../../share/device-page';
import { ShareModule } from '../../share/share.module';

/** By the member of the lock's record; `content` is the number of its setting. */
const MODES = {
  security: { name: 'security_mode', content: 2 },
  doubleCheck: { name: 'double_auth_mode', content: 3 },
} as const;
type Mode = keyof typeof MODES;

/** The two ways in which a lock of the cloud can be stricter. */
@Component({
  selector: 'app-lock-work-mode',
  templateUrl: './lock-work-mode.component.html',
  styleUrl: './lock-work-mode.component.scss',
  imports: [ShareModule, DeviceGoneComponent],
})
export class LockWorkModeComponent extends DevicePage {
  private readonly analysis = inject(AnalysisService);
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);
  /** What the lock has been told, and not yet confirmed. */
  private readonly asked = signal<Partial<Record<Mode, boolean>>>({});

  readonly device = computed(() => this.findDevice(this.deviceId()));
  readonly hasSecurityMode = computed(() => !isK251Lock(this.device()));
  readonly security = this.setting('security');
  readonly doubleCheck = this.setting('doubleCheck');

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // A mark left from the last visit would hide the lock's own word.
    this.asked.set({});
    const { id: deviceId, type } = this.device();
    this.analysis.onEvent('panelView', { deviceId, type, panel: 'workMode' });
  }

  /** By the lock's own word. */
  isOn(mode: Mode): boolean {
    // Through Number both 1 and '1' count as on, and a missing member becomes NaN and counts as
    // off.
    return Number(this.device()[mode]) === 1;
  }

  private setting(mode: Mode): Setting<boolean> {
    // What has been asked wins over the record: with security asked on and a record of 0 this
    // gives true until the mark is cleared. An asked false wins as well, since only a missing mark
    // falls through to isOn.
    return Object.assign(() => this.asked()[mode] ?? this.isOn(mode), {
      set: (on: boolean) => this.modeChange(mode, on),
    });
  }

  private modeChange(mode: Mode, on: boolean): void {
    if (!this.discover.canDeviceEdit(this.device())) return;
    // Only turning the double check on can need the warning; turning it off, and both changes of
    // security, go out at once.
    if (mode !== 'doubleCheck' || !on) return this.send(mode, on);
    const send = () => this.send(mode, on);
    const warn = () =>
      this.toast.showAlertDialog(
        'errors.temp_password_useless_tip',
        '',
        { text: 'confirm', handler: send },
        { text: 'cancel', role: 'cancel' },
      );
    const answer = this.toast.waitFor(this.hasTemporaryPasswords(), { canLeave: true });
    // Bound to the visit, so an answer that comes after the page was left neither warns nor sends.
    this.visit.add(answer.subscribe((hasAny) => (hasAny ? warn() : send())));
  }

  /** Yes, when the cloud can't tell: then the user has to know. */
  private hasTemporaryPasswords(): Observable<boolean> {
    const id = this.deviceId();
    return new Observable((receiver) =>
      this.home.syncTempLockKeysFromCloud(
        id,
        this.home.getHomeId() ?? '',
        () => receiver.next(this.home.getLockTempKeys(id).length > 0),
        () => receiver.next(true),
      ),
    );
  }

  private send(mode: Mode, on: boolean): void {
    // The alert can still be confirmed after the page was left, and then nothing may be sent.
    if (this.visit.closed) return;
    const { id, type } = this.device();
    const { name, content } = MODES[mode];
    const action = Number(on);
    this.asked.set({ [mode]: on });
    this.analysis.onEvent('deviceControl', {
      deviceId: id,
      type,
      action: 'workMode',
      mode: name,
      status: on ? 'on' : 'off',
    });
    const change = lockPayload(id, { content, action, seq: 0 });
    this.commands.confirm(this.visit, {
      send: () => this.api.deviceConfig(id, change),
      effect: merge(
        this.commands.until(() => this.isOn(mode) === on),
        this.commands.reportsOf(id).pipe(
          filter((report) => report[mode] !== undefined),
          tap((report) => {
            // Ends the wait at once: asked on means action 1, so a report of 0 is a refusal and
            // needn't run into the time limit.
            if (Number(report[mode]) !== action) throw new Error('The lock has kept its mode');
          }),
        ),
      ),
      ifLeft: 'go on',
      look: this.updates.lookAtHome,
      done: () => {
        this.asked.set({});
        this.toast.showSuccessMessageToast('change');
      },
      failed: () => this.asked.set({}),
    });
  }
}
