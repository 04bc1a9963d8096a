/*
 * Makes the record of a new device from nothing but its id and type. Small factories build the
 * payloads, one table pairs a type with its model and factory, and a second holds members that lie
 * beside the payload; newDevice looks the type up in both and merges what it finds. Payloads come
 * from functions, so two devices don't share nested objects, and the constant members are cloned
 * for the same reason. A type in neither table still gets a record, with an empty payload.
 */
import type { DeviceRecord, Payload } from './records.ts';

/** What a device of each type holds when it is new. */

const off = (channels: number): Payload => ({
  status: Object.fromEntries(Array.from({ length: channels }, (_, index) => [index + 1, 0])),
});

/** How bright the little lights on its face are. */
const LEDS = { day: 80, night: 20 };

/**
 * Channels count from 1, so wallSwitch(2) has the status { 1: 0, 2: 0 }, with the light levels and
 * powerOnBehavior lying flat beside it.
 */
const wallSwitch = (channels: number): Payload => ({
  ...off(channels),
  ...LEDS,
  powerOnBehavior: 2,
});

/**
 * Keys lie at the top of the payload, not under status: noKeyBound(2) gives { 1: {…}, 2: {…} }.
 * The settings code looks a key up as payload[channel], so a wrapper around them would hide what
 * is bound.
 */
const noKeyBound = (keys: number): Payload =>
  Object.fromEntries(
    Array.from({ length: keys }, (_, index) => [
      index + 1,
      { bindDstAddr: '', bindDstEp: 0, bindFunc: 0, sceneId: 0, mode: 0 },
    ]),
  );

/**
 * Everything is filed under channel 1, the same place where configureDevice writes a motor's Mode.
 * The settings are texts, while status holds a number.
 */
const motor = (): Payload => ({
  status: { 1: 1 },
  Mode: {
    1: { Level: '0', RunMode: '0', ManualSet: '1', WeakSwitchMode: '1', StrongSwitchMode: '1' },
  },
});

/**
 * A climate unit has one plain status number instead of a map by channel, and its temperatures are
 * texts with two decimals. The same object is used flat for a single unit and nested in a
 * thermostat that drives two.
 */
const airConditioner = (): Payload => ({
  status: 0,
  workMode: 3,
  fanMode: 1,
  deflector: 1,
  targetTemperature: '26.00',
  SleepMode: 0,
  ThemorstatESM: 0,
  errorCode: '00',
  brand: 4,
  HCSwitchingRight: 1,
  SpeedMode: 5,
});

/**
 * Its roomTemperature doesn't clash with the temperature that wallPanel adds, so a FloorHeating
 * payload holds both.
 */
const floorHeating = (): Payload => ({
  status: 0,
  targetTemperature: '22.00',
  roomTemperature: '20.50',
  SleepMode: 0,
  ThemorstatESM: 0,
  errorCode: '00',
});

/**
 * A thermostat keeps this fanMode of 2. The FreshAir type sets 1 after the spread, and the later
 * value wins.
 */
const freshAir = (): Payload => ({
  status: 0,
  systemMode: 0,
  fanMode: 2,
  bypassStatus: 0,
  SleepMode: 0,
  filterAlarmStatus: 0,
  errorCode: '00',
});

/** What a panel on the wall reports beside the state of the unit that it drives. */
const wallPanel = (): Payload => ({ temperature: '24.50', childLock: 0, standbyLevel: 30 });

/**
 * The maps share the same channel numbers, so light(2) has lightLevel { 1: 60, 2: 60 }. Each
 * channel gets its own empty object for scenes, since scenes are filed by channel and then by
 * index.
 */
const light = (channels = 1): Payload => ({
  ...off(channels),
  lightLevel: Object.fromEntries(Array.from({ length: channels }, (_, index) => [index + 1, 60])),
  lightTemp: Object.fromEntries(Array.from({ length: channels }, (_, index) => [index + 1, 50])),
  lightScene: Object.fromEntries(Array.from({ length: channels }, (_, index) => [index + 1, {}])),
});

