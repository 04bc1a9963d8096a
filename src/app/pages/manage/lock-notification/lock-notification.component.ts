/*
 * Shows a switch for each kind of notice about a lock and saves changes in the cloud. All switches
 * read one shared record, which a read fills and a save replaces. Saving first reads the record
 * again, changes the one field and sends the three states together. Reads that were overtaken by a
 * save are dropped.
 */
import { Component, signal } from '@angular/core';
import { type Observable, of, switchMap, tap } from 'rxjs';
import { type Result, isFresh } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/**
 * The order matters: save takes the mapped states apart as door, bell and alert, in this order.
 */
const KINDS = [
  {
    name: 'notification_door_open',
    field: 'notify_open_door_status',
    icon: 'door-closed',
    tone: '',
  },
  {
    name: 'notification_doorbell',
    field: 'notify_door_bell_status',
    icon: 'massage_def',
    tone: 'warm',
  },
  { name: 'notification_alert', field: 'notify_alert_status', icon: 'alert', tone: 'bad' },
] as const;

type Field = (typeof KINDS)[number]['field'];
type Notices = Partial<Record<Field, string>>;

/** The cloud sends what it was never told not to. */
const isOpen = (notices: Notices, field: Field) => (notices[field] || 'open') === 'open';

/** Which notices the cloud sends about a lock. */
@Component({
  selector: 'app-lock-notification',
  templateUrl: './lock-notification.component.html',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LockNotificationComponent extends LockSettingsPage {
  protected override readonly trackedAs = 'lockNotification';
  private readonly notices = signal<Notices>({});
  protected readonly isUnread = signal(false);

  readonly switchList = KINDS.map(({ name, field, icon, tone }) => ({
    name,
    icon,
    tone,
    open: this.cloudSetting<boolean>({
      // After a failed read the state is unknown. Without this check the empty record would show
      // each switch as on.
      known: () => (this.isUnread() ? undefined : isOpen(this.notices(), field)),
      save: (open) => this.save(field, open),
      success: 'change',
    }),
  }));

  protected override onEnter(): void {
    this.isUnread.set(false);
    this.read();
  }

  protected override onReload(): void {
    this.read(true);
  }

  private read(isAgain = false): void {
    // The record is compared by identity: if a save has replaced it in the meantime, this older
    // reply must not undo that. A reload also ignores a reply that isn't fresh, so known switches
    // stay as they are.
    const before = this.notices();
    this.visit.add(
      this.cloud.getLockNotify(this.device().id).subscribe((reply) => {
        if (this.notices() !== before || (isAgain && !isFresh(reply))) return;
        if (reply?.code === 200) this.notices.set(reply.body);
        this.isUnread.set(reply?.code !== 200);
      }),
    );
  }

  /** The cloud takes all three only together, and another phone may have changed one. */
  private save(field: Field, open: boolean): Observable<Result | null> {
    const { id } = this.device();
    return this.cloud.getLockNotify(id).pipe(
      switchMap((read) => {
        // Without a fresh record the other two states would be guesses, so nothing is sent and
        // null reports the failure.
        if (!isFresh(read)) return of(null);
        // With the doorbell closed in the cloud, switching the alert off sends open, closed,
        // closed, provided the door notice is open or not set.
        const notices: Notices = { ...read.body, [field]: open ? 'open' : 'closed' };
        const [door, bell, alert] = KINDS.map((kind) =>
          isOpen(notices, kind.field) ? 'open' : 'closed',
        );
        // If the cloud refuses, the switches show the record just read, which is newer than the
        // one they had.
        return this.cloud
          .setLockNotify(id, door, bell, alert)
          .pipe(tap((reply) => this.notices.set(reply?.code === 200 ? notices : read.body)));
      }),
    );
  }
}
