import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  input,
  signal,
} from '@angular/core';
import { BaseDialogComponent } from '../../../components/base-dialog/base-dialog.component';
import { SliderComponent } from '../../../components/slider/slider.component';

/** So long after the finger has gone, a level counts as chosen. */
const REST_MS = 500;

/** Asks how far a curtain is to open. It has no button: it closes once the slider has been moved. */
@Component({
  selector: 'app-scene-level-dialog',
  templateUrl: './level-dialog.component.html',
  styleUrl: './level-dialog.component.scss',
  imports: [BaseDialogComponent, SliderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LevelDialogComponent {
  /** How long it stays open after a choice, for a correction. */
  readonly lingerMs = input(0);

  protected readonly visible = signal(false);
  protected readonly title = signal('');
  protected readonly level = signal(0);
  private chosen = 0;
  private onPicked?: (level: string) => void;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stopWaiting());
  }

  /** @param onPicked hears only of another level than the one before */
  show(title: string, level: number, onPicked: (level: string) => void): void {
    this.title.set(title);
    this.level.set((this.chosen = level));
    this.onPicked = onPicked;
    this.visible.set(true);
  }

  hide(): void {
    this.stopWaiting();
    this.visible.set(false);
  }

  protected onMove(level: number): void {
    this.stopWaiting();
    this.level.set(level);
  }

  protected onSettle(level: number): void {
    this.stopWaiting();
    this.timer = setTimeout(() => {
      this.timer = setTimeout(() => this.hide(), this.lingerMs());
      if (level !== this.chosen) this.onPicked?.(String((this.chosen = level)));
    }, REST_MS);
  }

  private stopWaiting(): void {
    clearTimeout(this.timer);
  }
}
