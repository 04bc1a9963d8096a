import { Injectable, Injector, inject } from '@angular/core';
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
  private readonly injector = inject(Injector);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private pausedTime = 0;
  private touchedTime = Date.now();

  listen(): void {
    onPause(() => this.pause());
    onResume(() => this.resume());
    addEventListener('pointerdown', () => this.touch(), { capture: true, passive: true });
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
    } else if (Date.now() - this.pausedTime > LONG_ABSENCE_MS) {
      void this.reloadHome();
    }
  }

  private touch(): void {
    const rest = Date.now() - this.touchedTime;
    this.touchedTime = Date.now();
    if (rest > LONG_REST_MS && this.launch.dataExist) void this.reloadHome();
  }

  private async reloadHome(): Promise<void> {
    const { reloadHome } = await import('./reload-home');
    reloadHome(this.injector);
  }
}
