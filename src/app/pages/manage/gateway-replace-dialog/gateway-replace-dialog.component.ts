import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { HubComponent } from '../../../components/hub/hub.component';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { SetUpStepsComponent } from '../gateway-progress-dialog/set-up-steps.component';
import type { SetUpDialog } from '../gateway/flows/set-up-run';

/** The old gateway's backup on its way to the new one. It shows in the stages of a replacement only. */
@Component({
  selector: 'app-gateway-replace-dialog',
  templateUrl: './gateway-replace-dialog.component.html',
  styleUrl: './gateway-replace-dialog.component.scss',
  imports: [ShareModule, HubComponent, SetUpStepsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GatewayReplaceDialogComponent {
  private readonly texts = inject(TextService);

  readonly stage = input.required<SetUpDialog>();
  /** "2026-03-02" */
  readonly backupDay = input('');

  protected readonly visible = computed(() =>
    ['backup', 'transfer', 'replaced'].includes(this.stage()),
  );
  protected readonly loss = computed(() => {
    // No line ends within the date.
    const day = this.backupDay().replaceAll('-', '\u2011');
    return this.texts.get('gateway.bk_day').replace('#day#', day);
  });
}