/** Its channels are set up for lamps that can be dimmed. */
const dimmer = (channels = 1): Payload => ({
  ...light(channels),
  ...LEDS,
  workMode: Object.fromEntries(Array.from({ length: channels }, (_, index) => [index + 1, 1])),
});

const meteredSocket = (channels: number): Payload => ({
  ...off(channels),
  ...LEDS,
  powerCurrent: 0,
  powerCumulation: 148_200,
});

const detector = (): Payload => ({ firstAlarm: 0 });

const litDetector = (): Payload => ({ ...detector(), ledStatus: 1 });

/**
 * The detectors build on each other: this one ends up with firstAlarm 0 and ledStatus 1 from the
 * simpler ones, and adds two settings of its own.
 */
const presenceDetector = (): Payload => ({ ...litDetector(), sensitivity: 1, lightThreshold: 300 });

/**
 * Keys must match the type exactly, case included. A type without modelId yields a record without
 * that member. The factory is called once for each new device; of these, IRControl alone uses the
 * id, so "ab12" gets the RegistrationCode "IRAB12".
 */
const KINDS: Record<string, { modelId?: string; payload: (id: string) => Payload }> = {
  Switch_1gang: { modelId: 'ZEL001', payload: () => wallSwitch(1) },
  Switch_2gang: { modelId: 'ZEL002', payload: () => wallSwitch(2) },
  Switch_3gang: { modelId: 'ZEL003', payload: () => wallSwitch(3) },
  SceneSwitch: { payload: () => noKeyBound(1) },
  SceneSwitch_2gang: { modelId: 'ZEL004', payload: () => ({ ...noKeyBound(2), ...LEDS }) },
  SceneSwitch_4gang: { modelId: 'ZEL005', payload: () => ({ ...noKeyBound(4), ...LEDS }) },
  SceneSwitch_6gang: { modelId: 'ZEL006', payload: () => ({ ...noKeyBound(6), ...LEDS }) },
  Socket_1gang: { modelId: 'ZEL007', payload: () => meteredSocket(1) },
  Socket_3gang: { modelId: 'ZEL008', payload: () => ({ ...off(2), ...LEDS }) },
  Curtain_1gang: { modelId: 'ZEL013', payload: () => ({ status: { 1: 1 }, ...LEDS }) },
  Curtain_2gang: { modelId: 'ZEL014', payload: () => ({ status: { 1: 1, 2: 1 }, ...LEDS }) },
  CurtainMotorAuxSwitch_1gang: { payload: () => noKeyBound(1) },
  CurtainMotorAuxSwitch_2gang: { payload: () => noKeyBound(2) },
  AuxiliarySwitch_1gang: { payload: () => ({ ...noKeyBound(1), ...LEDS, sceneBind: {} }) },
  AuxiliarySwitch_2gang: { payload: () => ({ ...noKeyBound(2), ...LEDS, sceneBind: {} }) },
  AuxiliarySwitch_3gang: { payload: () => ({ ...noKeyBound(3), ...LEDS, sceneBind: {} }) },
  IRControl: { payload: (id) => ({ RegistrationCode: `IR${id.toUpperCase()}`, Key: '' }) },
  CurtainMotor: { payload: motor },
  curtainMotor_electrify: { payload: motor },
  curtainMotor_battery: { payload: motor },
  PLC_CurtainMotor: { payload: motor },
  AirCondition: { modelId: 'ZEL016', payload: () => ({ ...airConditioner(), ...wallPanel() }) },
  FloorHeating: { modelId: 'ZEL018', payload: () => ({ ...floorHeating(), ...wallPanel() }) },
  FreshAir: { modelId: 'ZEL017', payload: () => ({ ...freshAir(), ...wallPanel(), fanMode: 1 }) },
  ThermostatMulti: {
    modelId: '_TZE284_ksubawat_05',
    // Both units have status, fanMode, SleepMode and errorCode, so each is nested under its own
    // name. Spread flat, the second would overwrite the first. The panel's own values stay at the
    // top.
    payload: () => ({
      ...wallPanel(),
      support: 5,
      AirCondition: airConditioner(),
      FreshAir: freshAir(),
    }),
  },
  ThermostatDual: {
    modelId: '_TZE284_ksubawat_04',
    // Nested for the same reason: here status and targetTemperature would collide too.
    payload: () => ({
      ...wallPanel(),
      support: 3,
      AirCondition: airConditioner(),
      FloorHeating: floorHeating(),
    }),
  },
  Light_1gang: {
    payload: () => ({
      ...light(),
      onGradient: { 1: 1000 },
      offGradient: { 1: 1000 },
      noDisturbMode: { 1: 0 },
    }),
  },
  Dimmer_Switch_1gang: { modelId: '_TZ321A_zxw8cpc9', payload: () => dimmer() },
  Dimmer_Switch_2gang: { modelId: '_TZ321A_f3z0jukr', payload: () => dimmer(2) },
  light: { payload: () => light() },
  PIRSensor: { payload: detector },
  DoorSensor: { payload: detector },
  HumanPresenceSensor: { modelId: 'HS8OS-EF1-3.0', payload: presenceDetector },
  InfraredCurtainDetector: { modelId: 'HS8MIS-EF1-3.0', payload: presenceDetector },
  SmokeDetector: { modelId: 'HS8SA-EF1-3C', payload: litDetector },
  CombustibleGasDetector: { modelId: 'JT-HS8CG-EF1-3.0', payload: litDetector },
  WaterDetector: {
    modelId: 'WaterSensor2-EF-3.0',
    payload: () => ({ firstAlarm: 0, secondAlarm: 0 }),
  },
  FallDetector: {
    payload: () => ({ firstAlarm: 1, installationMethod: 0, ledStatus: 1, sensitivity: 2 }),
  },
  SosSensor: { modelId: 'HS8EB-86-EF1-3.0', payload: () => ({ ...detector(), ...LEDS }) },
  AudibleAndVisualAlarm: {
    modelId: 'WarningDevice-EF-3.0',
    payload: () => ({ SilentFlag: 1, warningMode: 1, maxDuration: 180 }),
  },
  AirQualitySensor: {
    modelId: 'HS8AQ-EF1-3.0',
    // Readings are numbers, unlike the texts of the climate units. They start within the limits
    // that follow: 612 is below 2000, 22.4 lies between 5 and 35, and 47 between 20 and 80.
    payload: () => ({
      CO2MeasuredValue: 612,
      PM25MeasuredValue: 14,
      Temperature: 22.4,
      Humidity: 47,
      AQI: 1,
      ledStatus: 1,
      silentMode: 0,
      CO2MeasuredValueUpper: 2000,
      PM25MeasuredValueUpper: 150,
      TemperatureLower: 5,
      TemperatureUpper: 35,
      HumidityLower: 20,
      HumidityUpper: 80,
    }),
  },
  ThirdPartyDevice: { payload: () => ({ status: { 1: 0 } }) },
  oxa_mulfun_panel: { payload: () => ({ ...off(4) }) },
  MODBUS: { modelId: 'ZEL2P', payload: () => ({}) },
  group: { payload: () => light() },
  TrackSocket: { modelId: 'WIFI001', payload: () => ({}) },
  BlemeshGateway: { modelId: 'VELTAPRO001', payload: () => ({ status: 0, day: 60, night: 20 }) },
  TouchPanelGateway: { payload: () => ({ ...off(2), ...LEDS }) },
  SwitchGateway: { modelId: 'VELTAPRO007', payload: () => ({ ...off(2), ...LEDS }) },
  nonSwitch_1gang: { payload: () => off(1) },
  nonSwitch_2gang: { payload: () => off(2) },
  nonSwitch_3gang: { payload: () => off(3) },
  BlemeshSwitch_1gang: { modelId: 'VELTAPRO002', payload: () => off(1) },
  BlemeshSwitch_2gang: { modelId: 'VELTAPRO003', payload: () => off(2) },
  BlemeshSwitch_3gang: { modelId: 'VELTAPRO004', payload: () => off(3) },
  BlemeshFreeLocationSwitch_1gang: { modelId: 'VELTAPRO005', payload: () => ({}) },
  BlemeshFreeLocationSwitch_2gang: { modelId: 'VELTAPRO006', payload: () => ({}) },
};

