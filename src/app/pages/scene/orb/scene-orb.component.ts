import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import type { Tone } from '../../../service/intelligent/device-states';

/** A thing as it will be, in a disc of the width `--size`: its picture, or what is placed inside. */
@Component({
  selector: 'app-scene-orb',
  template: `
    @if (picture()) {
      <app-icon [picture]="picture()" [size]="size()" />
    }
    <ng-content />
  `,
  styleUrl: './scene-orb.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': 'tone()' },
})
export class SceneOrbComponent {
  readonly picture = input('');
  readonly tone = input<Tone>('');
  /** Of the picture. */
  readonly size = input(72);
}
