import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import type { TemplateDevice, TemplateFloor } from '../../../service/model/template';

/** The floors with only these devices; no room is dropped. */
export const keepDevices = (
  floors: readonly TemplateFloor[],
  isKept: (device: TemplateDevice) => boolean,
): TemplateFloor[] =>
  floors.map((floor) => ({
    ...floor,
    rooms: floor.rooms.map((room) => ({ ...room, devices: room.devices.filter(isKept) })),
  }));

/** The devices of a template, floor by floor and room by room. */
@Component({
  selector: 'app-room-tiles',
  templateUrl: './room-tiles.component.html',
  styleUrl: './room-tiles.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoomTilesComponent {
  readonly floors = input.required<readonly TemplateFloor[]>();
  /** One icon for all; without it each has that of its type. */
  readonly picture = input('');
  /** Those that haven't joined are marked, and only they can be tapped. */
  readonly showsMissing = input(false);
  readonly pick = output<TemplateDevice>();
}
