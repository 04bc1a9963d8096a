import { ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** Tells which candidate is being tried, steps to its neighbours, and asks whether it is the right one. */
@Component({
  selector: 'infrared-scheme-card',
  templateUrl: './infrared-scheme-card.component.html',
  styleUrl: './infrared-scheme-card.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InfraredSchemeCardComponent {
  readonly controllerList = input<readonly unknown[]>([]);
  /** From 1. */
  readonly currentIdx = model(1);
  readonly confirmUseClick = output();
}
