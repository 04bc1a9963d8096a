/*
 * Offers a list of models that can be filtered by name, and sends the picked one on its way into
 * the home. The type input chooses the list: breakers for "ModBus", Wi-Fi locks for "lock",
 * nothing for other values. A pick then takes one of three routes: a breaker joins directly,
 * Lock_K481 goes on to the network page, other locks to the tip page.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { AddingService } from '../../../service/adding/adding.service';
import { isWifiDevice } from '../../../service/device/type-lists';
import { GatewayService } from '../../../service/gateway.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { TypeGridComponent } from '../type-grid/type-grid.component';

interface Model {
  type: string;
  name: string;
  /** Of a breaker: they all have one type. */
  modelId?: string;
}

/**
 * The keys look up the shown names in the text table; the values go along as modelId.
 */
const BREAKERS = { '1P': 'ZEL1P', '2P': 'ZEL2P', '2P_Total': 'ZEL2PTotal' };

/** Locks and breakers bear no code that tells their model: the user picks it. */
@Component({
  selector: 'app-type-lock',
  templateUrl: './type-lock.component.html',
  styleUrl: './type-lock.component.scss',
  imports: [ShareModule, FormsModule, TypeGridComponent],
})
export class TypeLockComponent extends VisitedPage {
  private readonly adding = inject(AddingService);
  private readonly onboarding = inject(GatewayService);
  private readonly texts = inject(TextService);

  readonly roomId = input<string>();
  /** "lock" or "ModBus". */
  readonly type = input('');

  protected readonly filter = signal('');
  /**
   * The match is case-sensitive, and the empty filter lets every name through.
   */
  protected readonly devices = computed(() =>
    this.models().filter(({ name }) => name.includes(this.filter())),
  );

  protected onClickDevice({ type, modelId }: Model): void {
    const roomId = this.roomId();
    // Only breakers carry a modelId, so its presence tells them from locks.
    if (modelId) {
      this.adding.join(type, { roomId }, modelId);
    } else if (type === 'Lock_K481') {
      this.onboarding.beginAdd();
      const deviceName = this.adding.defaultName(type);
      this.navigator.navigateForward('/manage/gateway-get-wlan', { roomId, type, deviceName });
    } else {
      this.navigator.navigateForward('/device/device-config-tip', { roomId, type });
    }
  }

  private models(): Model[] {
    if (this.type() === 'ModBus') {
      const names = this.texts.table('device.smartrcbo_type');
      return Object.entries(BREAKERS).map(([key, modelId]) => ({
        type: 'MODBUS',
        name: names[key],
        modelId,
      }));
    }
    // The text table doubles as the list of locks: its keys are the types, and one without an
    // entry is not offered.
    const locks = this.type() === 'lock' ? this.texts.table('device.lock_type') : {};
    return Object.entries(locks)
      .filter(([type]) => isWifiDevice(type))
      .map(([type, name]) => ({ type, name }));
  }
}
