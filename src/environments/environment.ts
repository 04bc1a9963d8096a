import { build, type BuildSettings } from './build';

/** What every build shares. */
const common = {
  root: 'SH-App',
  ws: 'ws://192.168.1.1:7681',
  xgActionType: {
    lowBattery: 'lowBattery',
    logout: 'logout',
    unbind: 'unbindGateway',
    exit: 'exit',
    lock_event: 'lock_event',
    sps_overload: 'sps_overload',
    ipc_doorlock: 'videolock',
  },
  equipmentBroadcast: 'RivudOvuzEquipment',
  deviceBroadcast: 'RivudOvuzDevice',
  sceneBroadcast: 'RivudOvuzScenes',
  securityBroadcast: 'RivudOvuzSecurity',
} as const;

/** With an empty passphrase, anybody could read what the phone has stored: the compiler refuses it. */
const own: (typeof build)['AES_KEY'] extends '' ? 'AES_KEY must not be empty' : BuildSettings =
  build;

/** The app's settings: read-only, fixed for the whole run. */
export const environment: Readonly<typeof common & BuildSettings> = { ...common, ...own };
