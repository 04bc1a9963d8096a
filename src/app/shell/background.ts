import { EnvironmentInjector, Injectable, inject } from '@angular/core';
import { onPause, onResume } from '../platform/app-life';
import { LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import { NavigatorService } from '../service/navigator/navigator.service';
import { leaveField } from '../utils/leave-field';

/** What was shown before a longer absence may no longer be true. */
const LONG_ABSENCE_MS = 10_000;
/** A tablet on the wall is never away. It hears of new Zigbee devices, but not of rooms, remotes or scenes. */
const LONG_REST_MS = 60_000;

/** The app goes to the background, or rests in front, and is taken up again. */
@Injectable({ providedIn: 'root' })
export class Background {
  private readonly injector = inject(EnvironmentInjector);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private pausedTime = 0;
  private touchedTime = Date.now();
  private hasRested = false;

  listen(): void {
    onPause(() => this.pause());
    onResume(() => this.resume());
    const options = { capture: true, passive: true };
    addEventListener('pointerdown', () => this.touch(), options);
    // Not before: a card that changes under the finger would then be asked for the opposite.
    for (const end of ['pointerup', 'pointercancel']) {
      addEventListener(end, () => this.letGo(), options);
    }
  }

  private pause(): void {
    // The phone may end the app before the user comes back.
    leaveField();
    this.pausedTime = Date.now();
    this.launch.formBackground = true;
    this.log.log('Background pause');
  }

  private resume(): void {
    this.log.log('Background resume', this.launch.dataExist);
    this.touchedTime = Date.now();
    if (!this.launch.dataExist) {
      this.navigator.navigateRoot('/welcome');
    } else if (hasPassed(LONG_ABSENCE_MS, this.pausedTime)) {
      void this.reloadHome();
    }
  }

  private touch(): void {
    this.hasRested ||= hasPassed(LONG_REST_MS, this.touchedTime);
    this.touchedTime = Date.now();
  }

  private letGo(): void {
    if (this.hasRested && this.launch.dataExist) void this.reloadHome();
    this.hasRested = false;
  }

  private async reloadHome(): Promise<void> {
    const { reloadHome } = await import('./reload-home');
    if (!this.injector.destroyed) reloadHome(this.injector);
  }
}

/** Also when the phone's clock was set back meanwhile: nobody knows then how long it was. */
function hasPassed(ms: number, since: number): boolean {
  const age = Date.now() - since;
  return age > ms || age < 0;
}
