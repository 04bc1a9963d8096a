/*
 * Lets the user tick the devices that a gateway is to serve, listed by room. The ticks live in
 * `chosen`, apart from the rooms, and reach the parent only through `confirmed`. A room is ticked
 * or cleared as a whole by passing its `ids` to the same `toggle` that takes single devices.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { isCombinedThermostat } from '../../../service/engmode/template-devices';
import type { TemplateDevice } from '../../../service/model/template';
import { groupsByFrame } from '../../../utils/frame-by-frame';
import { type Room, roomTitle } from '../wizard/rooms';
import { isOffered } from './assignment';

const PER_FRAME = 24;

/** What the sheet holds in which a gateway's devices are ticked. */
@Component({
  selector: 'app-gateway-devices',
  templateUrl: './gateway-devices.component.html',
  styleUrl: './gateway-devices.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GatewayDevicesComponent {
  readonly gateway = input.required<TemplateDevice>();
  readonly rooms = input.required<readonly Room[]>();
  /** With the ids of the ticked devices. */
  readonly confirmed = output<ReadonlySet<string>>();
  readonly cancelled = output();

  /**
   * Starts from the gateway's own list and can be changed by ticking. When the `gateway` input
   * changes it starts anew, and unconfirmed ticks are lost.
   */
  protected readonly chosen = linkedSignal<ReadonlySet<string>>(
    () => new Set(this.gateway().devIdList),
  );
  private readonly offered = computed(() =>
    this.rooms().map((room) => {
      const entries = room.devices.filter((device) => isOffered(device, this.gateway().id));
      return { id: room.id, title: roomTitle(room), ids: entries.map(({ id }) => id), entries };
    }),
  );
  protected readonly drawn = groupsByFrame(this.offered, PER_FRAME);

  /** As they were given in the step before. */
  protected namesOf({ name, realType, iconDevice }: TemplateDevice): string {
    if (isCombinedThermostat(realType)) return name;
    // Channels "Left" and "Right" give "Left · Right". A device without channels falls back to its
    // own name.
    return iconDevice.map((channel) => channel.name).join(' · ') || name;
  }

  protected hasAll(ids: readonly string[]): boolean {
    // True for an empty list, so a room with nothing on offer counts as ticked.
    return ids.every((id) => this.chosen().has(id));
  }

  protected toggle(ids: readonly string[]): void {
    const others = [...this.chosen()].filter((id) => !ids.includes(id));
    // With only a ticked, toggling a and b ticks both, and toggling them again clears both. The
    // set is a new one, since a signal ignores a change made inside the same object.
    this.chosen.set(new Set(this.hasAll(ids) ? others : [...others, ...ids]));
  }
}
