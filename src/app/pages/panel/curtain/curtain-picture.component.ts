import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** The folds of one half of the closed cloth: where each begins, and how wide it is. */
const FOLDS = [
  [12, 34],
  [46, 27],
  [73, 35],
  [108, 29],
  [137, 32],
  [169, 26],
].map(([x, width]) => ({
  ring: `M${x + width / 2} 26v12`,
  cloth: `M${x} 34h${width + 0.5}V440q${-width / 2} 11 ${-width - 0.5} 0z`,
  shade: `M${x + width * 0.7} 34h${width * 0.3}V440q${-width * 0.14} 3.4 ${-width * 0.36} 4.6z`,
  sheen: `M${x + width * 0.14} 34h${width * 0.26}V444h${-width * 0.26}z`,
}));

/** A window with its curtains, and the light that falls through them. The floor runs on under the rest of the page. */
@Component({
  selector: 'app-curtain-picture',
  templateUrl: './curtain-picture.component.html',
  styleUrl: './curtain-picture.component.scss',
  host: {
    '[style.--open]': 'opening() / 100',
    '[class]': '{ pulled: isPulled(), rests: rests() }',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CurtainPictureComponent {
  /** In per cent. */
  readonly opening = input.required<number>();
  /** A finger moves the cloth, which then doesn't take a motor's time. */
  readonly isPulled = input(false);
  readonly rests = input(false);

  protected readonly folds = FOLDS;
}
