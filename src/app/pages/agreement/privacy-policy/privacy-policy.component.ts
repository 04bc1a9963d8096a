/*
 * Shows the privacy policy from a compact list of item ids, which `sectionsOf` turns into numbered
 * sections; going back pops the page.
 */
import { Component, inject } from '@angular/core';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';
import { LegalSectionsComponent, sectionsOf } from '../legal-sections.component';

@Component({
  selector: 'app-privacy-policy',
  templateUrl: './privacy-policy.component.html',
  styles: `
    h1 {
      margin-top: var(--space-4);
    }
    .date {
      margin: var(--space-1) 0 var(--space-4);
      color: var(--ink-soft);
      font: var(--text-small);
    }
  `,
  imports: [ShareModule, LegalSectionsComponent],
})
export class PrivacyPolicyComponent {
  private readonly navigator = inject(NavigatorService);

  /**
   * A section's number is its position here, so a line put in between renumbers the text keys of
   * those after it. In the first line, `3#1` stands for `text1_3#1` and is shown as a line.
   */
  readonly privacyPolicy = sectionsOf(
    '1 1_1 1_2 2 2-1 2-2 2-3 2-4 3 3#1 3#2 3#3 4 5',
    '1 1#1 1#2 1#3 1#4 1#5 2',
    '1 2 2#1 2#2 2#3 2#4 2#5 2#6 3 3#1 3#2 3#3 3#4 3#5 3#6 4',
    '1 1#1 1#2 1#3',
    '1',
    '1 2 3 4 5 6 7 8',
    '1',
    '1 2 2#1 2#2 2#3 2#4 2#5 2#6',
    '1 2',
    '1',
    '1',
    '1 2',
  );

  onBack(): void {
    this.navigator.pop();
  }
}
