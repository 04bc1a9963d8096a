import { phonePlugin } from './phone';

/** Android's own names; iOS has the others. */
export type Permission =
  | `android.permission.${AndroidPermission}`
  | 'camera'
  | 'photos'
  | 'microphone'
  | 'notifications'
  | 'location'
  | 'bluetooth';

export type AndroidPermission =
  | 'CAMERA'
  | 'RECORD_AUDIO'
  | 'WRITE_EXTERNAL_STORAGE'
  | 'ACCESS_FINE_LOCATION'
  | 'BLUETOOTH_SCAN'
  | 'BLUETOOTH_CONNECT'
  | 'SYSTEM_ALERT_WINDOW';

export interface PermissionsPlugin {
  /** Whether the app holds the permission; asks nobody. */
  check(options: { permission: Permission }): Promise<{ granted: boolean }>;
  /** Has the system ask the user for those that are missing, unless they were refused for good. */
  request(options: { permissions: Permission[] }): Promise<{ granted: boolean }>;
  /** Opens Android's page on which the user lets the app draw over others. */
  openOverlaySettings(): Promise<void>;
}

export const permissions = phonePlugin<PermissionsPlugin>(
  'Permissions',
  SIMULATED_PHONE &&
    (() => import('./simulated/permissions').then((m) => new m.SimulatedPermissions())),
);
