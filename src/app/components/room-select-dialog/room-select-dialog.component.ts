import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';
import type { Floor } from '../../service/model/home';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';
import { RoomPictureComponent } from '../room-picture/room-picture.component';

export interface RoomChoice {
  floor: Floor;
  room: Floor['rooms'][number];
}

/** A sheet of rooms to choose from: `<room-select-dialog #rooms (roomClick)="move($event)" />`, then `rooms.show(floors)`. */
@Component({
  selector: 'room-select-dialog',
  templateUrl: './room-select-dialog.component.html',
  styleUrl: './room-select-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, RoomPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomSelectDialogComponent {
  /** The id of the room that is marked as the present one. */
  readonly current = input<string>();
  readonly roomClick = output<RoomChoice>();

  protected readonly rooms = signal<readonly Floor[]>([]);
  protected readonly visible = signal(false);

  show(floors: readonly Floor[]): void {
    this.rooms.set(floors);
    this.visible.set(true);
  }

  hide(): void {
    this.visible.set(false);
  }

  protected onCheckRoom(choice: RoomChoice): void {
    this.hide();
    this.roomClick.emit(choice);
  }
}
