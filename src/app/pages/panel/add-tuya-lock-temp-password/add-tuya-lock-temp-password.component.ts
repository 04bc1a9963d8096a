/*
 * Has an end time chosen on four wheels and asks the Tuya platform for an offline password that
 * lasts until then. expireTime holds the choice: opening the picker copies it to the wheels, and
 * confirming brings it back through choose(), which keeps it within the limits. add() applies the
 * limits again, sends the request through make() and shows the result if it came with digits.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { WheelComponent } from '../../../components/wheel/wheel.component';
import { tuya } from '../../../platform/tuya';
import { CloudClock } from '../../../service/api/cloud-clock';
import { CommonService } from '../../../service/common.service';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import { AddPasswordPage } from '../temporary-passwords/add-password-page';
import { EAST_8, east8Text, latestEnd, partsOf } from '../temporary-passwords/end-times';
import { answered } from '../temporary-passwords/passwords-page';

/** A code that the Tuya platform makes for an end time, and that the lock knows without being told. */
@Component({
  selector: 'app-add-tuya-lock-temp-password',
  templateUrl: './add-tuya-lock-temp-password.component.html',
  styleUrls: ['../temporary-passwords/tag.scss', './add-tuya-lock-temp-password.component.scss'],
  imports: [ShareModule, SettingsFrameComponent, KeyTagComponent, WheelComponent],
})
export class AddTuyaLockTempPasswordComponent extends AddPasswordPage {
  private readonly clock = inject(CloudClock);
  private readonly common = inject(CommonService);

  /**
   * The initial value calls earliest(), which reads common, so that field has to be set above this
   * one.
   */
  readonly expireTime = signal(this.earliest());
  protected readonly shown = computed(() => partsOf(this.expireTime()));

  protected readonly isPicking = signal(false);
  protected readonly thisYear = this.clock.now().getFullYear();
  protected readonly year = signal(0);
  protected readonly month = signal(0);
  protected readonly day = signal(0);
  protected readonly hour = signal(0);
  /**
   * Day 0 is the last day of the month before. The wheel counts months from 1 and Date from 0, so
   * 2024 and 2 give 29.
   */
  protected readonly lastDay = computed(() => new Date(this.year(), this.month(), 0).getDate());

  openPicker(): void {
    // The wheels stand in the order of the parts in shown(): year, month, day, hour.
    [this.year, this.month, this.day, this.hour].forEach((wheel, place) =>
      wheel.set(Number(this.shown()[place])),
    );
    this.isPicking.set(true);
  }

  protected onPicked(): void {
    this.isPicking.set(false);
    // The day may be left over from a longer month: 31 with April becomes 30, where Date would
    // roll on to 1 May.
    const day = Math.min(this.day(), this.lastDay());
    this.choose(new Date(this.year(), this.month() - 1, day, this.hour()));
  }

  protected add(passwordName: string): void {
    // The hour may have passed while the page was open.
    this.choose(this.expireTime());
    const endTime = east8Text(this.expireTime());
    // Object.assign writes the platform's answer into this object, so the password and end time it
    // brings replace the empty strings.
    const wanted = { passwordName, password: '', expireTime: '' };
    const request = () => {
      const answer = tuya.createOfflinePassword({ ...this.lock, name: passwordName, endTime });
      return answered(answer.then((code) => Object.assign(wanted, code)));
    };
    void this.make(wanted, request, (made) => {
      // It is in the list, but the platform has told its digits to nobody.
      if (!made.password) return this.toast.showErrorToast('temp_password_untold');
      this.trackAction('addTempPW', 'Lock_K591');
      this.showCreated(made);
    });
  }

  protected override refusedAs(message?: string): string | undefined {
    return this.platformError(message);
  }

  /** From the next whole hour to a year ahead. */
  private choose(end: Date): void {
    // The upper limit is applied last and would win if the two crossed. A time that has passed
    // moves up to the next whole hour.
    const time = Math.min(Math.max(+end, +this.earliest()), +latestEnd(this.clock.now()));
    this.expireTime.set(new Date(time));
  }

  private earliest(): Date {
    return new Date(+this.common.getNextHourlyTimes(1)[0] - EAST_8);
  }
}
