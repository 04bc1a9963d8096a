/** The families through which screens and rules treat many types alike. */
export type DeviceGroup =
  | 'switch'
  | 'socket'
  | 'sensor'
  | 'scene'
  | 'curtain'
  | 'auxiliary'
  | 'infrared'
  | 'device'
  | 'lock'
  | 'gateway'
  | 'sps'
  | 'light';

/** How commands reach a device. */
export type Road =
  /** Through the home's gateway. */
  | 'gateway'
  /** By Bluetooth, through a smart socket. */
  | 'mesh'
  // The others have Wi-Fi of their own, and each its own topics.
  | 'smartSocket'
  | 'lock'
  | 'wifi'
  | 'panel';

export type Trait =
  /** Sticks to any wall, and is shown as one channel however many keys it has. */
  | 'freeLocation'
  /** Moves a curtain. */
  | 'motor'
  /** A wall switch whose keys are bound to curtain motors. */
  | 'motorSwitch'
  /** A lock with a Tuya module. */
  | 'tuya'
  /** Of another maker. */
  | 'thirdParty'
  /** Switches off when too much is drawn, and keeps a history of it. */
  | 'overload'
  /** A sensor that tells whether somebody is there. */
  | 'seesPeople'
  /** A sensor that knows a single danger, such as smoke. */
  | 'detector'
  /** A touch panel can show its readings on its home screen. */
  | 'readings'
  /** Can't answer when an installer has the devices of a house report one by one. */
  | 'noRollCall'
  /** The user can't choose its icon. */
  | 'fixedIcon'
  /** Shown with the picture of its type, whatever its `icon` holds. */
  | 'typeIcon'
  /** The picker offers it for the mains and for batteries. */
  | 'twoForms'
  // What the scenes that the app suggests ask for: a lamp to light, a climate to set, a plug to switch off.
  | 'lamp'
  | 'climate'
  | 'plug';

export interface DeviceTypeRow {
  group?: DeviceGroup;
  /** Without one, through the gateway. */
  road?: Road;
  /** The panel that its card opens. Without one, the card opens the device's detail page. */
  card?: string;
  /** The panel that a link opens, where it isn't the card's. */
  link?: string;
  /** The name of its drawing in `components/icon/pictures.ts`. */
  picture: string;
  /** The model ids by which a device is known to be of this type. */
  models?: readonly string[];
  /** The model id that a house template expects of it, where it isn't the first of `models`. */
  planned?: string;
  /** The type with which it shares the names that its devices get at first, "Light" or "Curtain". */
  named?: string;
  is?: readonly Trait[];
}

// What the rows of a family share.
const wallSwitch = {
  group: 'switch',
  card: 'switch-1gang',
  named: 'Switch_1gang',
  is: ['lamp'],
} as const;
const meshSwitch = { ...wallSwitch, road: 'mesh' } as const;
const freeSwitch = {
  group: 'switch',
  road: 'mesh',
  named: 'auxSwitch_1gang',
  is: ['freeLocation'],
} as const;
const dimmer = { group: 'switch', card: 'light', planned: '' } as const;
const auxiliary = { group: 'auxiliary', card: 'auxiliary-switch' } as const;
const sceneSwitch = { group: 'scene', card: 'remote-controller', is: ['noRollCall'] } as const;
const socket = { group: 'socket', card: 'socket' } as const;
const meteredSocket = { ...socket, is: ['overload', 'readings', 'plug'] } as const;
const curtainSwitch = { group: 'curtain', card: 'curtain', named: 'Curtain_1gang' } as const;
const motor = {
  group: 'device',
  card: 'curtain',
  named: 'Curtain_1gang',
  picture: 'curtains',
  is: ['motor'],
} as const;
const thermostatPart = { group: 'device', is: ['fixedIcon', 'typeIcon', 'climate'] } as const;
const sensor = { group: 'sensor', card: 'pir-sensor' } as const;
const anyLock = { road: 'lock', named: 'Lock', picture: 'lock', planned: '' } as const;
const lock = { ...anyLock, group: 'lock', card: 'lock', is: ['fixedIcon'] } as const;
const tuyaLock = { ...lock, is: ['fixedIcon', 'tuya'] } as const;
const panelGateway = { group: 'gateway', road: 'panel', planned: '', is: ['typeIcon'] } as const;

/**
 * Every kind of device that the app knows, under the word that gateway, cloud and app share. They stand by
 * series, in the order in which the pickers offer them.
 * Links come from the phone's home-screen widgets, which know one panel for each family: that is where `link`
 * differs from `card`.
 */
