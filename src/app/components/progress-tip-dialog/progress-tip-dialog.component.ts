import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { UIDataService } from '../../service/helper/ui-data.service';
import { minutesOf } from '../../utils/countdown';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { SpinnerComponent } from '../spinner/spinner.component';

/**
 * Says what a long piece of work is doing, and what has gone wrong with it. The page drives it:
 * `<app-progress-tip-dialog #progress [tip]="step" confirm="…" (reconnect)="…" />`, `progress.show()`.
 */
@Component({
  selector: 'app-progress-tip-dialog',
  templateUrl: './progress-tip-dialog.component.html',
  styleUrl: './progress-tip-dialog.component.scss',
  imports: [BaseDialogComponent, SpinnerComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProgressTipDialogComponent {
  readonly tip = input('');
  /** How long it may still take, in seconds. */
  readonly secondsLeft = input<number>();
  /** What is probably wrong, once it takes long. */
  readonly doubt = input('');
  /** Whether the user may end the work. */
  readonly canCancel = input(false, { transform: booleanAttribute });
  readonly cancelled = output();
  /** On the button under a failure. */
  readonly confirm = input('');
  /** The user has read of the failure; true when the page should go back. */
  readonly reconnect = output<boolean>();

  protected readonly visible = signal(false);
  protected readonly error = signal('');
  protected readonly sideMode = String(inject(UIDataService).isSideModePage());
  protected readonly timeLeft = computed(() => {
    const seconds = this.secondsLeft();
    return seconds === undefined ? '' : minutesOf(seconds);
  });
  private needBack = true;

  show(): void {
    this.visible.set(true);
  }

  /** @param isAnswer the user has closed it */
  hide(isAnswer = false): void {
    this.visible.set(false);
    if (isAnswer) this.reconnect.emit(this.needBack);
  }

  /** Says what has gone wrong, from the next `show` on; without a text the work goes on. */
  setError(code: string, needBack = true): void {
    this.error.set(code);
    this.needBack = needBack;
  }
}
