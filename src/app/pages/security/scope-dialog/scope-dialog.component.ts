import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { WHOLE_HOUSE } from '../../../service/model/security';
import { SecurityService } from '../../../service/security.service';

/** Asks what to arm: the whole house, or one of the home's ranges. */
@Component({
  selector: 'scope-dialog',
  template: '<app-choice-sheet />',
  imports: [ChoiceSheetComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScopeDialogComponent {
  private readonly security = inject(SecurityService);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  /** @param onPicked isn't called when the user closes the dialog */
  show(onPicked: (rangeId: number) => void): void {
    const ranges = this.security
      .getSecurityRangeFromCloud()
      .map(({ rangeId, name }) => ({ value: rangeId, label: name, tag: 'common.customize' }));
    const choices = [{ value: WHOLE_HOUSE, label: 'security.whole_arming' }, ...ranges];
    this.sheet().show({ title: 'security.scope.range', choices }, onPicked);
  }
}
