import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { CustomToastService } from '../../../service/custom-toast.service';
import { TextService } from '../../../service/text.service';
import { BandNoteComponent } from '../set-wireless/band-note.component';
import { SetWirelessComponent } from '../set-wireless/set-wireless.component';
import { type Wireless, faultOf, keyOf } from '../set-wireless/wireless';

/** The form for the home's Wi-Fi with its button; it tells only entries that a device can use. */
@Component({
  selector: 'select-wireless',
  template: `
    <app-band-note />
    <set-wireless [value]="network()" (valueChange)="change($event)" />
    <button type="button" class="button" [disabled]="isDisabled()" (click)="onConfirm()">
      {{ 'common.confirm' | translate }}
    </button>
  `,
  styles: ':host { display: block; }',
  imports: [BandNoteComponent, SetWirelessComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SelectWirelessComponent {
  /** What the form begins with: a network, and the password that is known of it. */
  readonly currentSsid = input('');
  readonly currentKey = input('');
  readonly encryption = input('');
  readonly hasPassword = input(true);
  /** The button works once, until `enable`. */
  readonly shouldDisable = input(true);
  /** The key is empty for a network without a password. */
  readonly confirmed = output<Wireless>();

  private readonly toast = inject(CustomToastService);
  private readonly texts = inject(TextService);

  protected readonly isDisabled = signal(false);
  /** What stands in the form now. */
  readonly network = linkedSignal<Wireless>(() => ({
    ssid: this.currentSsid(),
    key: this.currentKey(),
    encryption: this.encryption(),
    hasPassword: this.hasPassword(),
  }));

  enable(): void {
    this.isDisabled.set(false);
  }

  /** The password that was filled in stays with its network; one that was typed is the user's. */
  protected change(now: Wireless): void {
    const known = this.currentKey();
    const isTyped = now.ssid === this.network().ssid || (now.key && now.key !== known);
    const key = now.ssid === this.currentSsid() ? known : '';
    this.network.set(isTyped ? now : { ...now, key });
  }

  protected onConfirm(): void {
    const network = this.network();
    const fault = faultOf(network);
    if (fault) return this.toast.showFailToast(this.texts.get(fault));
    this.isDisabled.set(this.shouldDisable());
    this.confirmed.emit({ ...network, key: keyOf(network) });
  }
}
