/*
 * Edits a network's name and password as one two-way bound value. The form keeps no copy: each
 * input is merged into the model, which passes it to the parent.
 */
import { ChangeDetectionStrategy, Component, computed, model } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ShareModule } from '../../share/share.module';
import type { Wireless } from './wireless';

const ENCRYPTIONS = ['psk2', 'psk', 'wep'];

/** The name and the password of a network: `<set-wireless [(value)]="network" />`. */
@Component({
  selector: 'set-wireless',
  templateUrl: './set-wireless.component.html',
  styleUrl: './set-wireless.component.scss',
  imports: [ShareModule, FormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SetWirelessComponent {
  readonly value = model.required<Wireless>();

  protected readonly encryptionLabel = computed(() => {
    const { encryption } = this.value();
    // An encryption outside the list gets no label, rather than a text key that may not exist.
    return ENCRYPTIONS.includes(encryption) ? `gateway.${encryption}` : '';
  });

  protected change(part: Partial<Wireless>): void {
    // A new object each time, because a signal given the same one back would tell nobody.
    this.value.update((network) => ({ ...network, ...part }));
  }
}
