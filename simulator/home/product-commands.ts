/*
 * Maps the topics that locks, sockets and Wi-Fi products understand to what each does to the home.
 * A handler gets a Call, changes the home through it and replies with `answer`, whose second
 * argument names another topic for a late result. What takes time, such as learning, searching and
 * joining, runs on named timers of the home.
 */
import type { Call, Commands } from './commands.ts';
import { MESH_TYPES, newDevice } from './device-kinds.ts';
import { configureDevice } from './device-settings.ts';
import type { Payload } from './records.ts';

const STEP = 600;
const PRESSES = 8;
const FINGERPRINT = '8';
/** Steps of a lock that learns a key. */
const PRESSED = 252;
const GIVEN_UP = 253;
const LEARNED = 255;

/**
 * Picks by the number in `content` which member of the message becomes which member of the lock:
 * `{ content: 2, action: 1 }` changes `security` to 1. An unlisted number ends in an empty change.
 */
const LOCK_SETTINGS: Record<number, (data: Payload) => Payload> = {
  0: ({ volume }) => ({ volume }),
  1: ({ language }) => ({ language }),
  2: ({ action }) => ({ security: action }),
  3: ({ action }) => ({ doubleCheck: action }),
};

export const lockCommands: Commands = {
  'setting/sys/cfg': (call) => {
    const { home, serial, action, data, answer } = call;
    // Learning sends its own answers step by step, so it leaves before the plain answer below.
    if (action === 'remoteAddKey') return learnKey(call, data.keyInfo as Payload);
    answer();
    // One message may carry both `stay_mode` and `content`; each is then a change of its own.
    if (data.stay_mode !== undefined) home.change(serial, { stay_mode: data.stay_mode });
    if (data.content !== undefined)
      home.change(serial, LOCK_SETTINGS[Number(data.content)]?.(data) ?? {});
  },
  'setting/sys/query': ({ home, serial }) => home.reportState(serial),
  'key/app/sync': ({ home, serial }) => home.reportState(serial),
  'key/app/delete': ({ answer }) => answer(),
  'device/cfg': ({ home, serial, data, answer }) => {
    answer();
    home.change(serial, data.payload as Payload);
  },
  'setting/webrtc/cfg': ({ home, serial, data, answer }) =>
    void home.door(serial)?.camera?.receive(data, (message) => answer({ ...message })),
};

/** Only the video lock learns on the app's word. A fingerprint takes eight presses; every other key comes at once. */
function learnKey({ home, serial, answer }: Call, { source, active }: Payload): void {
  if (home.things[serial].lock?.type !== 'Lock_K481') return;
  // The name of the timer is what ties this to a learning under way; it must match the one used
  // below.
  if (!active) return home.timers.cancel(`learn ${serial}`);
  // Other keys start with the count full, so their first step already reports LEARNED. A
  // fingerprint counts 1 to 8 in eight steps and is learned in the ninth.
  let count = source === FINGERPRINT ? 0 : PRESSES;
  const next = () => {
    // Read anew at every step, so a fault set halfway still ends the learning.
    const result = home.faults.enrolmentEnds;
    if (result !== undefined) return answer({ step: GIVEN_UP, source, result });
    if (count < PRESSES) {
      answer({ step: PRESSED, source, result: 0, count: ++count });
      return home.timers.laterFor(`learn ${serial}`, STEP, next);
    }
    // The key is stored only here, so a learning that was cancelled or given up leaves none
    // behind.
    home.addLockKey(serial, String(source));
    answer({ step: LEARNED, source, result: 0, count });
  };
  home.timers.laterFor(`learn ${serial}`, STEP, next);
}

export const socketCommands: Commands = {
  /** One new device of each type waits to be found, the same by every socket, until it has joined. */
  'device/discovery': ({ home, serial, answer }) => {
    const data = MESH_TYPES.map((type) => {
      const last = home.newInMesh[type];
      // The address is kept by type on the home, not by socket, which is why all sockets find the
      // same device. Once that address belongs to a device of the home, the next search draws a
      // new one.
      const mac = (home.newInMesh[type] = last && !home.device(last) ? last : home.nextMac());
      return { type, mac, gateway: serial };
    });
    home.timers.laterFor(`search ${serial}`, STEP, () =>
      answer({ data }, 'device/discovery/result'),
    );
  },
  'device/confirm': ({ home, serial, data, answer }) => {
    const mac = String(data.mac);
    home.timers.laterFor(`join ${mac}`, STEP, () => {
      // The device exists before the result is told, so whoever hears of it can address it at
      // once.
      home.addDevice(serial, newDevice(mac, String(data.type)));
      answer({ mac, type: data.type }, 'device/confirm/result');
    });
  },
  'device/ctrl': ({ home, action, data }) => {
    if (action !== 'switchBind') home.operate(String(data.id), data.payload as Payload);
  },
  'device/cfg': ({ home, data, answer }) => {
    const device = home.device(String(data.id));
    // Answers even when the id is unknown; only the settings are skipped then.
    answer();
    if (device) configureDevice(home, device, data.payload as Payload);
  },
  'device/query': ({ home, serial }) => home.reportState(serial),
};

export const productCommands: Commands = {
  /** The track socket hears no new device from where it hangs. */
  'device/discovery': ({ home, serial, answer }) =>
    home.timers.laterFor(`search ${serial}`, 2 * STEP, () =>
      answer({ data: [] }, 'device/discovery/result'),
    ),
  'device/cfg': ({ home, serial, data }) => home.change(serial, data),
  'device/query': ({ home, serial }) => home.reportState(serial),
};
