/*
 * Draws one device and turns taps into pages or orders. Nearly all that the template needs is
 * computed from the card's signal, so a new report updates the face by itself. The switch state is
 * kept by a control that sets what the user asked for against what the device tells, and sends the
 * orders through this component. A tap on the face works out the page first and then leaves by one
 * of three ways, depending on the page and the device.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type Signal,
  computed,
  inject,
  input,
  output,
} from '@angular/core';
import { EquipmentIconComponent } from '../../../components/equipment-icon/equipment-icon.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { controlDevice } from '../../../service/cmd/control-device';
import { ControlService, switchOf } from '../../../service/cmd/control.service';
import { getThermostatMultiEquipmentName } from '../../../service/device/show-type';
import { isInfraredRemote, isWifiDevice } from '../../../service/device/type-lists';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DeviceReach } from '../../../service/helper/device-reach';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { WayOut } from '../../../service/navigator/way-out';
import { WidgetRefreshService } from '../../../service/widget-refresh.service';
import type { Card } from '../card-list';
import * as face from './card-face';
import { cardPage } from './card-page';
import { statusPayload } from './switch-order';

/** A second tap so soon is a slip of the finger. */
const DOUBLE_TAP_MS = 500;

/** One device, or one of its channels, in a list: a tap opens its page, the button switches it. */
@Component({
  selector: 'equip-card',
  templateUrl: './equip-card.component.html',
  styleUrl: './equip-card.component.scss',
  imports: [EquipmentIconComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': 'look()' },
})
export class EquipCardComponent {
  /** The card reads it by itself, so that a report draws nothing else anew. */
  readonly card = input.required<Signal<Card>>();
  /** The user is putting the list in order: the card only offers to be moved. */
  readonly isSorting = input(false);
  readonly showBackward = input(true);
  readonly showForward = input(true);
  /**
   * The card only tells that it should move; the order of the list is up to its owner.
   */
  readonly backwardEvent = output();
  readonly forwardEvent = output();

  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly data = inject(UIDataService);
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly reach = inject(DeviceReach);
  private readonly wayOut = inject(WayOut);
  private readonly widgets = inject(WidgetRefreshService);

  /**
   * The clock of performance.now() starts near 0 when the page loads. With 0 here, a tap in the
   * first half second would be dropped as a double one; with -500 even a tap at 0 passes.
   */
  private lastTap = -DOUBLE_TAP_MS;

  /**
   * Two calls: the first reads the input, the second the signal in it. Both are tracked, so
   * another signal or a new value in the same one updates the card.
   */
  protected readonly equipment = computed(() => this.card()());
  /**
   * The functions are called later and read the card at that time, so they follow the card if it
   * comes to show another device.
   */
  protected readonly openStatus = inject(ControlService).create({
    deviceId: () => this.equipment().id,
    told: () => this.equipment().openStatus,
    // The payload is built with a fixed 1, so the switch is named the same way whether it is
    // turned on or off.
    switch: () => switchOf(this.equipment().id, statusPayload(this.equipment(), 1)),
    send: (status) => this.send(this.equipment(), statusPayload(this.equipment(), status ? 1 : 0)),
  });
  protected readonly isOnline = computed(() => this.reach.isOnline(this.equipment()));
  /**
   * A device that is cut off keeps its button though the card looks offline. Status 2 stands for a
   * card that has nothing to switch. It is read from the report and not from the control, so a tap
   * can't make the button vanish.
   */
  protected readonly canToggle = computed(
    () =>
      (this.isOnline() || this.reach.isCutOff(this.equipment())) &&
      this.equipment().openStatus !== 2 &&
      !isInfraredRemote(this.equipment().type) &&
      this.equipment().type !== 'IRControl',
  );
  protected readonly look = computed(() => {
    // Offline goes before on and off. Otherwise the control's state is used, so the colour changes
    // with the tap and doesn't wait for the report. A lit lamp that is being sorted gives "on warm
    // sorting".
    const state = !this.isOnline() ? 'offline' : this.openStatus() ? 'on' : 'off';
    return `${state} ${face.toneOf(this.equipment())}${this.isSorting() ? ' sorting' : ''}`;
  });
  protected readonly name = computed(() => getThermostatMultiEquipmentName(this.equipment()));
  /**
   * An offline device shows no mode, as its last one may no longer hold; its temperature stays.
   */
  protected readonly modeIcon = computed(
    () => this.isOnline() && face.getModeIcon(this.equipment()),
  );
  /**
   * An empty temperature falls through to the power, so a breaker shows its watts and other cards
   * without either show nothing.
   */
  protected readonly value = computed(
    () => face.getTemperature(this.equipment()) || face.getModBusActivePower(this.equipment()),
  );
  protected readonly gear = computed(() => face.getCurrentGear(this.equipment()));
  protected readonly troubles = computed(() => face.troubles(this.equipment()));

  /**
   * Opens the device's page. The card is read once, so the address, the parameters and the choice
   * of the way all belong to the same device, even if a report comes in before the page opens.
   */
  onViewPanel(): void {
    const now = performance.now();
    // A dropped tap doesn't set lastTap, so the wait runs from the last tap that counted: after
    // one at 0, a tap at 499 is dropped and one at 500 opens the page.
    if (now - this.lastTap < DOUBLE_TAP_MS) return;
    this.lastTap = now;
    const card = this.equipment();
    const { url, params, coversScreen } = cardPage(card, {
      from: this.navigator.getCurrentUrl(),
      roomId: this.data.getDeviceRoomId(card.id),
    });
    // A page that covers the screen doesn't take the place beside the home, so it doesn't go
    // through the way out.
    if (coversScreen) return this.navigator.navigateForward(url, params);
    const go = () => {
      if (isWifiDevice(card.type)) {
        // The root asks for the lock's second password first.
        this.bus.publishOnceHeard('lock_panel_clicked', {
          data: { ...params, path: url },
          from: 'equip-card',
        });
      } else {
        this.navigator.open(url, params, { isFirst: true });
      }
    };
    // A panel takes the place of all that stands beside the home.
    this.wayOut.leave(go, { keepsHome: true });
  }

  onToggleStatus(): void {
    // The opposite of what is shown is asked for, not of what the device told, so a second tap
    // takes back the first. The widget is refreshed only if the control accepted the change, and
    // nobody waits for it.
    if (this.openStatus.set(this.openStatus() ? 0 : 1)) void this.widgets.refreshWidget();
  }

  /**
   * Returns whether the order found a way out; on false the control doesn't keep the new state.
   * The real type goes along because a card may show one part of a device under another type, such
   * as the floor heating of a ThermostatMulti.
   */
  private send(card: Readonly<Card>, payload: object): boolean {
    return controlDevice(this.api, this.home, card, payload, card.realType);
  }
}
