/*
 * Shows the prompt for getting a device ready and, when opened to connect, runs the adding of that
 * one device. On entering, a SingleAdd is built with callbacks to the home's list, the gateway
 * commands and the toasts, and results from the event bus are passed to it. The ready button
 * starts it, and its state drives what the page shows. In the plain tip mode no SingleAdd exists,
 * and the same button just goes back.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { pairingOf } from '../../../service/adding/ways';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { HomeService } from '../../../service/home.service';
import { HomeNews } from '../../../service/home/home-news';
import { TextService } from '../../../service/text.service';
import { JoinCountdownComponent } from '../../device/bind/join-countdown.component';
import { ShareModule } from '../../share/share.module';
import { SlotPage } from '../installing/slot-page';
import { SingleAdd } from './single-add';

/** Shows how a device is made ready to join; with `source` "connect" it adds that one, too. */
@Component({
  selector: 'app-connect-device-tip',
  templateUrl: './connect-device-tip.component.html',
  styleUrl: './connect-device-tip.component.scss',
  imports: [ShareModule, JoinCountdownComponent],
})
export class ConnectDeviceTipComponent extends SlotPage {
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly home = inject(HomeService);
  private readonly news = inject(HomeNews);
  private readonly texts = inject(TextService);
  private readonly updates = inject(GlobalUpdateService);

  /**
   * Any value but 'connect' gives the plain tip.
   */
  readonly source = input('tip');

  protected readonly adding = signal<SingleAdd | undefined>(undefined);
  /**
   * Without an adding the state stays 'ready', so going back from a plain tip sends no cancel.
   */
  protected readonly state = computed(() => this.adding()?.state() ?? 'ready');
  protected readonly promptType = computed(() => {
    // Other kinds of pairing are used as they are; only modbus gets another prompt.
    const pairing = pairingOf(this.type());
    // There is no field for an address here.
    return pairing === 'modbus' ? 'velta_normal' : pairing;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    if (this.source() !== 'connect') return;
    // Made anew at each entering, so a second visit doesn't begin in the state that the last one
    // ended in.
    const adding = new SingleAdd(
      this.type(),
      {
        home: {
          devices: () => this.home.getRoster(),
          isUpToDate: () => this.news.isUpToDate(),
          renew: () => this.updates.readThings(),
        },
        // Wrapped in a function, so the gateway ids are read when the command is sent and not when
        // the page opens.
        open: () => this.commands.leave(() => this.open()),
        bind: (serialNo) => this.bind(serialNo),
        fail: (key) => this.toast.showFailToast(this.texts.get(key)),
        onBound: () => this.onBound(),
      },
      this.visit,
    );
    this.adding.set(adding);
    const { bus, visit } = this;
    // Results go to the adding of this visit directly, not through the signal. The subscription
    // ends with the visit, so a late result can't reach an adding that the user has left.
    visit.add(bus.subscribe(CmdMgrEvent.DeviceAddResult, ({ data }) => adding.onResult(data)));
    visit.add(() => this.toast.hideToast());
  }

  /**
   * The cancel goes to the master gateway, also when the device was to join through another one,
   * and it goes out before the page is left.
   */
  override onBack(): void {
    // Who gives up leaves no gateway open: a neighbour's device could join.
    if (this.state() === 'waiting') this.api.cancelAddDevice(this.masterGatewayId());
    super.onBack();
  }

  protected onReady(): void {
    const adding = this.adding();
    if (adding) adding.start();
    else this.onBack();
  }

  private open(): boolean {
    const name = this.texts.get(`device_type.${this.type()}`);
    const master = this.masterGatewayId();
    // If the current gateway is the master, the command carries 1 and no other id. Otherwise it
    // carries 0 and the current gateway's id. With master M and current S the fields after the
    // name are 0, S, M; with M as both they are 1, undefined, M.
    return this.currGatewayId() === master
      ? this.api.addDeviceFor3Party(name, 1, undefined, master)
      : this.api.addDeviceFor3Party(name, 0, this.currGatewayId(), master);
  }
}
