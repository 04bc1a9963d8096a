import { Injectable, signal } from '@angular/core';
import {
  Picker,
  type PickerItem,
  type PickerRequest,
  type PickerResult,
} from './select-dialog.service';

export interface GridSelectDialogItem<T = unknown> extends PickerItem<T> {
  /** A picture's name, as `app-icon` takes it. */
  icon?: string;
  /** The class that colours its tile in a sheet. */
  tone?: string;
}

export interface GridSelectDialogRequest<T = unknown> extends PickerRequest<
  GridSelectDialogItem<T>
> {
  columns?: number;
  position?: 'middle' | 'bottom';
  /** What the dialog says when there is nothing to choose from. */
  empty?: string;
}

/**
 * Asks for one choice out of a grid of pictures; one tap picks. Each page provides its own instance,
 * and holds one `<app-grid-select-dialog />`, which draws it.
 */
@Injectable()
export class GridSelectDialogService extends Picker<GridSelectDialogItem> {
  /** Tiles in a row: 2, 3 or 4. */
  readonly columns = signal(3);
  readonly position = signal<'middle' | 'bottom'>('middle');
  readonly empty = signal('');

  open<T>(request: GridSelectDialogRequest<T>): Promise<PickerResult<T>> {
    const answer = this.request(request, () => {
      this.columns.set(request.columns || 3);
      this.position.set(request.position ?? 'middle');
      this.empty.set(request.empty ?? '');
    });
    return answer as Promise<PickerResult<T>>;
  }
}
