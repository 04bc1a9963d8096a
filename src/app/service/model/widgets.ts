export type WidgetCardType =
  'android_device_1' | 'android_device_2' | 'android_scene_1' | 'ios_device' | 'ios_scene';

/** A key of a home-screen widget: a device, one channel of it, an infrared remote, or a scene. */
export interface WidgetItem {
  id: string | number;
  name: string;
  icon?: string;
  type?: string;
  switchIndex?: number;
  irDeviceId?: string;
}

export interface WidgetCard {
  type: WidgetCardType;
  items: WidgetItem[];
}

export interface WidgetSensor {
  id: string;
  name: string;
  icon: string;
  type: string;
  /** The index of the room's floor. */
  floor: number;
  room: string;
}

/** What the home-screen widgets of one home hold. */
export interface WidgetConfig {
  homeId: string;
  homeName?: string;
  ios: { cards: WidgetCard[] };
  android_os: { cards: WidgetCard[] };
  sensor: WidgetSensor[];
}

/** The widgets of all homes, by home id. */
export type WidgetConfigs = Record<string, WidgetConfig>;

/** Makes a home's changed record of the one that the cloud has, if it has any. The very same one isn't written. */
export type WidgetChange = (stored?: WidgetConfig) => WidgetConfig | undefined;