/** What lies beside the payload of some types. */
const MEMBERS: Record<string, Partial<DeviceRecord>> = {
  MODBUS: {
    translate: {
      Frequency: { value: 50 },
      Active_Energy_A: { value: 1284.6 },
      Active_Power_A: { value: 342.5 },
      Temperature_A: { value: 31.2 },
      Voltage_A: { value: 229.8 },
      Current_A: { value: 1.5 },
      Status: { Closed: 1, Tripped: 0, Manual_Trip_Status: 0 },
    },
  },
  SmartRCBO: {
    voltage_rms: 230.1,
    current_rms: 2.4,
    freq_average: 50,
    active_power_ave: 541,
    reactive_power_ave: 37,
    max_voltage_ever: 241.7,
    max_current_ever: 14.8,
    max_active_power_ever: 3390,
    max_reactive_power_ever: 420,
    trip_status: 0,
  },
  Gateway: { ver: '1.7.2' },
  TrackSocket: {
    ver: '1.1.0',
    powerCurrent: 0,
    powerCumulation: 0,
    gearCurrent: 'low',
    maxPowerSetting: '4kW',
    waveEnable: 1,
    waveSensitivity: 1,
    auxLightLatency: 300,
    brilliance: 6,
    colorTemperature: 40,
  },
  BlemeshGateway: { ver: '1.2.4', powerCurrent: 0, powerCumulation: 0, rssiLevel: 2 },
  TouchPanelGateway: { ver: '3.0.8', isMaster: 0, masterconnect: 1, rssiLevel: 2 },
  SwitchGateway: { ver: '2.1.5', isMaster: 0, masterconnect: 1, rssiLevel: 2 },
  HalvoGateway_KQ4: { isMaster: 0, masterconnect: 1 },
};

