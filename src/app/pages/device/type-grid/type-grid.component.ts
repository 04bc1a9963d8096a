/*
 * Draws a button for each tile handed in and emits the very object that was tapped, so a parent
 * gets back whatever further fields its tiles carry. tilesOf makes plain tiles from type names.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import type { TextService } from '../../../service/text.service';

export const tilesOf = (types: readonly string[], texts: TextService) =>
  types.map((type) => ({ type, name: texts.get(`device_type.${type}`) }));

/** Pictures of types or models, with their names, to pick one. */
@Component({
  selector: 'app-type-grid',
  template: `
    @for (tile of tiles(); track tile.name + tile.type) {
      <button type="button" [attr.aria-label]="tile.name" (click)="pick.emit(tile)">
        <app-device-picture [type]="tile.type" />
        {{ breakable(tile.name) }}
      </button>
    }
  `,
  styleUrl: './type-grid.component.scss',
  imports: [DevicePictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TypeGridComponent<Tile extends { type: string; name: string }> {
  /**
   * Tiles may share a type, but name and type together must be unique, as they form the track key.
   */
  readonly tiles = input.required<readonly Tile[]>();
  readonly pick = output<Tile>();

  /** Some names are one long word: "Thermostat(Floor Heating)", "K251H/K251P", "TouchPanelGateway". */
  protected breakable(name: string): string {
    // $& puts the match back behind a zero-width space, where the line may wrap: "K251H/K251P" can
    // break before "K251P", which alone stands at the end.
    return name.replace(/\(|Gateway|K\d+\w$/g, '\u200b$&');
  }
}
