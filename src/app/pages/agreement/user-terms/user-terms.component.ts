/*
 * Shows the user terms from a compact list of item ids, lets the user open the data protection
 * page of the current environment, and pops itself on going back.
 */
import { Component, inject } from '@angular/core';
import { environment } from '../../../../environments/environment';
import { openPublicPage } from '../../../platform/browser';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';
import { LegalSectionsComponent, sectionsOf } from '../legal-sections.component';

@Component({
  selector: 'app-user-terms',
  templateUrl: './user-terms.component.html',
  styles: `
    h1 {
      margin-top: var(--space-4);
    }
    button {
      min-height: 0;
      margin-inline-end: 0.25em;
      text-decoration: underline;
    }
  `,
  imports: [ShareModule, LegalSectionsComponent],
})
export class UserTermsComponent {
  private readonly navigator = inject(NavigatorService);

  /**
   * The position gives the section's number. The eleventh is empty on purpose: it has a heading
   * but no items, so what is placed inside `app-legal-sections` is shown under it.
   */
  readonly userTerm = sectionsOf(
    '1 2',
    '1 2',
    '1',
    '1 2 3 4',
    '1 2 3',
    '1 1_1 1_2 1_3 1_4 1_5 2',
    '1',
    '1 2',
    '1 2 3',
    '1 2 2_1 2_2 2_3 3 4 5',
    '',
    '1 2 3',
  );

  onBack(): void {
    this.navigator.pop();
  }

  onOpenPage(): void {
    openPublicPage(environment.dataProtectionUrl);
  }
}
