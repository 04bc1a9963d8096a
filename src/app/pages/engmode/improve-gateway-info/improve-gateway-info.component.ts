/*
 * Shows the template's gateways by room, lets devices be assigned to them and readings be chosen
 * for a panel, and guards the way to the next step. The rooms kept by the wizard are the one
 * source: `gatewayRooms` is computed from them, and changes go back through `setRooms`. Readings
 * are chosen on another page and come in by the two inputs, which `enter` merges into the rooms.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, input, signal } from '@angular/core';
import { ScreenReadingsComponent } from '../../../components/screen-readings/screen-readings.component';
import { isGateway } from '../../../service/device/type-lists';
import { uniqueElements } from '../../../service/engmode/template-devices';
import type { TemplateDevice } from '../../../service/model/template';
import { parseHomePageParam } from '../../../service/touch-panel/readings';
import { ShareModule } from '../../share/share.module';
import { DEVICES_PER_GATEWAY, devicesOf, roomTitle } from '../wizard/rooms';
import { WizardStep } from '../wizard/wizard-step';
import { assigned, isOverloaded, withReadings } from './assignment';
import { GatewayDevicesComponent } from './gateway-devices.component';

/** Step 3: which devices each gateway serves, and the readings on a touch panel's screen. */
@Component({
  selector: 'app-improve-gateway-info',
  templateUrl: './improve-gateway-info.component.html',
  styleUrl: './improve-gateway-info.component.scss',
  imports: [ShareModule, GatewayDevicesComponent, ScreenReadingsComponent],
})
export class ImproveGatewayInfoComponent extends WizardStep {
  /** The panel whose readings have just been chosen, and those. */
  readonly id = input('');
  readonly mainParams = input('');

  protected readonly step = stepOf('improve-gateway-info');
  protected readonly assigning = signal<TemplateDevice | undefined>(undefined);
  protected readonly gatewayRooms = computed(() => {
    const devices = devicesOf(this.rooms());
    // Searches all rooms, as a panel's readings may belong to devices outside its own room.
    const find = (wanted: string) => devices.find(({ id }) => id === wanted);
    return this.rooms()
      .map((room) => ({
        id: room.id,
        title: roomTitle(room),
        gateways: room.devices
          .filter(({ type }) => isGateway(type))
          .map((gateway) => ({
            gateway,
            kinds: uniqueElements(gateway.devices ?? []),
            readings: parseHomePageParam(gateway, find, true),
          })),
      }))
      .filter(({ gateways }) => gateways.length);
  });

  protected enter(): void {
    // Also runs when no readings were chosen; then it only drops those whose devices have left the
    // template.
    this.setRooms(withReadings(this.rooms(), { id: this.id(), mainParams: this.mainParams() }));
  }

  protected nextStep(): void {
    // The fullest gateway is counted together with all free devices: 20 on it and 5 free make 25,
    // and that sum must not exceed the limit.
    if (isOverloaded(this.rooms())) this.refuse('improve_gateway_tip');
    else this.goForward(this.step.next);
  }

  protected chooseReadings({ id }: TemplateDevice): void {
    this.goForward('/manage/select-param', { id, isConfig: true });
  }

  protected assign({ id }: TemplateDevice, chosen: ReadonlySet<string>): void {
    this.setRooms(assigned(this.rooms(), id, chosen));
    // Exactly the limit is accepted. Above it `assigning` keeps its gateway, so the choice remains
    // open for unticking.
    if (chosen.size > DEVICES_PER_GATEWAY) this.refuse('device_limit');
    else this.assigning.set(undefined);
  }
}
