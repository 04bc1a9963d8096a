import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** Where a home lies. One that is too long for its line breaks after a dot, and not inside a name. */
@Component({
  selector: 'app-place-name',
  template: `
    @for (part of parts(); track $index) {
      <ng-container>{{ part || ('center.not_set' | translate) }}<wbr /></ng-container>
    }
  `,
  styles: ':host { word-break: keep-all; }',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlaceNameComponent {
  readonly place = input.required<string>();

  protected readonly parts = computed(() => this.place().match(/[^·]+·?/g) ?? ['']);
}
