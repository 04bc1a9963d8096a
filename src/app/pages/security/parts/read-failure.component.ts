import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import type { SecurityScreen } from '../security-screen';

/** Says when a page couldn't read what it shows, and offers to ask again. */
@Component({
  selector: 'read-failure',
  template: `
    @if (page().reading() === 'failed') {
      <p class="caution" role="status">
        <app-icon name="alert" [size]="22" />
        <span>{{ 'errors.1109' | translate }}</span>
        <button type="button" class="link" (click)="page().load()">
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
}
