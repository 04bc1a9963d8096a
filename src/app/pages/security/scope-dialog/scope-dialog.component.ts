import { ChangeDetectionStrategy, Component, DestroyRef, inject, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DEVICES, HomeKnowledge } from '../../../service/home/home-knowledge';
import { WHOLE_HOUSE } from '../../../service/model/security';
import { SecurityService } from '../../../service/security.service';
import { Visit } from '../../../utils/visit';

/** What "Not bound" is marked and picked as. */
export const NOT_BOUND = -1;

/** No read takes longer, unless the phone has slept. */
const READ_MS = 30_000;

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
  private readonly knowledge = inject(HomeKnowledge);
  private readonly security = inject(SecurityService);
  private readonly uiData = inject(UIDataService);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);
  private readonly visit = new Visit();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.visit.unsubscribe());
  }

  /**
   * Where only the whole house can be armed, and nothing is marked, it is picked without a question.
   * @param onPicked isn't called when the user closes the dialog
   */
  async show(onPicked: (rangeId: number) => void, request: ScopeRequest = {}): Promise<void> {
    const { sceneName, active, showUnbind, disarms } = request;
    const askedAt = Date.now();
    const held = () => (disarms ? [] : this.security.getSecurityRangeFromCloud());
    // Else a home whose ranges are unread would be armed whole, with people in bed.
    const isRead =
      disarms ||
      held().length ||
      this.knowledge.holds('security') ||
      (await this.knowledge.ensure(this.visit, 'security'));
    if (!isRead) return;
    const ranges = held();
    // Who wakes the phone later may be at home again.
    const hasSlept = Date.now() - askedAt > READ_MS;
    if (!ranges.length && active === undefined && !hasSlept) return onPicked(WHOLE_HOUSE);
    const devices = this.knowledge.has('security', ...DEVICES) && this.uiData.getRoster();
    const isEmpty = (id: number) => devices && !this.security.isValidRange(id, devices);
    const choices = [
      ...(showUnbind ? [{ value: NOT_BOUND, label: 'security.scope.not_bind' }] : []),
      { value: WHOLE_HOUSE, label: disarms ? 'security.bind_withdraw' : 'security.whole_arming' },
      ...ranges.map(({ rangeId, name }) => ({
        value: rangeId,
        label: name,
        isName: true,
        tag: 'common.customize',
        ...(isEmpty(rangeId) && { note: 'security.scope.empty' }),
      })),
    ];
    const mark = active !== undefined && { value: active };
    const title = sceneName || 'security.scope.range';
    this.sheet().show({ title, isTitleName: !!sceneName, choices, ...mark }, onPicked);
  }
}
