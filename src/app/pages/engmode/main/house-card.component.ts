import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** Left, top, width and height of the door and the windows, in the order in which they light up. */
const PANES = [
  [58, 106, 16, 30],
  [38, 106, 13, 15],
  [81, 106, 13, 15],
  [42, 76, 16, 16],
  [74, 76, 16, 16],
] as const;

/** A house that isn't finished: the further it has come, the more of its windows are lit. */
@Component({
  selector: 'app-house-card',
  template: `
    <button type="button" class="open" (click)="open.emit()">
      <svg viewBox="0 0 132 136" preserveAspectRatio="xMidYMax meet" aria-hidden="true">
        <path class="wall" d="M30 62H102V136H30Z" />
        <path d="M66 28Q68 28 70 30L110 62Q112 66 108 66H24Q20 66 22 62L62 30Q64 28 66 28Z" />
        @for (pane of panes; track $index) {
          <rect
            rx="1.5"
            [class.lit]="$index < lit()"
            [attr.x]="pane[0]"
            [attr.y]="pane[1]"
            [attr.width]="pane[2]"
            [attr.height]="pane[3]"
          />
        }
      </svg>
      <b>
        <span>{{ over() }} - </span>{{ name() }}
      </b>
    </button>
    <button type="button" class="delete" (click)="delete.emit()">
      <app-icon name="delete" /><span class="sr-only">{{ 'delete' | translate }} {{ name() }}</span>
    </button>
  `,
  styleUrl: './house-card.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HouseCardComponent {
  /** Stands small over the name. */
  readonly over = input.required<string>();
  readonly name = input.required<string>();
  readonly lit = input(0);
  readonly open = output();
  readonly delete = output();

  protected readonly panes = PANES;
}
