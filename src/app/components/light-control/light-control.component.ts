import { ChangeDetectionStrategy, Component, model, output, signal } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { SliderComponent } from '../slider/slider.component';

type Value = number | null | undefined;

/**
 * A sheet that sets a light's colour temperature, 1 warm to 100 cold, and its brightness in per cent.
 * The page opens it: `<app-light-control #light (confirm)="…" />`, `light.show(40, 80)`.
 */
@Component({
  selector: 'app-light-control',
  templateUrl: './light-control.component.html',
  styleUrl: './light-control.component.scss',
  imports: [BaseDialogComponent, SliderComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LightControlComponent {
  readonly lightTemp = model<Value>();
  readonly lightLevel = model<Value>();
  /** -1 stands for what is not set. */
  readonly confirm = output<{ lightTemp: number; lightLevel: number }>();

  protected readonly visible = signal(false);

  show(temp: Value, level: Value): void {
    this.lightTemp.set(temp);
    this.lightLevel.set(level);
    this.visible.set(true);
  }

  hide(): void {
    this.visible.set(false);
  }

  onConfirm(): void {
    const lightTemp = this.lightTemp() ?? -1;
    const lightLevel = this.lightLevel() ?? -1;
    if (lightTemp >= 0 || lightLevel >= 0) this.confirm.emit({ lightTemp, lightLevel });
    this.hide();
  }
}