/**
 * Used for each type whose name starts with "Lock". These have no entry in KINDS, so their state
 * lies beside an empty payload. A doorState of 1 means shut: DoorLock sets 0 when it opens and 1
 * again when it shuts.
 */
const LOCK: Partial<DeviceRecord> = {
  battery: 76,
  doorState: 1,
  volume: 2,
  language: 1,
  security: 0,
  doubleCheck: 0,
  rssiLevel: 2,
  rssi: -61,
  mcuVer: '2.3.0',
  wifiVer: '1.6.2',
};

/** What smart sockets serve over Bluetooth. */
export const MESH_TYPES = [
  'nonSwitch_1gang',
  'nonSwitch_2gang',
  'nonSwitch_3gang',
  'auxSwitch_1gang',
  'auxSwitch_2gang',
  'curtainMotor_electrify',
  'curtainMotor_battery',
  'BlemeshSwitch_1gang',
  'BlemeshSwitch_2gang',
  'BlemeshSwitch_3gang',
  'BlemeshFreeLocationSwitch_1gang',
  'BlemeshFreeLocationSwitch_2gang',
];

/** These have a second firmware, beside that of their radio. */
const HAS_CONTROLLER = /Gateway|Thermostat|AirCondition|FloorHeating|FreshAir/;

/** A new device as its gateway reports it: online, everything off, nothing bound. */
export function newDevice(id: string, type: string): DeviceRecord & { id: string } {
  // An unknown type gives undefined here, and the optional chaining below turns that into no
  // modelId and an empty payload. The place in MESH_TYPES decides the pid: BlemeshSwitch_1gang has
  // index 7 and gets "7008", so putting a type in before it would shift that number. Members are
  // spread before payload, so the payload from KINDS stands.
  const kind = KINDS[type];
  return {
    id,
    type,
    ...(kind?.modelId && { modelId: kind.modelId }),
    ...(MESH_TYPES.includes(type) && { mac: id, pid: String(7001 + MESH_TYPES.indexOf(type)) }),
    alive: 1,
    version: MESH_TYPES.includes(type)
      ? '1.2.0'
      : { DateCode: '10203', ...(HAS_CONTROLLER.test(type) && { mcuVer: '1.2.0' }) },
    ...structuredClone(type.startsWith('Lock') ? LOCK : MEMBERS[type]),
    payload: kind?.payload(id) ?? {},
  };
}
