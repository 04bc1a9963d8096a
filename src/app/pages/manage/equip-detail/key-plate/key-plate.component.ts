import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IconComponent } from '../../../../components/icon/icon.component';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { KeyBindings } from '../key-bindings';

/** What each key of an auxiliary or free-location switch does. A bound one is marked first, and then freed. */
@Component({
  selector: 'app-key-plate',
  templateUrl: './key-plate.component.html',
  styleUrl: './key-plate.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '(click)': '$event.stopPropagation()',
    '(document:click)': 'bindings.auxiliaryDelete.set(false)',
  },
})
export class KeyPlateComponent {
  protected readonly bindings = inject(KeyBindings);
}
