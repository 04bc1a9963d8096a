/*
 * Shows how much of the waiting time is left while the state handed in is "waiting". One effect
 * runs the countdown and writes the seconds into a signal, from which the share and the text for
 * the template are derived.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, signal } from '@angular/core';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { pairingOf } from '../../../service/adding/ways';
import { countDown, minutesOf } from '../../../utils/countdown';
import { JOIN_LIMIT_S } from './add-result';

/** A device with a finger on its key and, while it is waited for, the time that is left around it. */
@Component({
  selector: 'app-join-countdown',
  templateUrl: './join-countdown.component.html',
  styleUrl: './join-countdown.component.scss',
  imports: [DevicePictureComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[attr.data-state]': 'state()' },
})
export class JoinCountdownComponent {
  readonly type = input.required<string>();
  readonly state = input.required<'ready' | 'waiting' | 'found'>();

  private readonly secondsLeft = signal(JOIN_LIMIT_S);

  protected readonly hasKey = computed(
    () => !['modbus', 'third_party', 'Light_1gang'].includes(pairingOf(this.type())),
  );
  /**
   * Runs from 1 down to 0: with 90 of 180 seconds left it is 0.5.
   */
  protected readonly shareLeft = computed(() => this.secondsLeft() / JOIN_LIMIT_S);
  protected readonly timeLeft = computed(() => minutesOf(this.secondsLeft()));

  constructor() {
    // The effect depends on the state alone. When that changes or the component goes, onEnd stops
    // the countdown; a new wait starts again from the full time.
    effect((onEnd) => {
      if (this.state() !== 'waiting') return;
      onEnd(countDown(JOIN_LIMIT_S, (left) => this.secondsLeft.set(left)));
    });
  }
}
