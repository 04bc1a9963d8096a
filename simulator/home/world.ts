import { liveIn } from './daily-life.ts';
import { furnishDemoHome } from './demo/demo-home.ts';
import { addManyScenes, furnishLargeHome } from './large-home.ts';
import type { Report } from './messages.ts';
import type { ThingShadow } from './records.ts';
import { SimHome } from './sim-home.ts';

export type HomeKind = 'demo' | 'empty' | 'large';

export interface HomeOptions {
  name: string;
  /** Number of devices of a large home. */
  size?: number;
  /** Number of its scenes, and of its automations. */
  scenes?: number;
  language?: 'en' | 'zh';
}

/** Every home that the simulator knows. */
export class World {
  readonly homes = new Map<string, SimHome>();
  private readonly listeners = new Set<(home: SimHome, report: Report) => void>();
  private isLively = false;
  private lastNumber = 1000;

  createHome(kind: HomeKind, options: HomeOptions): SimHome {
    const home = new SimHome(++this.lastNumber, options.name);
    if (kind === 'demo') furnishDemoHome(home, options.language ?? 'en');
    if (kind === 'large') furnishLargeHome(home, options.size ?? 500);
    if (kind === 'large' && options.scenes) addManyScenes(home, options.scenes);
    this.homes.set(home.homeId, home);
    if (this.isLively) liveIn(home);
    home.listen((report) => this.listeners.forEach((listener) => listener(home, report)));
    return home;
  }

  deleteHome(homeId: string): void {
    this.homes.get(homeId)?.close();
    this.homes.delete(homeId);
  }

  /** From now on, sensors and meters report unasked, as they do where people live. */
  startDailyLife(): void {
    this.isLively = true;
    this.homes.forEach(liveIn);
  }

  /** Hears what the things of all homes report; the result ends that. */
  listen(listener: (home: SimHome, report: Report) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  shadow(homeId: string): ThingShadow {
    return this.homes.get(homeId)?.shadow() ?? {};
  }

  close(): void {
    for (const homeId of this.homes.keys()) this.deleteHome(homeId);
  }
}
