import { Component, computed, signal } from '@angular/core';
import { mdiWeatherNight } from '@mdi/js';
import { from } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import { tuya } from '../../../platform/tuya';
import { phoneZone } from '../../../service/intelligent/clock-time';
import { ShareModule } from '../../share/share.module';
import { LockFigureComponent } from '../lock-settings/lock-figure.component';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import {
  SHOWN_ZONE,
  type SleepPeriod,
  forPlatform,
  forVideoLock,
  ofPlatform,
  ofVideoLock,
  onDial,
} from './sleep-period';

/** Whether a lock sleeps through a part of each day, and through which. */
@Component({
  selector: 'app-hibernation-setting',
  templateUrl: './hibernation-setting.component.html',
  styleUrl: './hibernation-setting.component.scss',
  imports: [ShareModule, SettingsFrameComponent, LockFigureComponent, TimePickerComponent],
})
export class HibernationSettingComponent extends LockSettingsPage {
  protected override readonly trackedAs = 'hibernationSetting';
  protected readonly MOON = mdiWeatherNight;
  protected readonly EDGES = ['start', 'end'] as const;
  protected readonly LABELS = {
    start: 'device.lock_panel.hibernation_start_time',
    end: 'device.lock_panel.hibernation_end_time',
  };
  /** The times are not those of this phone's clock, and say so. */
  protected readonly isAbroad = phoneZone() !== SHOWN_ZONE;

  private readonly onPlatform = signal<SleepPeriod | undefined>(undefined);
  private readonly onVideoLock = this.setting<SleepPeriod>({
    read: ofVideoLock,
    send: (period) => {
      const { id, type } = this.device();
      return this.api.lockConfigDevicePayload(id, type, forVideoLock(period));
    },
    tells: ({ Sleep }) => Sleep !== undefined,
    ms: 15_000,
    success: 'edit',
  });

  readonly hasFailed = signal(false);
  /** Nothing until the platform has told it. */
  readonly period = computed(() => (this.isOnPlatform() ? this.onPlatform() : this.onVideoLock()));
  readonly enable: Setting<boolean> = Object.assign(() => this.period()?.on, {
    set: (on: boolean) => this.onToggleHibernation(on),
  });
  protected readonly night = computed(() => {
    const period = this.period();
    return period?.on ? onDial(period) : undefined;
  });

  pick(picker: TimePickerComponent, edge: 'start' | 'end', shown: string): void {
    picker.show(this.LABELS[edge], shown, (time) => {
      const before = this.period();
      if (before && time !== before[edge]) this.onTimeChange({ ...before, [edge]: time });
    });
  }

  protected override onEnter(): void {
    if (!this.isOnPlatform()) return;
    this.hasFailed.set(false);
    this.askPlatform(tuya.getSleepSetting(this.lock), {
      ifLeft: 'end',
      done: (setting) => this.onPlatform.set(ofPlatform(setting, phoneZone())),
      failed: (code) => {
        this.hasFailed.set(true);
        this.toast.showErrorToast(code);
      },
    });
  }

  protected override onReload(): void {
    if (!this.isOnPlatform()) return;
    const before = this.onPlatform();
    this.visit.add(
      from(tuya.getSleepSetting(this.lock)).subscribe({
        next: (setting) => {
          if (this.onPlatform() !== before) return;
          this.onPlatform.set(ofPlatform(setting, phoneZone()));
          this.hasFailed.set(false);
        },
        error: () => undefined,
      }),
    );
  }

  private onToggleHibernation(on: boolean): void {
    const before = this.period();
    if (!before) return;
    if (!this.isOnPlatform()) return void this.onVideoLock.set({ ...before, on });
    this.askPlatform(tuya.setSleepSwitch({ ...this.lock, status: on }), {
      done: () => this.onPlatform.set({ ...before, on }),
      failed: () => this.toast.showErrorToast(2009),
    });
  }

  private onTimeChange(period: SleepPeriod): void {
    if (!this.isOnPlatform()) return void this.onVideoLock.set(period);
    const time = forPlatform(period, phoneZone());
    this.askPlatform(tuya.setSleepWindow({ ...this.lock, time }), {
      done: () => {
        this.onPlatform.set(period);
        this.toast.showSuccessMessageToast('edit');
      },
      failed: () => this.toast.showErrorToast('lock_has_sleep'),
    });
  }
}
