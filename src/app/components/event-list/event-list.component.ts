import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { IconComponent, type IconName } from '../icon/icon.component';
import { SpinnerComponent } from '../spinner/spinner.component';

export interface ListedEvent {
  /** Whom it is about; stands before the text. */
  subject?: string;
  /** A key of the text tables, or a plain text. */
  text: string;
  /** A second line, shown as it is. */
  detail?: string;
  /** Stands before the words; the time then stands at their end. */
  icon?: IconName;
  /** Day and time, with a blank between them. */
  date: string;
  /** How often it happened in a row. */
  number?: number;
  isBad?: boolean;
}

export type ListState = 'loading' | 'answered' | 'failed';

/**
 * What a device has noticed, newest first:
 * `<app-event-list label="…" [events]="rows()" [state]="state()" (again)="load()" />`
 */
@Component({
  selector: 'app-event-list',
  templateUrl: './event-list.component.html',
  styleUrl: './event-list.component.scss',
  imports: [IconComponent, SpinnerComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventListComponent {
  readonly label = input('');
  readonly events = input.required<readonly ListedEvent[]>();
  readonly state = input.required<ListState>();
  /** A list of more rows than this says where it ends. */
  readonly endAfter = input(0);

  /** The list couldn't be read, and the user wants it asked for once more. */
  readonly again = output();
}
