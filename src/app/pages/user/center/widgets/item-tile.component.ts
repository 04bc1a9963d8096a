/*
 * Draws one widget item as a tile with an icon and a colour. Whether the item has a type decides
 * both: with one it is treated as a device, without one as a scene, whose icon alone gives picture
 * and tone.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { EquipmentIconComponent } from '../../../../components/equipment-icon/equipment-icon.component';
import { IconComponent } from '../../../../components/icon/icon.component';
import type { Equipment } from '../../../../service/model/device';
import type { WidgetItem } from '../../../../service/model/widgets';
import { toneOf } from '../../../home/equip-card/card-face';
import { sceneTone } from '../../../scene/scene-tone';

/** The picture of a widget's key: a device's, or, for an item without a type, a scene's. */
@Component({
  selector: 'app-item-tile',
  template: `
    @if (item().type; as type) {
      <app-equipment-icon [type]="type" [icon]="item().icon" [size]="size()" />
    } @else {
      <app-icon [picture]="item().icon" [size]="size()" />
    }
  `,
  host: { class: 'tile', '[class]': 'tone()' },
  styles: 'app-equipment-icon { display: flex; }',
  imports: [EquipmentIconComponent, IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ItemTileComponent {
  readonly item = input.required<WidgetItem>();
  /**
   * The size is handed on to whichever icon is drawn.
   */
  readonly size = input(26);

  /**
   * Follows the same test as the template, so picture and colour cannot disagree about what the
   * item is.
   */
  protected readonly tone = computed(() => {
    const item = this.item();
    return item.type ? toneOf(item as Equipment) : sceneTone(item.icon);
  });
}
