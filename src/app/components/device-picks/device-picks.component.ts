import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { RoomGroup } from '../../service/home/room-groups';
import type { Equipment } from '../../service/model/device';
import { groupsByFrame } from '../../utils/frame-by-frame';
import { IconComponent } from '../icon/icon.component';

/** More than fill a phone, and few enough for one frame. */
const PER_FRAME = 24;

export interface DevicePick {
  room: RoomGroup<Equipment>;
  entry: Equipment;
}

/**
 * Devices or channels to choose from, room by room: `<app-device-picks [rooms]="rooms" (pick)="…" />`.
 * A long list is drawn bit by bit.
 */
@Component({
  selector: 'app-device-picks',
  template: `
    @for (room of drawn(); track room.id) {
      <section>
        <h2>{{ room.title }}</h2>
        @for (entry of room.entries; track $index) {
          <button type="button" (click)="pick.emit({ room, entry })">
            <app-icon class="tile" [picture]="entry.icon || entry.type" />
            <app-icon name="forward" />
            <span>{{ entry.name }}</span>
          </button>
        }
      </section>
    }
  `,
  styleUrl: './device-picks.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DevicePicksComponent {
  readonly rooms = input.required<readonly RoomGroup<Equipment>[]>();
  readonly pick = output<DevicePick>();

  protected readonly drawn = groupsByFrame(this.rooms, PER_FRAME);
}
