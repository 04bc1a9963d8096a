import { Device } from '@capacitor/device';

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
    Device.getId(),
    Device.getInfo(),
  ]);
  return {
    uuid: identifier,
    // Tablets are the devices whose shorter side has 600 points or more.
    isPad: Math.min(screen.width, screen.height) >= 600,
    manufacturer,
    model,
    platform,
    version: osVersion,
  };
}
