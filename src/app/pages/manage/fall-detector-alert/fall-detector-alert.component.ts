import { Component } from '@angular/core';
import { switchMap } from 'rxjs';
import { isFresh } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { ContactAlarmPage } from '../contact-alarm/contact-alarm-page';
import { ContactAlarmComponent } from '../contact-alarm/contact-alarm.component';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** In seconds, as the page of the durations lists them. */
const DELAYS = [0, 300, 600];

/** Whether the cloud calls anybody after a fall, how soon, and whom. */
@Component({
  selector: 'app-fall-detector-alert',
  templateUrl: './fall-detector-alert.component.html',
  imports: [ShareModule, SettingsFrameComponent, ContactAlarmComponent],
})
export class FallDetectorAlertComponent extends ContactAlarmPage {
  protected override readonly trackedAs = 'falldetector';
  /** Only as the cloud has told it during this visit. */
  private fallDetectorDelayTime?: number;
  private wasSwitched = false;

  toFallDetectionTimeSettingPage(): void {
    const delay = this.fallDetectorDelayTime;
    this.navigator.open('/manage/fall-detector', {
      enterType: 'fall_detector_time',
      // One that wasn't read has no place in the list, and no row is marked.
      fallDetectorDelayTimeIndex: delay === undefined ? -1 : Math.max(0, DELAYS.indexOf(delay)),
      id: this.device().id,
    });
  }

  protected override onEnter(): void {
    super.onEnter();
    this.fallDetectorDelayTime = undefined;
    this.wasSwitched = false;
    this.readSwitch();
  }

  protected override onReload(): void {
    super.onReload();
    this.wasSwitched = false;
    this.readSwitch();
  }

  private readSwitch(): void {
    this.visit.add(
      this.cloud.getDeviceConfig(this.device().id, this.homeId).subscribe((reply) => {
        const isNew: boolean = isFresh(reply);
        if (!isNew) this.isUnread.set(true);
        if (reply?.code !== 200) return;
        const { fallDetectorDelayTime, fallDetectorNotify } = reply.body;
        if (isNew) this.fallDetectorDelayTime = fallDetectorDelayTime;
        const isFirst = this.isOn() === undefined;
        if ((isNew || isFirst) && !this.wasSwitched) this.isOn.set(fallDetectorNotify);
      }),
    );
  }

  protected saveSwitch(on: boolean) {
    const { id } = this.device();
    // The duration is written along, and another phone may have changed it. What isn't sent stays.
    return this.cloud.getDeviceConfig(id, this.homeId).pipe(
      switchMap((reply) => {
        this.fallDetectorDelayTime = isFresh(reply) ? reply.body.fallDetectorDelayTime : undefined;
        return this.cloud.postFallDetectorTime(this.fallDetectorDelayTime, on, id, this.homeId);
      }),
    );
  }

  protected onSwitched(on: boolean): void {
    this.wasSwitched = true;
    this.isOn.set(on);
  }
}
