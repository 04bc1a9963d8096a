import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../../service/custom-toast.service';
import type { Visit } from '../../utils/visit';

export interface Leaving {
  isChanged: boolean;
  save(): unknown;
  go(): void;
}

/**
 * The way out of every editor: what isn't saved is asked for. `onBack` of a page is then
 * `this.unsaved.leave(this.visit, { isChanged: …, save: () => this.onSave(), go: () => super.onBack() })`.
 */
@Injectable({ providedIn: 'root' })
export class UnsavedWork {
  private readonly toast = inject(CustomToastService);

  leave(visit: Visit, { isChanged, save, go }: Leaving): void {
    if (!isChanged) return go();
    this.toast.showAlertDialog(
      'alert.unsave_change',
      '',
      { text: 'alert.confirm', handler: () => void (visit.closed || save()) },
      { text: 'alert.cancel', handler: () => void (visit.closed || go()) },
    );
  }
}
