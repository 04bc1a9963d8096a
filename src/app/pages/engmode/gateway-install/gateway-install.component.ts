/*
 * Binds the gateways planned in a template to real ones by their scanned codes, and opens the next
 * step for a bound one whose progress is known. Replies of the cloud pass through `takeGateways`
 * into `bound`, from which the rows, the remaining choices and the lights are computed. The same
 * bindings are written back to the engmode service, whose list `begin` and `installGateway`
 * consult. `begin` must have set `installingGateway` before a code arrives, or the code is
 * dropped. After a binding attempt the list is read again.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { ScanCodeWidgetComponent } from '../../../components/scan-code-widget/scan-code-widget.component';
import { BOUND_ELSEWHERE } from '../../../service/api/bind-in-cloud';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GatewayService } from '../../../service/gateway.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { type Result, isFresh } from '../../../service/model/result';
import type { SetupGatewayState } from '../../../service/model/installation';
import { bindGateway } from '../../../service/engmode/bind-gateway';
import { ShareModule } from '../../share/share.module';
import { InstallPage } from '../installing/install-page';
import { InstallationHome } from '../installing/installation-home';
import { type Light, ProgressLightsComponent } from '../installing/progress-lights.component';
import {
  type BoundGateway,
  boundGateways,
  expectedDevices,
  placedName,
  withBindings,
} from './gateway-rows';

const HAS_DEVICES = 1406;
/**
 * Compared by identity in `isRead`. A reply without bound gateways sets another empty array, so
 * "none bound" stays distinct from "not read yet".
 */
const UNREAD: readonly BoundGateway[] = [];

/** Binds the template's gateways to real ones, the master first, and leads to the devices of each. */
@Component({
  selector: 'gateway-install',
  templateUrl: './gateway-install.component.html',
  styleUrl: './gateway-install.component.scss',
  imports: [ShareModule, ChoiceSheetComponent, ProgressLightsComponent, ScanCodeWidgetComponent],
})
export class GatewayInstallComponent extends InstallPage {
  protected readonly step = stepOf('gateway-install');
  private readonly bus = inject(EventBusService);
  private readonly onboarding = inject(GatewayService);
  private readonly installationHome = inject(InstallationHome);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly scanner = viewChild.required(ScanCodeWidgetComponent);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  /** The code of a touch panel, as if it had just been scanned. */
  readonly qrcode = input('');

  private readonly bound = signal(UNREAD);
  private readonly chosenId = signal('');
  /** The cloud has told in this visit what is bound. Without that, a second master could be. */
  private isKnown = false;
  private wasShown = false;

  private readonly planned = computed(() =>
    this.engmode.toInstallGateWays.map((gateway) => ({
      id: gateway.id,
      type: gateway.type,
      selectedName: placedName(gateway, this.engmode.toInstallRooms),
    })),
  );
  protected readonly isRead = computed(() => this.bound() !== UNREAD);
  /**
   * A bound gateway that the template doesn't plan gets no row. The planned fields are spread
   * last, so the template's type wins over the cloud's.
   */
  protected readonly installedGateway = computed(() =>
    this.bound().flatMap((state) => {
      const planned = this.planned().find(({ id }) => id === state.gatewayId);
      return planned ? { ...state, ...planned } : [];
    }),
  );
  protected readonly selectGateways = computed(() =>
    this.planned().filter(({ id }) => !this.bound().some(({ gatewayId }) => gatewayId === id)),
  );
  /** For the master, the first is proposed. */
  protected readonly chosen = computed(
    () =>
      this.selectGateways().find(({ id }) => id === this.chosenId()) ??
      (this.bound().length ? undefined : this.selectGateways().at(0)),
  );
  /**
   * Lights go by number, not by place: with three planned and only the last one bound, they are
   * on, off, off.
   */
  protected readonly lights = computed(() =>
    this.planned().map((_, at): Light => (at < this.installedGateway().length ? 'on' : 'off')),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(
      this.bus.subscribe('engmode_scan_success', ({ qrcode }: { qrcode: string }) =>
        this.installGateway(qrcode),
      ),
    );
    this.visit.add(this.knowledge.reloaded.subscribe(() => this.reload()));
    // A fresh reply is needed again in this visit before a new binding may begin.
    this.isKnown = false;
    // Who comes back has the rows to look at, and perhaps a notice to read.
    if (this.wasShown) return this.reload();
    this.wasShown = true;
    // The code waits for the reply, so that a gateway the cloud already shows as bound has its
    // `serialNo` and is left alone by `installGateway`.
    this.load(() => this.qrcode() && this.installGateway(this.qrcode()));
  }

  override onBack(): void {
    this.leave();
  }

  protected choose(): void {
    const choices = this.selectGateways().map(({ id, selectedName }) => ({
      value: id,
      label: selectedName,
      isName: true,
    }));
    // An answer without an id clears the choice. `chosen` then falls back to the first gateway if
    // none is bound, and otherwise to nothing.
    this.sheet().show(
      { title: 'device.select_gateway', choices, value: this.chosen()?.id, hasCancel: true },
      (id) => this.chosenId.set(id ?? ''),
    );
  }

  protected toInstallGateway(): void {
    const id = this.chosen()?.id;
    if (!id) return this.toast.showErrorToast('engmode_install_gateway');
    if (this.isKnown) return this.begin(id);
    // `load` goes on after a kept reply too, so `isKnown` is tested again. With only an old list,
    // the failure is told and no binding begins.
    this.load(() => (this.isKnown ? this.begin(id) : this.tellFailure(null)));
  }

