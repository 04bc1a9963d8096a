import type { DeviceType } from '../device/device-types';

/** A value for each channel of a device, by the channel's number from 1. */
export type PerChannel<Value = number> = Partial<Record<string, Value>>;

/** The ids that devices had, each with the one that it has now. */
export type NewIds = ReadonlyMap<string, string>;

/** A measurement as the device reports it: a number, or its text. */
export type Reading = number | string;

/**
 * What a device is or does just now. Few fields exist on every type, and some mean different things:
 * a panel names the payload of its own type, as in `DeviceRecord<LightPayload>`.
 */
export interface DevicePayload {
  /** On or off: of the device, or of each of its channels. */
  status?: PerChannel | number;
  workMode?: PerChannel | number | string;
  fanMode?: number | string;

  // Lights and dimmers: 0 to 100 for each channel.
  lightLevel?: PerChannel;
  lightTemp?: PerChannel;
  lightScene?: PerChannel<PerChannel<LightScene>>;
  /** 1: stays off when the power comes back. */
  noDisturbMode?: PerChannel;
  /** How long it fades in and out, in ms. */
  onGradient?: PerChannel;
  offGradient?: PerChannel;

  /** The parts of a split thermostat: 1 air conditioner, 2 floor heating, 4 fresh air, summed. */
  support?: number;
  AirCondition?: AirConditionState;
  FloorHeating?: FloorHeatingState;
  FreshAir?: FreshAirState;
  /** Measured in the room, in °C. */
  temperature?: Reading;
  childLock?: number;
  /** The screen's brightness at rest, 0 to 100. */
  standbyLevel?: number;

  // Curtains and their motors.
  Mode?: PerChannel<CurtainMotorMode>;
  MotorType?: PerChannel<string>;
  RunMode?: PerChannel<string>;

  // Sensors and sirens.
  /** Low when present and not 0. */
  batteryLevel?: Reading;
  /** 0 while the device's alarm sounds. */
  SilentFlag?: number;
  /** 1 while a sensor notices what it watches for, 2 while somebody lies on the floor. */
  firstAlarm?: number;
  CO2MeasuredValue?: Reading;
  PM25MeasuredValue?: Reading;
  Temperature?: Reading;
  Humidity?: Reading;
  AQI?: Reading;
  installationMethod?: number;
  ledStatus?: number;
  /** 1 low, 2 high; 0 switches a fall detector off. */
  sensitivity?: number;
  silentMode?: number;
  /** In lux: above it a presence detector starts no automation. */
  lightThreshold?: number;
  /** Beyond these an air-quality sensor sounds. */
  CO2MeasuredValueUpper?: number;
  PM25MeasuredValueUpper?: number;
  TemperatureLower?: number;
  TemperatureUpper?: number;
  HumidityLower?: number;
  HumidityUpper?: number;
  /** A siren's sound, and for how many seconds it lasts. */
  warningMode?: number;
  maxDuration?: number;

  /** Switches, when the power comes back: 0 off, 1 on, 2 as before. */
  powerOnBehavior?: number;

  /** Sockets: in watts, and in watt-hours since the device was new. */
  powerCurrent?: Reading;
  powerCumulation?: Reading;

  // Gateways. The panel's screen settings are JSON texts.
  ipAddress?: string;
  ip?: string;
  day?: number;
  night?: number;
  mainParams?: string;
  sortScene?: string;
  sortDevice?: string;
  rs485_configs?: RS485Config[];

  // Infrared hubs: their account at the code library.
  RegistrationCode?: string;
  Key?: string;

  /** Bluetooth devices tell it channel by channel; no screen shows it. */
  band?: PerChannel<unknown>;
  /** The scenes that the keys of an auxiliary switch run. */
  sceneBind?: PerChannel<{ sceneId?: number }>;
  /** What each key of a scene switch or an auxiliary switch is bound to. */
  [key: number]: KeyBinding | undefined;
}

/** 0 sleep, 1 entertainment, 2 and 3 the user's own. */
export interface LightScene {
  name?: string;
  modeId?: number;
  level?: number;
  temp?: number;
}

/** Wall switches, sockets and curtain switches. */
export interface ChannelPayload extends DevicePayload {
  status?: PerChannel;
}

export interface LightPayload extends ChannelPayload {
  workMode?: PerChannel;
}

/** A thermostat of one function; the parts of a split one keep the same fields one level deeper. */
export interface ThermostatPayload
  extends DevicePayload, AirConditionState, FloorHeatingState, FreshAirState {
  status?: number;
  workMode?: number;
  fanMode?: number;
}

export interface AirConditionState {
  status?: number;
  workMode?: number;
  fanMode?: number;
  deflector?: number;
  targetTemperature?: Reading;
  SleepMode?: number;
  ThemorstatESM?: number;
  errorCode?: string;
  /** The make of the air conditioner, which decides the temperatures that can be set. */
  brand?: Reading;
  HCSwitchingRight?: number;
  /** How many fan speeds the unit has. */
  SpeedMode?: number;
}

export interface FloorHeatingState {
  status?: number;
  targetTemperature?: Reading;
  roomTemperature?: Reading;
  SleepMode?: number;
  ThemorstatESM?: number;
}

