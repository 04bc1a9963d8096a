import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { IconComponent, type IconName } from '../icon/icon.component';

/**
 * Says that something couldn't be read, and offers to ask again: `<app-read-failure (again)="load()" />`
 * in place of what a page shows, as a "note" under it, or as a "line" over it.
 */
@Component({
  selector: 'app-read-failure',
  templateUrl: './read-failure.component.html',
  styleUrl: '../../../theme/_caution.scss',
  styles: ':host { display: contents; }',
  imports: [IconComponent, NgTemplateOutlet, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReadFailureComponent {
  readonly look = input<'page' | 'note' | 'line'>('page');
  readonly text = input('errors.1109');
  readonly icon = input<IconName>('alert');

  readonly again = output();
}
