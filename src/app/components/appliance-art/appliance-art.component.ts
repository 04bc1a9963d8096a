import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What an infrared remote of this type works, drawn as wide as its host. */
@Component({
  selector: 'app-appliance-art',
  templateUrl: './appliance-art.component.html',
  styles: ':host, svg { display: block; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ApplianceArtComponent {
  readonly type = input.required<string>();
}