export interface FreshAirState {
  status?: number;
  systemMode?: number;
  fanMode?: number;
  bypassStatus?: number;
  /** 1 when the filter needs replacing. */
  filterAlarmStatus?: number;
  SleepMode?: number;
  targetTemperature?: Reading;
  errorCode?: string;
}

/** All values are texts of numbers. */
export interface CurtainMotorMode {
  /** 0 to 100; anything else means that the motor isn't calibrated. */
  Level?: string;
  RunMode?: string;
  ManualSet?: string;
  CalibrateMode?: string;
  StrongSwitchMode?: string;
  WeakSwitchMode?: string;
  /** "1" while the motor knows this end of its way. */
  UpperLimit?: string;
  LowerLimit?: string;
}

export interface KeyBinding {
  /** One device or light group; the key of a curtain switch lists its motors. */
  bindDstAddr?: string | string[];
  /** 1 a group, 3 a device. */
  bindDstMode?: number;
  bindDstEp?: number;
  bindFunc?: number;
  sceneId?: number;
  mode?: number;
}

/** What runs on one serial port of the wired gateway. */
export interface RS485Config {
  port: number;
  lib: string;
  devices: RS485Device[];
}

export interface RS485Device {
  rs485_addr: string;
  type: string;
  name: string;
  icon: string | null;
  room_id: string;
}

/**
 * One device of the home. The comments name the types that have a field where not all do.
 * A gateway newer than the app may report a type that is not in the list: the tables then know nothing of it.
 */
export interface DeviceRecord<Payload extends DevicePayload = DevicePayload> {
  id: string;
  /** Empty for a Bluetooth device of which no more than a report is known. */
  type: DeviceType | 'SubGateway_COO' | '';
  /** On the parts of a split thermostat: the type that the gateway knows. */
  realType?: DeviceType;
  modelId?: string;
  model?: string;
  name?: string;
  /** An icon's name, or the JSON text of a list with the name and icon of each channel. */
  icon?: string;
  /** 1 online, 0 offline. */
  alive?: number;
  /** The gateway or smart socket that serves the device. */
  gateway?: string;
  /** The Zigbee sub-gateway that the device is bound to. */
  gatewayId?: string;
  payload?: Payload;
  /** Bluetooth devices have one text. */
  version?: DeviceVersion | string;
  ver?: string;
  mac?: string;
  pid?: string;
  category?: string;

  // Gateways.
  isMaster?: number;
  masterconnect?: number;

  // Signal strength, 0 to 2; `rssi` is in dBm.
  rssiLevel?: number;
  lqiLevel?: number;
  signalList?: { gatewayId: string; signalIntensity: number }[];
  rssi?: number;

  // Smart sockets and track sockets.
  powerCurrent?: Reading;
  powerCumulation?: Reading;
  gearCurrent?: 'low' | 'middle' | 'high';
  maxPowerSetting?: Reading;
  waveEnable?: number;
  waveSensitivity?: Reading;
  auxLightLatency?: Reading;
  colorTemperature?: number;
  brilliance?: number;

  // Locks.
  /** The lock's id on the Tuya platform. */
  iotId?: string;
  battery?: Reading;
  doorState?: Reading;
  security?: Reading;
  doubleCheck?: number;
  language?: number;
  volume?: number;
  stay_mode?: Reading;
  mcuSN?: string;
  wifiVer?: string;
  mcuVer?: string;
  streamVer?: string;
  Sleep?: number;
  startTime?: string;
  endTime?: string;

  // Circuit breakers.
  translate?: Partial<Record<string, { value?: Reading } & Partial<Record<string, unknown>>>>;
  voltage_rms?: Reading;
  current_rms?: Reading;
  freq_average?: Reading;
  active_power_ave?: Reading;
  reactive_power_ave?: Reading;
  max_voltage_ever?: Reading;
  max_current_ever?: Reading;
  max_active_power_ever?: Reading;
  max_reactive_power_ever?: Reading;
  /** 0 while power flows. */
  trip_status?: Reading;

  // Infrared remotes, which are kept on a hub.
  irDeviceId?: string;
  rid?: string;
  roomId?: string;
  typeId?: string;
  brandId?: string;
  brandName?: string;
  /** Learned keys; one with `replace_key` stands for that key of the code library. */
  command?: { id: string; name: string; replace_key?: string }[];
  commandId?: string;
}

export interface DeviceVersion {
  /** Firmware of the radio. */
  DateCode?: string;
  /** Firmware of the device's own controller. */
  mcuVer?: string;
}

/**
 * The gateway through which the home's commands go. After it was reached on the local network
 * it may have no `id`: its serial number is then in `sn`.
 */
export type MainGateway = Omit<DeviceRecord, 'id'> & { id?: string; sn?: string };

export const serialOf = (gateway: MainGateway | undefined) => gateway?.id ?? gateway?.sn;

/** One channel of a device, as an entry of its own with the channel's name and icon. */
export interface Equipment extends DeviceRecord {
  /** From 1; devices that are shown as a whole have none. */
  switchIndex?: number;
}

/** An entry of the list that the icon field of a device with channels or parts may hold. */
export interface ChannelIcon {
  name: string;
  icon: string;
}
