import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import type { SecurityScreen } from '../security-screen';

/** Says when a page couldn't read what it shows, or has no road to the home, and offers to ask again. */
@Component({
  selector: 'app-read-failure',
  template: `
    @if (trouble(); as words) {
      <p class="caution" role="status">
        <app-icon name="alert" [size]="22" />
        <span>{{ words | translate }}</span>
        <button type="button" class="link" (click)="askAgain()">
          {{ 'security.alarm_light.retry' | translate }}
        </button>
      </p>
    }
  `,
  styleUrl: './_caution.scss',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReadFailureComponent {
  readonly page = input.required<SecurityScreen>();

  protected readonly trouble = computed(
    () => this.page().guard.trouble() || (this.page().reading() === 'failed' && 'errors.1109'),
  );

  protected askAgain(): void {
    this.page().guard.ask();
    this.page().load();
  }
}
