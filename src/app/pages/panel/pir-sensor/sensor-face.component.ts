import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';

const FACES: Readonly<Partial<Record<string, 'lens' | 'vents'>>> = {
  PIRSensor: 'lens',
  InfraredCurtainDetector: 'lens',
  SmokeDetector: 'vents',
  CombustibleGasDetector: 'vents',
};

/** The cells of a motion sensor's lens, row by row; the round face cuts them. */
const LENS = Array.from({ length: 81 }, (_, cell) => {
  const row = Math.floor(cell / 9) - 4;
  const column = (cell % 9) - 4 + (Math.abs(row) % 2) / 2;
  return `M${column * 18 - 9} ${row * 15.6 - 5.2}v10.4l9 5.2l9 -5.2`;
}).join('');

/** A sensor as it hangs in the room, and the rings of what it watches. Those without a drawing wear their icon. */
@Component({
  selector: 'app-sensor-face',
  template: `
    <svg viewBox="-104 -104 208 208" aria-hidden="true">
      <circle class="watch" r="104" />
      <circle class="watch" r="90" />
      <circle class="case" r="76" />
      @if (face() === 'vents') {
        <circle class="vents" r="57" />
        <circle class="face" r="36" />
        <circle class="watch" r="20" fill="currentColor" />
        <circle r="10" fill="currentColor" />
      } @else {
        <circle class="face" r="57" />
        @if (face() === 'lens') {
          <path class="lens" [attr.d]="LENS" />
        }
      }
    </svg>
    @if (type() && !face()) {
      <app-icon [picture]="type()" [size]="64" />
    }
  `,
  styleUrl: './sensor-face.component.scss',
  host: { '[class.tripped]': 'tripped()', '[class.offline]': 'offline() && !tripped()' },
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SensorFaceComponent {
  readonly type = input.required<string>();
  readonly tripped = input(false);
  readonly offline = input(false);

  protected readonly LENS = LENS;
  protected readonly face = computed(() => FACES[this.type()]);
}
