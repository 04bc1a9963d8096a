import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { WHOLE_HOUSE } from '../../../service/model/security';
import { SecurityService } from '../../../service/security.service';

/** What "Not bound" is marked and picked as. */
export const NOT_BOUND = -1;

interface ScopeRequest {
  /** The scene that it is for. */
  sceneName?: string;
  /** The range that is marked; without it the rows have no marks. */
  active?: number;
  showUnbind?: boolean;
  /** The only choice is to disarm, which is picked as the whole house. */
  disarms?: boolean;
}

/** Asks what to arm: the whole house, or one of the home's ranges. */
@Component({
  selector: 'scope-dialog',
  template: '<app-choice-sheet />',
  imports: [ChoiceSheetComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScopeDialogComponent {
  private readonly security = inject(SecurityService);
  private readonly uiData = inject(UIDataService);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  /** @param onPicked isn't called when the user closes the dialog */
  show(onPicked: (rangeId: number) => void, request: ScopeRequest = {}): void {
    const { sceneName, active, showUnbind, disarms } = request;
    const ranges = disarms ? [] : this.security.getSecurityRangeFromCloud();
    const devices = this.uiData.getRoster();
    const choices = [
      ...(showUnbind ? [{ value: NOT_BOUND, label: 'security.scope.not_bind' }] : []),
      { value: WHOLE_HOUSE, label: disarms ? 'security.bind_withdraw' : 'security.whole_arming' },
      ...ranges.map(({ rangeId, name }) => ({
        value: rangeId,
        label: name,
        isName: true,
        tag: 'common.customize',
        ...(!this.security.isValidRange(rangeId, devices) && { note: 'security.scope.empty' }),
      })),
    ];
    const mark = active !== undefined && { value: active };
    const title = sceneName || 'security.scope.range';
    this.sheet().show({ title, isTitleName: !!sceneName, choices, ...mark }, onPicked);
  }
}
