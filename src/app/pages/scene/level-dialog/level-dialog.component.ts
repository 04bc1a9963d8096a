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
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** So long after the finger has gone, a level counts as chosen. */
const REST_MS = 500;

/** Asks how far a curtain is to open. It closes once the slider has been moved, or with one tap for an end of it. */
@Component({
  selector: 'app-scene-level-dialog',
  templateUrl: './level-dialog.component.html',
  styleUrl: './level-dialog.component.scss',
  imports: [BaseDialogComponent, SliderComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LevelDialogComponent {
  /** How long it stays open after a choice, for a correction. */
  readonly lingerMs = input(0);

  protected readonly ends = [
    { level: 0, text: 'scene_panel.fully_closed' },
    { level: 100, text: 'scene_panel.fully_open' },
  ];
  protected readonly visible = signal(false);
  protected readonly title = signal('');
  protected readonly level = signal(0);
  private chosen?: number;
  private onPicked?: (level: string) => void;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stopWaiting());
  }

  /**
   * @param chosen the level before, if there is one
   * @param onPicked hears only of another one
   */
  show(title: string, chosen: number | undefined, onPicked: (level: string) => void): void {
    this.title.set(title);
    this.level.set(chosen ?? 0);
    this.chosen = chosen;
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
      this.take(level);
    }, REST_MS);
  }

  protected onEnd(level: number): void {
    this.hide();
    this.take(level);
  }

  private take(level: number): void {
    if (level !== this.chosen) this.onPicked?.(String((this.chosen = level)));
  }

  private stopWaiting(): void {
    clearTimeout(this.timer);
  }
}
