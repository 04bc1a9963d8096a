import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { hasPush } from '../../platform/push';

/** Stands where notifications are promised, and says that none can come. */
@Component({
  selector: 'app-push-note',
  template: `
    @if (!hasPush) {
      <p class="note" role="alert">{{ 'common.no_push' | translate }}</p>
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PushNoteComponent {
  protected readonly hasPush = hasPush();
}
