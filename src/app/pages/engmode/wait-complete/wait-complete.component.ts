/*
 * Counts down while devices join, and moves on as soon as the expected ones have. Entering the
 * page clears the known devices and starts three repeated jobs on the visit: a check of the
 * lights, a device query and the clock. When the clock reaches zero, one last look ten seconds
 * later either opens the next step or shows the failure. Leaving the waiting state stops the clock
 * but not the other two, so late devices can still end the wait.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, inject, input, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdProxyService } from '../../../service/cmd/cmd-proxy.service';
import { isBatteryDevice } from '../../../service/engmode/template-devices';
import { HomeService } from '../../../service/home.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { ShareModule } from '../../share/share.module';
import { DeviceRingComponent } from '../installing/device-ring.component';
import { InstallPage } from '../installing/install-page';
import { hasJoined } from '../installing/joined';
import type { Light } from '../installing/progress-lights.component';

const WINDOW_S = 600;
const CHECK_MS = 5000;
const QUERY_MS = 60_000;
const LAST_LOOK_MS = 10_000;

/** Waits while the scanned devices join the gateway, at most as long as that lets them in. */
@Component({
  selector: 'app-wait-complete',
  templateUrl: './wait-complete.component.html',
  styleUrl: './wait-complete.component.scss',
  imports: [ShareModule, DeviceRingComponent],
})
export class WaitCompleteComponent extends InstallPage {
  private readonly step = stepOf('wait-complete');
  private readonly api = inject(CmdApiService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly proxy = inject(CmdProxyService);

  /** "unFinished": the gateway has told how long it still waits. */
  readonly from = input('');

  protected readonly state = signal<'waiting' | 'querying' | 'failed'>('waiting');
  private readonly secondsLeft = signal(WINDOW_S);
  protected readonly minutes = computed(() => Math.floor(this.secondsLeft() / 60));
  protected readonly seconds = computed(() => this.secondsLeft() % 60);
  /**
   * Battery devices are left out, so they never hold up the wait. With nothing else in the list
   * there are no lights, and the first check finishes.
   */
  protected readonly lights = computed(() => {
    const known = this.home.getRoster();
    return this.engmode.toInstallDevices
      .filter((device) => !isBatteryDevice(device))
      .map((device): Light => (hasJoined(device, known) ? 'on' : 'off'));
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Only what this gateway reports from now on counts.
    this.home.clearData();
    this.intelligent.cleanScene(true);
    this.visit.every(CHECK_MS, () => this.lights().includes('off') || this.onFinished());
    this.api.queryDevice();
    this.visit.every(QUERY_MS, () => this.api.queryDevice());
    // A told 0 is kept, as ?? replaces only null and undefined; the first tick then goes straight
    // to the last look.
    const told = this.from() === 'unFinished' ? this.proxy.massiveStatusInfo?.restTime : undefined;
    this.countDown(told ?? WINDOW_S);
  }

  override onBack(): void {
    this.toast.showAlertDialog(
      'engmode.confirm_exit_install',
      'engmode.confirm_exit_install_tips',
      { text: 'cancel', role: 'cancel' },
      { text: 'confirm', handler: () => this.abandon() },
    );
  }

  /** With any device at all, the result page can tell which are missing. */
  protected retry(): void {
    this.state.set('querying');
    this.visit.after(LAST_LOOK_MS, () =>
      this.home.getDevices().length ? this.onFinished() : this.state.set('failed'),
    );
  }

  /** By the clock: timers rest while the app is in the background. */
  private countDown(seconds: number): void {
    const end = Date.now() + seconds * 1000;
    this.state.set('waiting');
    this.secondsLeft.set(seconds);
    this.visit.every(1000, () => {
      // While querying or failed the clock stands still, or each further tick at zero would start
      // retry again.
      if (this.state() !== 'waiting') return;
      // Measured against the end time: after 90 seconds in the background a clock at 600 goes on
      // at 510. Late ticks stop at 0.
      this.secondsLeft.set(Math.max(0, Math.round((end - Date.now()) / 1000)));
      if (!this.secondsLeft()) this.retry();
    });
  }

  private onFinished(): void {
    // Ends the jobs of the visit first, or the next check would navigate a second time.
    this.visit.unsubscribe();
    this.navigator.navigateForward(this.step.next);
  }

  private abandon(): void {
    this.api.exitPatchInstall();
    this.engmode.clearUnfinishedTpl();
    this.leave();
  }
}
