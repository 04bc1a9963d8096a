import { ChangeDetectionStrategy, Component, computed, input, model, output } from '@angular/core';
import { ShareModule } from '../../share/share.module';

/** Says that something is joining a network and, once that has taken too long, what may be wrong. */
@Component({
  selector: 'gateway-dialog',
  templateUrl: './gateway-dialog.component.html',
  styleUrl: './gateway-dialog.component.scss',
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GatewayDialogComponent {
  readonly ssid = input('');
  /** What joins; a gateway when empty. */
  readonly type = input('');
  readonly isInTimeLimit = input(true);
  /** Nothing goes on behind it: there is nothing to wait for. */
  readonly isOver = input(false);
  readonly visible = model(false);
  readonly reconnect = output<true>();

  protected readonly wording = computed(() => {
    const type = this.type();
    return type && (type.startsWith('Lock') ? '_lock' : '_socket');
  });
  protected readonly closing = computed(() => (this.isOver() ? 'over' : `reset${this.wording()}`));
  protected readonly causes = computed(() => [
    'wrong_name_or_pw',
    'not_power_on',
    `low_signal${this.wording()}`,
    'airport_wifi',
  ]);

  show(): void {
    this.visible.set(true);
  }

  hide(reconnect = false): void {
    this.visible.set(false);
    if (reconnect) this.reconnect.emit(true);
  }
}
