import { Camera } from '../video/camera.ts';
import type { SimHome } from './sim-home.ts';

const OPEN_FOR = 5_000;
/** The lock's answer when its motor didn't draw the bolt. */
const NOT_OPENED = 773;
const REMOTE_KEY = '6';

export interface DoorEvent {
  time: number;
  event: Record<string, string>;
  hasClip?: boolean;
}

/** What happens at the door of a lock of the cloud. */
export class DoorLock {
  /** Only a video lock has one. */
  readonly camera?: Camera;
  /** Since the home was made, newest first. */
  readonly events: DoorEvent[] = [];
  /** A jammed lock refuses to open; a deaf one neither opens nor answers; a lossy one loses a candidate of each call. */
  fault?: 'jammed' | 'deaf' | 'lossy';

  constructor(
    private readonly home: SimHome,
    private readonly serial: string,
  ) {
    if (home.device(serial)?.type === 'Lock_K481') {
      this.camera = new Camera(() => this.fault === 'lossy');
    }
  }

  ring(): void {
    this.note({ eventType: '7', alarmType: '6' }, !!this.camera);
  }

  unlockRemotely(): void {
    const { home, serial } = this;
    if (this.fault === 'deaf' || home.device(serial)?.alive === 0) return;
    const error = this.fault === 'jammed' ? NOT_OPENED : 0;
    home.tell({ serial, topic: 'app/remote/ctrl/rsp', list: {}, error });
    if (error) return;
    this.note({ eventType: '1', source: REMOTE_KEY });
    home.change(serial, { doorState: 0 });
    home.timers.laterFor(`shut ${serial}`, OPEN_FOR, () => {
      this.note({ eventType: '2' });
      home.change(serial, { doorState: 1 });
    });
  }

  private note(event: DoorEvent['event'], hasClip = false): void {
    this.events.unshift({ time: Date.now(), event, hasClip });
  }
}