// prettier-ignore
const SERIES = {
  classic: {
    Gateway_COO: { group: 'gateway', card: 'gateway-panel', picture: 'hub' },
    Switch_1gang: { ...wallSwitch, picture: 'switch-1', planned: 'ZEL001' },
    Switch_2gang: { ...wallSwitch, picture: 'switch-2', planned: 'ZEL002' },
    Switch_3gang: { ...wallSwitch, picture: 'switch-3', planned: 'ZEL003' },
    AuxiliarySwitch_1gang: { ...auxiliary, picture: 'switch-1', is: ['lamp'] },
    AuxiliarySwitch_2gang: { ...auxiliary, picture: 'switch-2', is: ['lamp'] },
    FreshAir: { group: 'device', card: 'fresh-air', picture: 'air-filter', is: ['climate'] },
    FloorHeating: { group: 'device', card: 'floor-heating', picture: 'heating-coil', is: ['climate'] },
    AirCondition: { group: 'device', card: 'air-conditioner', picture: 'thermostat', is: ['climate'] },
    SceneSwitch_2gang: { ...sceneSwitch, picture: 'keys-2', planned: 'ZEL004' },
    SceneSwitch_4gang: { ...sceneSwitch, picture: 'keys-4', planned: 'ZEL005' },
    SceneSwitch_6gang: { ...sceneSwitch, picture: 'keys-6', planned: 'ZEL006' },
    SceneController: { group: 'scene', card: 'remote-controller', picture: 'keys-6' },
    DoorSensor: { ...sensor, picture: 'door' },
    Socket_1gang: { ...socket, picture: 'three-pin', planned: 'ZEL007', is: ['lamp', 'plug'] },
    /** How a five-pin socket is shown; the home holds it as a `Socket_1gang`. */
    Socket_2gang: { link: 'socket', picture: 'five-pin', planned: 'ZEL009', is: ['plug'] },
    Socket_3gang: { ...socket, named: 'Socket_2gang', picture: 'usb', planned: 'ZEL008', is: ['lamp'] },
    Curtain_1gang: { ...curtainSwitch, picture: 'curtain-1', planned: 'ZEL013' },
    Curtain_2gang: { ...curtainSwitch, picture: 'curtain-2', planned: 'ZEL014' },
    CurtainMotorAuxSwitch_1gang: { ...curtainSwitch, picture: 'curtain-1', is: ['motorSwitch'] },
    CurtainMotorAuxSwitch_2gang: { ...curtainSwitch, picture: 'curtain-2', is: ['motorSwitch'] },
    IRControl: { card: 'ir-controller', picture: 'remote', is: ['fixedIcon', 'typeIcon', 'twoForms'] },
    PIRSensor: { ...sensor, picture: 'motion', is: ['seesPeople', 'twoForms'] },
    nonSwitch_1gang: { ...meshSwitch, picture: 'switch-1' },
    nonSwitch_2gang: { ...meshSwitch, picture: 'switch-2' },
    nonSwitch_3gang: { ...meshSwitch, picture: 'switch-3' },
    auxSwitch_1gang: { ...freeSwitch, link: 'switch-1gang', picture: 'switch-1' },
    auxSwitch_2gang: { ...freeSwitch, link: 'switch-1gang', picture: 'switch-2' },
  },
  veltaPro: {
    /** The smart socket. */
    BlemeshGateway: { group: 'sps', road: 'smartSocket', card: 'sps', picture: 'plug', models: ['VELTAPRO001'], is: ['overload', 'readings', 'plug'] },
    BlemeshSwitch_1gang: { ...meshSwitch, picture: 'switch-1', models: ['VELTAPRO002'] },
    BlemeshSwitch_2gang: { ...meshSwitch, picture: 'switch-2', models: ['VELTAPRO003'] },
    BlemeshSwitch_3gang: { ...meshSwitch, picture: 'switch-3', models: ['VELTAPRO004'] },
    BlemeshFreeLocationSwitch_1gang: { ...freeSwitch, card: 'blefree-switch', link: 'switch-1gang', picture: 'switch-1', models: ['VELTAPRO005'] },
    BlemeshFreeLocationSwitch_2gang: { ...freeSwitch, card: 'blefree-switch', link: 'switch-1gang', picture: 'switch-2', models: ['VELTAPRO006'] },
    VeltaSwitch_1gang: { ...wallSwitch, picture: 'switch-1', models: ['_TZ321A_ilwia3d9'] },
    VeltaSwitch_2gang: { ...wallSwitch, picture: 'switch-2', models: ['_TZ321A_769npyyz'] },
    VeltaSwitch_3gang: { ...wallSwitch, picture: 'switch-3', models: ['_TZ321A_lf4e9dfm'] },
    VeltaSceneSwitch_2gang: { ...sceneSwitch, named: 'SceneSwitch_2gang', picture: 'keys-2', models: ['_TZ321A_evnbadad'] },
    VeltaSceneSwitch_4gang: { ...sceneSwitch, named: 'SceneSwitch_4gang', picture: 'keys-4', models: ['_TZ321A_ospq5sia'] },
    VeltaSceneSwitch_6gang: { ...sceneSwitch, named: 'SceneSwitch_6gang', picture: 'keys-6', models: ['_TZ321A_ganqadvi'] },
    VeltaCurtain_1gang: { ...curtainSwitch, picture: 'curtain-1', models: ['_TZ321A_uv3euwe1'] },
    VeltaCurtain_2gang: { ...curtainSwitch, picture: 'curtain-2', models: ['_TZ321A_gj8ogglh'] },
    VeltaSocket_1gang: { ...meteredSocket, named: 'Socket_1gang', picture: 'three-pin', models: ['_TZ321A_fynappgg'] },
    VeltaSocket_2gang: { ...meteredSocket, named: 'Socket_2gang', picture: 'five-pin', models: ['_TZ321A_itzfcbxx'] },
    SwitchGateway: { ...panelGateway, picture: 'switch-2', models: ['VELTAPRO007'] },
    VeltaAirCondition: { ...thermostatPart, named: 'AirCondition', card: 'air-conditioner', picture: 'thermostat', models: ['_TZE284_ksubawat_01', '_TZE284_ksubawat_02', '_TZE200_rpk52nw5'] },
    VeltaFloorHeating: { ...thermostatPart, named: 'FloorHeating', card: 'floor-heating', picture: 'heating-coil', models: ['_TZE284_ksubawat_00'] },
    VeltaFreshAir: { ...thermostatPart, named: 'FreshAir', card: 'fresh-air', picture: 'air-filter', models: ['_TZE284_ksubawat_03'] },
    ThermostatDual: { group: 'device', picture: 'thermostat-box', models: ['_TZE284_ksubawat_04'] },
    ThermostatMulti: { group: 'device', picture: 'thermostat-box', models: ['_TZE284_ksubawat_05', '_TZE284_ksubawat'] },
    Dimmer_Switch_1gang: { ...dimmer, picture: 'dimmer-1', models: ['_TZ321A_zxw8cpc9'] },
    Dimmer_Switch_2gang: { ...dimmer, picture: 'dimmer-2', models: ['_TZ321A_f3z0jukr'] },
    MODBUS: { card: 'circuit-breaker', picture: 'breaker' },
  },
  /** Sensors, and the touch panel. */
  sensors: {
    TouchPanelGateway: { ...panelGateway, picture: 'touch-panel' },
    AirQualitySensor: { group: 'sensor', card: 'air-quality-sensor', picture: 'air-quality', models: ['HS8AQ-EF1-3.0'], is: ['readings'] },
    SosSensor: { link: 'pir-sensor', picture: 'sos', models: ['HS8EB-86-EF1-3.0'] },
    AudibleAndVisualAlarm: { group: 'device', link: 'pir-sensor', picture: 'siren', models: ['WarningDevice-EF-3.0'] },
    WaterDetector: { ...sensor, picture: 'water', models: ['WaterSensor2-EF-3.0'], is: ['detector', 'noRollCall'] },
    HumanPresenceSensor: { ...sensor, picture: 'presence', models: ['HS8OS-EF1-3.0'], is: ['seesPeople'] },
    InfraredCurtainDetector: { ...sensor, picture: 'beam', models: ['HS8MIS-EF1-3.0'], is: ['seesPeople', 'noRollCall'] },
  },
  wired: {
    HalvoGateway_KQ4: { group: 'gateway', picture: 'wired-hub' },
    /** The powerline switch. */
    oxa_mulfun_panel: { picture: 'keys-6' },
    PLC_CurtainMotor: { picture: 'curtains' },
  },
  /** Products of no series. */
  single: {
    CurtainMotor: motor,
    curtainMotor_electrify: { ...motor, road: 'mesh' },
    TrackSocket: { road: 'wifi', card: 'track-socket', picture: 'track', models: ['WIFI001'] },
    Light_1gang: { group: 'light', card: 'light', picture: 'bulb' },
    ThirdPartyDevice: { picture: 'devices', is: ['thirdParty'] },
  },
  locks: {
    Lock: lock,
    Lock_K241: lock,
    Lock_K591: tuyaLock,
    Lock_K481: lock,
    /** A lock by its road and its panel, but in no group. */
    Lock_K251H_K251P: { ...anyLock, card: 'lock', is: ['tuya'] },
    Lock_K241N_K251H_K265H: { ...tuyaLock, models: ['0zsnwnu2lkttar8x'] },
    Lock_K241NP_K251P_K265P: { ...tuyaLock, models: ['churwskafvevmgxi'] },
    Lock_M137: { ...tuyaLock, models: ['khg7wgq6cfxpn3rx', 'nbkioyayigucqsjq'] },
  },
  /** What an infrared hub holds. */
  remotes: {
    fan: { group: 'infrared', card: 'midea-fan', picture: 'fan' },
    tv: { group: 'infrared', card: 'television', picture: 'television' },
    a_c: { group: 'infrared', card: 'air-conditioner-infrared', picture: 'air-conditioner', is: ['climate'] },
    setbox: { group: 'infrared', card: 'setbox', picture: 'set-top-box' },
    internet_box: { group: 'infrared', card: 'internet-box', picture: 'set-top-box' },
    customize: { group: 'infrared', card: 'infrared/customize', picture: 'remote' },
  },
  /** Known from homes and templates, and offered by no picker. */
  others: {
    AuxiliarySwitch_3gang: { ...auxiliary, picture: 'switch-3' },
    light: { picture: 'bulb' },
    /** A light group. */
    group: { card: 'light', picture: 'bulbs' },
    /** No device of its own: the card of a dimmer's scene keys. */
    Dimmer_Switch_Scene_1gang: { card: 'remote-controller', picture: 'keys-2' },
    SceneSwitch: { card: 'remote-controller', picture: 'keys-4' },
    SmartRCBO: { card: 'smart-rcbo', picture: 'breaker' },
    curtainMotor_battery: { ...motor, road: 'mesh' },
    SmokeDetector: { ...sensor, picture: 'smoke', models: ['HS8SA-EF1-3C'], is: ['detector'] },
    CombustibleGasDetector: { ...sensor, picture: 'gas', models: ['JT-HS8CG-EF1-3.0'], is: ['detector'] },
    FallDetector: { ...sensor, picture: 'fall', is: ['thirdParty'] },
  },
} as const satisfies Record<string, Record<string, DeviceTypeRow>>;

