/*
 * Lets the user choose the days on which the current scene's timer repeats and puts them into its
 * first condition. The days are read from `IntelligentService` once, when the page is made, so the
 * scene must be set before the page opens. Until the user confirms, the choice stays in `days`.
 */
import { Component, signal } from '@angular/core';
import { WeekdayChoiceComponent } from '../../../components/weekday-choice/weekday-choice.component';
import { daysOf, repeatOf } from '../../../service/intelligent/device-timer';
import { ShareModule } from '../../share/share.module';
import { EditorPage } from '../editor-page';

/** The days of a device's timer, or of one that arms the home: those of the current scene's first trigger. */
@Component({
  selector: 'app-panel-repeat',
  template: `
    <vob-nav-bar [title]="'panel_timer.repeat' | translate" (iconClick)="onBack()">
      <button type="button" class="link" (click)="onSave()">{{ 'confirm' | translate }}</button>
    </vob-nav-bar>
    <ion-content class="page">
      <section class="group">
        <app-weekday-choice
          mayBeOnce
          onceRow
          [attr.aria-label]="'panel_timer.repeat' | translate"
          [(days)]="days"
        />
      </section>
    </ion-content>
  `,
  imports: [ShareModule, WeekdayChoiceComponent],
})
export class PanelRepeatComponent extends EditorPage {
  protected readonly days = signal(daysOf(this.intelligent.getCurrentScene()));

  protected onSave(): void {
    const [first, ...others] = this.intelligent.getCurrentScene().conditions;
    // The payload is built anew: of the old one only the time survives, and it is undefined if
    // there was no condition. Further conditions are kept as they are.
    const payload = { ...repeatOf(this.days()), time: first?.payload?.time };
    const conditions = [{ ...first, type: 'timer', payload }, ...others];
    this.finish(
      () => this.intelligent.changeCurrentScene({ conditions }),
      () => this.onBack(),
    );
  }
}
