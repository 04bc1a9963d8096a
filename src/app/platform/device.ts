/*
 * Gathers what the phone tells of its identity and system into one plain object, through the
 * Device plug-in or its simulation.
 */
import type { DevicePlugin } from '@capacitor/device';
import { phonePlugin } from './phone';

const device = phonePlugin<DevicePlugin>(
  'Device',
  SIMULATED_PHONE && (() => import('./simulated/device').then((m) => new m.SimulatedDevice())),
);

export interface PhoneInfo {
  uuid: string;
  isPad: boolean;
  manufacturer: string;
  model: string;
  platform: string;
  /** Of the operating system. */
  version: string;
}

export async function phoneInfo(): Promise<PhoneInfo> {
  // Both questions go out together; if either fails, so does the whole call.
  const [{ identifier }, info] = await Promise.all([device.getId(), device.getInfo()]);
  // The shorter side counts, so turning the device changes nothing: 800 × 1280 is a tablet, 844 ×
  // 390 is not.
  return {
    uuid: identifier,
    // Where both systems draw the line between phone and tablet.
    isPad: Math.min(screen.width, screen.height) >= 600,
    manufacturer: info.manufacturer,
    model: info.model,
    platform: info.platform === 'ios' ? 'iOS' : 'Android',
    version: info.osVersion,
  };
}
