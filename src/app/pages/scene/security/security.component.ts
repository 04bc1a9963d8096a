/*
 * Sets what a scene step does to the home's arming: arm a range or disarm. Either choice ends in
 * `updateScene`, which puts the new payload into the action being edited and finishes the page.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DEVICES } from '../../../service/home/home-knowledge';
import type { StepPayload } from '../../../service/model/scene';
import { WHOLE_HOUSE } from '../../../service/model/security';
import { SecurityService } from '../../../service/security.service';
import { ScopeDialogComponent } from '../../security/scope-dialog/scope-dialog.component';
import { ShareModule } from '../../share/share.module';
import { EditorPage } from '../editor-page';

/** The choice of what a manual scene does to the home's arming. */
@Component({
  selector: 'app-security',
  templateUrl: './security.component.html',
  styleUrl: '../_step-page.scss',
  imports: [ShareModule, ScopeDialogComponent],
})
export class SecurityComponent extends EditorPage {
  private readonly security = inject(SecurityService);
  private readonly uiData = inject(UIDataService);
  private readonly scopeDialog = viewChild.required(ScopeDialogComponent);

  /**
   * Counts as true while the devices aren't known yet, so a lack of sensors is reported only once
   * it is certain.
   */
  protected readonly hasSensorDevice = computed(
    () =>
      !this.uiData.isKnown(...DEVICES) ||
      this.security.isValidRange(WHOLE_HOUSE, this.uiData.getRoster()),
  );

  protected onSetSecurity(): void {
    if (this.uiData.keeper() === 'template') {
      // A template gets the whole house without asking, and no range text.
      return this.updateScene({ enable: 1, rangeID: WHOLE_HOUSE });
    }
    void this.scopeDialog().show((rangeID) =>
      this.updateScene({ enable: 1, rangeID, rangeText: this.security.getRangeText(rangeID) }),
    );
  }

  protected onCloseSecurity(): void {
    // Disarming carries no range: an earlier one is dropped with the old payload.
    this.updateScene({ enable: 0 });
  }

  private updateScene(payload: StepPayload): void {
    // Replaces the payload as a whole and keeps the action's other fields.
    this.finish(() => this.putAction({ ...this.intelligent.getAction(), payload }));
  }
}
