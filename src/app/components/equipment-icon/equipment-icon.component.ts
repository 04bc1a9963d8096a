import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IconComponent } from '../icon/icon.component';

/** These types always show their own picture. */
const stdTypes = [
  'IRControl',
  'TouchPanelGateway',
  'SwitchGateway',
  'VeltaAirCondition',
  'VeltaFloorHeating',
  'VeltaFreshAir',
];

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
  protected readonly picture = computed(() =>
    stdTypes.includes(this.type()) ? this.type() : this.icon() || this.type(),
  );
}