export type Series = keyof typeof SERIES;
type RowsOf<S> = S extends Series ? (typeof SERIES)[S] : never;
type KeysOf<T> = T extends unknown ? keyof T : never;
type PicturesOf<T> = T extends Record<string, { picture: infer Picture }> ? Picture : never;

export type DeviceType = KeysOf<RowsOf<Series>>;
export type DevicePicture = PicturesOf<RowsOf<Series>>;

export const typesOfSeries = (series: Series) =>
  Object.keys(SERIES[series]) as readonly DeviceType[];

export const DEVICE_TYPES: readonly DeviceType[] = (Object.keys(SERIES) as Series[]).flatMap(
  typesOfSeries,
);

/** A type from outside may be any text, or missing. */
export type AnyType = string | null | undefined;

const rows = new Map<AnyType, DeviceTypeRow>(
  Object.values(SERIES).flatMap((types) => Object.entries<DeviceTypeRow>(types)),
);

/** Nothing for a text that is no type of ours. */
export const rowOf = (type: AnyType): DeviceTypeRow | undefined => rows.get(type);

export const roadTo = (type: AnyType): Road => rowOf(type)?.road ?? 'gateway';

/** Under which its first names stand in the text tables `device_default_name` and `default_type_name`. */
export const nameKeyOf = (type: string): string => rowOf(type)?.named ?? type;

export const hasTrait = (type: AnyType, trait: Trait): boolean =>
  !!rowOf(type)?.is?.includes(trait);

export const typesWith = (trait: Trait): readonly DeviceType[] =>
  DEVICE_TYPES.filter((type) => hasTrait(type, trait));

const groups = new Map<DeviceGroup | undefined, DeviceType[]>();
for (const type of DEVICE_TYPES) {
  const group = rowOf(type)?.group;
  groups.set(group, [...(groups.get(group) ?? []), type]);
}

export const typesOfGroup = (group: DeviceGroup): readonly DeviceType[] => groups.get(group) ?? [];
