/*
 * Asks the lock's module for the networks in its reach and hands the picked one to the page that
 * configures the lock. An answer, a failure or the timeout ends the same asking, so that only the
 * first of them counts. A failure shows its text and leads back to the tip after a pause.
 */
import { Component, inject, input, signal } from '@angular/core';
import { WifiDeviceComponent } from '../../../components/wifi-device/wifi-device.component';
import { MessageService } from '../../../service/helper/message.service';
import { DialogWifiService } from '../../../service/wifi-dialog/dialog-wifi.service';
import type { ModuleNetworkRecord } from '../../../service/wifi-dialog/module-network';
import { Visit } from '../../../utils/visit';
import { BandNoteComponent } from '../../manage/set-wireless/band-note.component';
import { ShareModule } from '../../share/share.module';
import { READING_MS, SetUpPage } from '../set-up/set-up-page';

const ANSWER_MS = 5_000;

/**
 * Reasons without an entry, "timeout" among them, get the general text in onFailure.
 */
const FAILURES: Partial<Record<string, string>> = {
  platform_error: 'gateway.please_use_mobile',
  not_connected: 'errors.disconneted',
};

/** The networks that the lock can see, of which the user picks the home's. */
@Component({
  selector: 'app-device-ap-list',
  templateUrl: './device-ap-list.component.html',
  styles: '.row { min-height: 60px; font: var(--text-strong); }',
  imports: [ShareModule, BandNoteComponent, WifiDeviceComponent],
})
export class DeviceApListComponent extends SetUpPage {
  readonly action = input('');
  readonly id = input('');

  private readonly module = inject(DialogWifiService);
  private readonly messages = inject(MessageService);

  /** Missing until the lock has answered. */
  protected readonly networks = signal<ModuleNetworkRecord[] | undefined>(undefined);
  /**
   * Replaced with each new request. Closing it ends the timeout along with the wait for the
   * answer.
   */
  private asking = new Visit();

  override onBack(): void {
    this.module.onClose();
    this.backToTip();
  }

  protected override onShow(): void {
    // Comes before the check for a kept list, because a lost connection matters on a later visit
    // too.
    this.visit.add(
      this.messages.getMessage().subscribe(({ action }) => {
        if (action === 'socket_disconnect') this.onFailure('not_connected');
      }),
    );
    // Coming back from the next page, the user finds the list that was read before, and the lock
    // isn't asked again.
    if (this.networks()) return;

    const asking = (this.asking = this.wait());
    asking.after(ANSWER_MS, () => this.onFailure('timeout'));
    this.module.getWifilistFromAp(
      this.whileShown((networks) => {
        asking.unsubscribe();
        this.networks.set(networks);
      }, asking),
      this.whileShown((reason) => this.onFailure(reason), asking),
    );
  }

  /** Without a network, the user types its name. */
  protected pick(wifi?: ModuleNetworkRecord): void {
    this.navigator.navigateForward('/device/device-config-ap', {
      type: this.type(),
      roomId: this.roomId(),
      wifi,
      action: this.action(),
      id: this.id(),
    });
  }

  private onFailure(reason: string): void {
    this.asking.unsubscribe();
    this.fail(FAILURES[reason] ?? 'errors.control_failed');
    // Hangs on the visit, so a user who leaves before the pause is over isn't sent back a second
    // time.
    this.visit.after(READING_MS, () => this.onBack());
  }
}
