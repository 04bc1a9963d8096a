/*
 * Picks which picture name goes to `app-icon` for a device, from its type and an optional chosen
 * icon.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { hasTrait } from '../../service/device/device-types';
import { IconComponent } from '../icon/icon.component';

/** A device's picture: the one that the user chose, else its type's. */
@Component({
  selector: 'app-equipment-icon',
  template: '<app-icon [picture]="picture()" [size]="size()" />',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EquipmentIconComponent {
  readonly type = input.required<string>();
  readonly icon = input<string | null>();
  readonly size = input(60);
  /**
   * A type with the `typeIcon` trait ignores the chosen icon. For others, null, undefined and an
   * empty string all fall back to the type.
   */
  protected readonly picture = computed(() =>
    hasTrait(this.type(), 'typeIcon') ? this.type() : this.icon() || this.type(),
  );
}
