import type { DevicePlugin } from '@capacitor/device';
import { phonePlugin } from './phone';

const device = phonePlugin<DevicePlugin>(
  'Device',
  SIMULATED_PHONE && (() => import('./simulated/phone-info').then((m) => new m.SimulatedDevice())),
);

/** What the cloud and the app need to know of the phone. */
export interface PhoneInfo {
  uuid: string;
  /** Any tablet. */
  isPad: boolean;
  manufacturer: string;
  model: string;
  platform: string;
  /** Of the operating system. */
  version: string;
}

export async function readPhoneInfo(): Promise<PhoneInfo> {
  const [{ identifier }, { manufacturer, model, platform, osVersion }] = await Promise.all([
    device.getId(),
    device.getInfo(),
  ]);
  return {
    uuid: identifier,
    // Tablets are the devices whose shorter side has 600 points or more.
    isPad: Math.min(screen.width, screen.height) >= 600,
    manufacturer,
    model,
    platform: platform === 'ios' ? 'iOS' : 'Android',
    version: osVersion,
  };
}