  /**
   * Goes on only when the progress was read without an error. Zero joined devices are enough, as
   * `progress` is an object even then. Otherwise only this gateway is asked about again.
   */
  protected onComplete(gateway: BoundGateway): void {
    if (gateway.progress && !gateway.errMsg) {
      const param = { from: 'gateway-install', currGatewayId: gateway.serialNo };
      return this.navigator.navigateForward(this.step.next, param);
    }
    this.toast.showErrorToast('wait_data_load');
    this.getInstallProgress(gateway);
  }

  private begin(id: string): void {
    const gateway = this.engmode.getToInstallGateWays().find((each) => each.id === id);
    // The list may have been renewed since the choice was made, so a gateway that has been bound
    // meanwhile is skipped.
    if (!gateway || gateway.serialNo) return;
    // The code comes in later, by the bus or the `qrcode` input, and doesn't say which planned
    // gateway it is meant for. `installGateway` finds that out from here.
    this.engmode.installingGateway = gateway;
    const { type, name: deviceName } = gateway;
    if (type === 'TouchPanelGateway') this.scanner().scanAction();
    if (type === 'SwitchGateway') {
      this.onboarding.beginAdd();
      this.navigator.navigateForward('/manage/gateway-get-wlan', { type, deviceName });
    }
  }

  private installGateway(scanned: string): void {
    const { engmode } = this;
    // Takes what follows the marker: "x?qrCode=AB12" gives "AB12". Without the marker the result
    // is undefined and the scan is ignored silently.
    const qrCode = scanned.split('qrCode=').at(1);
    const gateway = engmode.toInstallGateWays.find(
      ({ id }) => id === engmode.installingGateway?.id,
    );
    if (!qrCode || !gateway || gateway.serialNo) return;
    this.waitFor(
      bindGateway(engmode, { qrCode }),
      (reply) => {
        if (reply?.code === 200) this.toast.showSuccessMessageToast('bind', undefined, true);
        else if (reply?.code === HAS_DEVICES)
          this.toast.showErrorToast('gateway_has_device_already');
        else if (reply?.code === BOUND_ELSEWHERE)
          this.toast.showErrorToast(`${BOUND_ELSEWHERE}_gateway`);
        else if (reply) this.tellFailure(reply);
        else this.toast.showErrorToast('bind_failed');
        // Read again after a failure too, because a missing reply doesn't tell whether the cloud
        // has made the binding.
        this.reload();
      },
      false,
    );
  }

  /**
   * `then` runs after a reply with code 200, whether fresh or kept, and not after a failure.
   */
  private load(then: () => void): void {
    this.waitFor(this.askForGateways(), (reply) => this.takeGateways(reply) && then());
  }

  private reload(): void {
    this.whenAnswered(this.askForGateways(), (reply) => this.takeGateways(reply));
  }

  private askForGateways() {
    return this.engmode.getGatewaysProcess({ setupId: this.engmode.currSetupId });
  }

  /**
   * Returns whether the list could be used. On a failure the rows, the bindings and `isKnown` stay
   * as they were.
   */
  private takeGateways(reply: Result<SetupGatewayState[]> | null): boolean {
    if (reply?.code !== 200) {
      this.tellFailure(reply);
      return false;
    }
    const states = reply.body;
    this.isKnown = isFresh(reply);
    this.installationHome.enter(states);
    const bound = boundGateways(states);
    // One that has left the home gives its place to another, but a kept reply may only be old.
    if (this.isKnown || (bound.length && !this.bound().length)) this.bound.set(bound);
    // Takes the bindings from the signal, not from the reply, so an old reply that was not shown
    // doesn't undo newer bindings in the template either.
    this.engmode.setToInstallGateway(withBindings(this.engmode.toInstallGateWays, this.bound()));
    for (const gateway of bound) this.getInstallProgress(gateway);
    return true;
  }

  private getInstallProgress({ gatewayId, serialNo }: BoundGateway): void {
    const { engmode } = this;
    // Changes a row only if it is still there, so a late answer can't bring back a gateway that
    // has left the list.
    const show = (change: Partial<BoundGateway>) =>
      this.bound.update((all) =>
        all.map((each) => (each.gatewayId === gatewayId ? { ...each, ...change } : each)),
      );
    const query = { setupId: engmode.currSetupId, progressGateway: serialNo };
    this.whenAnswered(engmode.getBatchInstallProgress(query), (reply) => {
      if (!reply) return this.tellFailure(reply);
      // An earlier `progress` stays in the row, but `errMsg` keeps `onComplete` from going on
      // until a later answer clears it.
      if (reply.code !== 200) return show({ errMsg: reply.message || String(reply.code) });
      const devices = expectedDevices(reply.body, engmode.toInstallDevices);
      // The list is read when the answer comes, not when it was asked for, so the devices stored
      // by answers for other gateways are kept.
      engmode.setToInstallGateway(
        engmode.toInstallGateWays.map((each) =>
          each.id === gatewayId ? { ...each, devices } : each,
        ),
      );
      // Both lists make up the total: three in `uninstall` and two in `finish` show as 2 of 5.
      show({ progress: { joined: reply.body.finish.length, all: devices.length }, errMsg: '' });
    });
  }
}
