import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { CustomToastService } from '../../service/custom-toast.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import type { Floor } from '../../service/model/home';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { within } from '../../service/writes/settle';
import { Visit } from '../../utils/visit';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';
import { RoomPictureComponent } from '../room-picture/room-picture.component';

export interface RoomChoice {
  floor: Floor;
  room: Floor['rooms'][number];
}

/** Nobody waits longer for rooms that are mostly the same. */
const READ_MS = 3000;
/** An ordinary answer is there by then: a waiting notice would only flicker, and hide what was just said. */
const QUIET_MS = 400;

/**
 * A sheet of rooms to choose from: `<room-select-dialog #rooms (roomClick)="move($event)" />`, then
 * `rooms.show(() => home.getConstructedRooms())`.
 */
@Component({
  selector: 'room-select-dialog',
  templateUrl: './room-select-dialog.component.html',
  styleUrl: './room-select-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, RoomPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomSelectDialogComponent {
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** The id of the room that is marked as the present one. */
  readonly current = input<string>();
  readonly roomClick = output<RoomChoice>();

  protected readonly rooms = signal<readonly Floor[]>([]);
  protected readonly visible = signal(false);
  private reading?: Visit;

  /** Another phone may have made a room. It is read before, as nothing may move under the finger later. */
  async show(held: () => readonly Floor[]): Promise<void> {
    // A second tap.
    if (this.reading?.closed === false) return;
    const { here } = this.navigator;
    if (this.uiData.isNormalMode()) {
      const reading = (this.reading = new Visit());
      here.add(reading);
      reading.after(QUIET_MS, () => this.toast.waitDuring(reading, { canLeave: true }));
      await within(this.knowledge.renew('rooms'), READ_MS);
      reading.unsubscribe();
    }
    if (here.closed) return;
    const floors = held();
    this.rooms.set(floors);
    if (floors.length) this.visible.set(true);
    else if (this.uiData.isKnown('rooms')) this.toast.showModuleErrorToast('scan', 'no_room');
    else this.toast.showErrorToast('network_error');
  }

  hide(): void {
    this.visible.set(false);
  }

  protected onCheckRoom(choice: RoomChoice): void {
    this.hide();
    this.roomClick.emit(choice);
  }
}
