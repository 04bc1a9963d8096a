/*
 * Reads an on/off choice from the cloud on each visit, shows it as a switch and saves a change
 * back, with separate cloud calls for a water detector and for other devices. The signal `stored`
 * joins these steps: entering and reloading fill it, a confirmed save updates it, and the switch
 * follows it. Undefined there means that the choice couldn't be read.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { type Observable, map } from 'rxjs';
import { isPhone } from '../../../platform/phone';
import { HttpApiService } from '../../../service/api/http-api.service';
import { isFresh } from '../../../service/model/result';
import { PermissionService } from '../../../service/permission.service';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** Whether the phone is told of a track socket's overload, or of water at a detector. */
@Component({
  selector: 'app-track-socket-notification',
  templateUrl: './track-socket-notification.component.html',
  imports: [ShareModule, SettingsFrameComponent],
})
export class TrackSocketNotificationComponent extends SettingsPage {
  private readonly cloud = inject(HttpApiService);
  private readonly permissions = inject(PermissionService);
  protected override readonly trackedAs = 'TrackSocketNotification';

  private readonly stored = signal<boolean | undefined>(undefined);
  protected readonly isUnread = signal(false);
  protected readonly isWater = computed(() => this.device().type === 'WaterDetector');
  readonly notify = this.cloudSetting<boolean>({
    known: this.stored,
    save: (on) => {
      const [id, homeId] = [this.device().id, this.homeId];
      return this.isWater()
        ? this.cloud.postDeviceConfig({ homeId, deviceId: id, waterDetectorAppNotify: on })
        : this.cloud.configTrackSocketNotification(homeId, id, on);
    },
    done: (on) => {
      // The setting has already updated its own copy, but that copy only resets when `stored`
      // changes. Were `stored` left at false after a save of true, a later reload that reads false
      // would change nothing and the switch would stay on.
      this.stored.set(on);
      if (on) this.askPhone();
    },
  });

  protected override onEnter(): void {
    this.isUnread.set(false);
    this.commands.wait(this.visit, { effect: this.read() }, (outcome) => {
      // A failure and an answer that isn't fresh both end as undefined, so a value from an earlier
      // visit doesn't pass for the current one.
      this.stored.set(outcome.failure ? undefined : outcome.answer);
      this.isUnread.set(this.stored() === undefined);
    });
  }

  protected override onReload(): void {
    const before = this.stored();
    this.visit.add(
      this.read().subscribe((on) => {
        // Skips an answer that a save has overtaken: asked while `stored` was false, a late false
        // must not replace the true confirmed since.
        if (on === undefined || this.stored() !== before) return;
        this.stored.set(on);
        this.isUnread.set(false);
      }),
    );
  }

  /** Nothing without a fresh answer. */
  private read(): Observable<boolean | undefined> {
    const [id, homeId] = [this.device().id, this.homeId];
    // The two reads take home and device in opposite order. A missing `trackSocketSetting` counts
    // as off, a missing `waterDetectorAppNotify` as unread.
    return this.isWater()
      ? this.cloud
          .getDeviceConfig(id, homeId)
          .pipe(map((it) => (isFresh(it) ? it.body.waterDetectorAppNotify : undefined)))
      : this.cloud
          .getTrackSocketNotification(homeId, id)
          .pipe(map((it) => (isFresh(it) ? !!it.body.trackSocketSetting : undefined)));
  }

  /** The cloud's notices don't show on a phone that forbids them. */
  private askPhone(): void {
    if (!isPhone()) return;
    // Kept from now, so that a late answer about the permission is judged by the visit that asked,
    // and no alert appears once that is closed.
    const { visit } = this;
    this.permissions.checkNotificationPermission(
      () => undefined,
      () =>
        visit.closed ||
        this.toast.showAlertMessage('notices_off', 'notices_off_tip', 'confirm', 'device_setting'),
    );
  }
}
