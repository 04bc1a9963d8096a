import { CdkDrag, CdkDropList } from '@angular/cdk/drag-drop';
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  model,
  output,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { ScreenReading } from '../../service/touch-panel/readings';
import { IconComponent } from '../icon/icon.component';

export interface ScreenTile {
  key: string;
  name: string;
  icon: string;
  /** A class of `app-icon.tile`. */
  tone?: string;
  reading?: ScreenReading;
  isOffline?: boolean;
}

/** A touch panel in the wall, with what its screen will show. With `sortable`, a finger moves the tiles. */
@Component({
  selector: 'app-panel-screen',
  templateUrl: './panel-screen.component.html',
  styleUrl: './panel-screen.component.scss',
  imports: [CdkDrag, CdkDropList, IconComponent, NgTemplateOutlet, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PanelScreenComponent {
  readonly tiles = input.required<readonly ScreenTile[]>();
  readonly places = input.required<number>();
  readonly sortable = input(false, { transform: booleanAttribute });
  /** The key of the tile that was touched last. */
  readonly marked = model('');
  readonly move = output<{ from: number; to: number }>();

  protected readonly shown = computed(() => this.tiles().slice(0, this.places()));
  protected readonly free = computed(() =>
    Array.from({ length: this.places() - this.shown().length }),
  );
}
