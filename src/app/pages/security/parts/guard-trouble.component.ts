/*
 * Draws one line of trouble for the security page it is given, and asks again on a tap. It keeps
 * no state of its own: the words follow the page's guard and reading signals.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ReadFailureComponent } from '../../../components/read-failure/read-failure.component';
import type { SecurityScreen } from '../security-screen';

/** Says when a page couldn't read what it shows, or has no road to the home. */
@Component({
  selector: 'app-guard-trouble',
  template: `
    @if (trouble(); as words) {
      <app-read-failure look="line" [text]="words" (again)="askAgain()" />
    }
  `,
  imports: [ReadFailureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GuardTroubleComponent {
  readonly page = input.required<SecurityScreen>();

  /**
   * The guard's own trouble goes before a failed read. With neither, the value is falsy and the
   * template draws nothing.
   */
  protected readonly trouble = computed(
    () => this.page().guard.trouble() || (this.page().reading() === 'failed' && 'errors.1109'),
  );

  protected askAgain(): void {
    this.page().guard.ask();
    this.page().load();
  }
}
