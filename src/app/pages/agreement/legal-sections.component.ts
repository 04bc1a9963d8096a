import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';

export interface LegalSection {
  /** Its number: the heading is "title<number>". */
  title: string;
  /** The items: "text<number>_<item>". */
  text: string[];
}

/** One line for each section, from the first on, with the ids of its items. */
export const sectionsOf = (...items: string[]): LegalSection[] =>
  items.map((ids, index) => ({ title: `${index + 1}`, text: ids.split(' ').filter(Boolean) }));

/** How an item's id says that it is to be shown; any other item is a paragraph. */
const FORMS = [
  ['_', 'indented'],
  ['-', 'indented line'],
  ['#', 'line'],
] as const;

/** The sections of a legal text. What is placed inside takes the place of missing items. */
@Component({
  selector: 'app-legal-sections',
  template: `
    @for (section of sections(); track section.title) {
      <h2>{{ table() + '.title' + section.title | translate }}</h2>
      @for (item of section.text; track item) {
        <p [class]="formOf(item)">
          {{ table() + '.text' + section.title + '_' + item | translate }}
        </p>
      } @empty {
        <p><ng-content /></p>
      }
    }
  `,
  styles: `
    h2 {
      margin: var(--space-8) 0 var(--space-2);
      font: var(--text-strong);
      font-size: calc(17 * var(--pt));
    }
    p {
      margin-top: var(--space-3);
      line-height: calc(25 * var(--pt));
    }
    .line {
      margin-top: var(--space-1);
    }
    .indented {
      padding-inline-start: var(--space-5);
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LegalSectionsComponent {
  /** The table of the texts. */
  readonly table = input.required<string>();
  readonly sections = input.required<LegalSection[]>();

  protected formOf(item: string): string {
    return FORMS.find(([mark]) => item.includes(mark))?.[1] ?? '';
  }
}
