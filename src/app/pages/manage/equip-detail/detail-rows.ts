/*
 * Turns the facts about a device into the rows of its detail page, as plain data that holds no
 * state. One function for each topic lists its rows with a condition, and detailGroups puts the
 * lists in page order, then drops the rows whose condition is false and the groups left empty.
 * Nothing happens until a row is tapped: it either names a page to open or calls back into the
 * page component, which is imported as a type only. Rows are told apart by type name, sometimes by
 * model, so a new device type has to be checked against each of these conditions.
 */
import { keyCount } from '../../../service/device/channels';
import {
  getCurtainMotorHighSelections,
  getCurtainMotorLowSelections,
} from '../../../service/device/capabilities';
import { SCENE_CONTROLLER } from '../../../service/device/type-derivation';
import {
  getDeviceType,
  isCurtainMotor,
  isCurtainMotorAuxSwitch,
  isInfraredRemote,
  isK251Lock,
  isPanelGateway,
  isSmartSocket,
  isTuyaLock,
  isWifiDevice,
} from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import type { PageParams } from '../../../service/navigator/navigator.service';
import { lockModel, lockWords } from './device-facts';
import type { EquipDetailComponent } from './equip-detail.component';

/** The device, and what the rows need to know besides. */
export interface Facts extends Readonly<DeviceRecord> {
  /** The channel for which the page was opened. */
  switchIndex?: string;
  /**
   * Already resolved by the caller, as are the other names here; the rows show them as they are.
   */
  roomName: string;
  /** The names of its channels, and of its first two keys. */
  channelNames: readonly string[];
  keyNames: readonly string[];
  /** Only where the home has several. */
  owningGateway?: { name: string; roomName: string };
  /** A word of "device.lock_panel.wifi_", for a device that tells how well it is heard. */
  signal?: string;
  /**
   * Whether the stay warning of a lock is on; only the Lock_K481 row reads it.
   */
  stayMode: boolean;
  /**
   * Looks up a text by its key. Labels stay keys in the rows, whereas values are passed through
   * this first.
   */
  text(key: string): string;
}

/**
 * A row that has neither `opens` nor `tap` only informs, such as the one with the IP address.
 */
export interface DetailRow {
  label: string;
  /** Always when missing. */
  when?: boolean;
  /** A second line under the label, as a key. */
  hint?: string;
  /**
   * A finished text, unlike `label` and `hint`, which are keys.
   */
  value?: string;
  /** A small line over the value. */
  over?: string;
  /** Makes it a switch. */
  isOn?: boolean;
  /** The row draws itself. */
  widget?: 'firmware';
  /** The page that a tap opens, with the device's `id` unless `params` says otherwise. */
  opens?: string;
  /**
   * A row that gives its own params names the device itself where its page needs it, mostly as
   * `id`, but as `deviceId` for the curtain limits.
   */
  params?: PageParams;
  /** That page opens for a device that can't be reached, too. */
  unguarded?: true;
  /**
   * Gets the page when the tap happens, so the rows can be built without it.
   */
  tap?(page: EquipDetailComponent): void;
}

/**
 * A group without a remaining row is dropped together with its title and note.
 */
export interface DetailGroup {
  title?: string;
  rows: DetailRow[];
  /** Words under the group, as a key. */
  note?: string;
}

/**
 * Compares whole type names; the list is checked against the known types by the compiler, which
 * the prefixes of `begins` are not.
 */
const is = ({ type }: Facts, ...types: DeviceRecord['type'][]) => types.includes(type);
const begins = ({ type }: Facts, ...words: string[]) => words.some((it) => type.startsWith(it));
/**
 * Takes a function so that the rows aren't even built for other devices: lockModel and lockWords
 * run for locks alone. Rows that merely carry a `when` are built in any case, so their values have
 * to cope with missing data.
 */
const only = (isShown: boolean, rows: () => DetailRow[]) => (isShown ? rows() : []);

/** The rows of a device's detail page, in their order and in their white groups. */
export function detailGroups(device: Facts): DetailGroup[] {
  // The order here is the order on the page. Curtain channels are spread in because they come as
  // groups of their own, none or one for each channel.
  const groups: DetailGroup[] = [
    { rows: whereAndWho(device) },
    { rows: gatewayPages(device) },
    { rows: [...hardware(device), ...connection(device)] },
    ...curtainChannels(device),
    { rows: only(isCurtainMotor(device.type), () => curtainMotor(device)) },
    { rows: only(isWifiDevice(device.type), () => lockFacts(device)) },
    { rows: only(isWifiDevice(device.type), () => lockSettings(device)) },
    { rows: [...sensors(device), ...lights(device)], note: noteOf(device) },
    { rows: thermostatAndReset(device) },
  ];
  // A `when` that is undefined counts as true through the default, just like a missing one.
  // Conditions on optional fields must therefore be made boolean, as in `!!d.owningGateway`, or
  // the row would appear exactly when the field is absent.
  return groups
    .map((group) => ({ ...group, rows: group.rows.filter(({ when = true }) => when) }))
    .filter(({ rows }) => rows.length);
}

const noteOf = (d: Facts) =>
  is(d, 'SosSensor') ? 'sos_sensor_panel.bind_audible_visual_alarm' : undefined;

// prettier-ignore
function whereAndWho(d: Facts): DetailRow[] {
  // These two types get a name row for each of two keys, in place of the single one.
  const hasTwoNames = is(d, 'auxSwitch_2gang', 'BlemeshFreeLocationSwitch_2gang');
  // Matches anywhere in the type and minds the case: "VeltaSceneSwitch" types are included, while
  // CurtainMotorAuxSwitch_2gang is not, since its "AuxSwitch" has a capital A.
  const hasNameRow = /SceneSwitch|auxSwitch|AuxiliarySwitch|BlemeshFreeLocationSwitch/.test(d.type);
  // Keys count from 0 here, and the same number picks the name and tells the pop-up which key to
  // rename.
  const named = (key: number): Partial<DetailRow> => ({ value: d.keyNames[key], tap: (page) => page.showChangeDeviceNamePopUp(key) });
  return [
    { label: 'manage.equip_room', value: d.roomName, tap: (page) => page.onEditRoom() },
    { label: 'common.device_name', when: hasNameRow && !hasTwoNames, ...named(0) },
    { label: 'manage.device_name_left', when: hasTwoNames, ...named(0) },
    { label: 'manage.device_name_right', when: hasTwoNames, ...named(1) },
    { label: 'manage.belong_gateway', when: !!d.owningGateway, over: d.owningGateway?.roomName, value: d.owningGateway?.name },
  ];
}

// prettier-ignore
function gatewayPages(d: Facts): DetailRow[] {
  // This gateway shows its IP address up here, beside the RS-485 page; panel gateways and smart
  // sockets get theirs in connection().
  const isWired = is(d, 'HalvoGateway_KQ4');
  const isTouchPanel = is(d, 'TouchPanelGateway');
  return [
    { label: 'gateway_detail.RS_485_config', when: isWired, opens: '/manage/rs485-config', params: { id: d.id }, unguarded: true },
    { label: 'gateway_detail.ip_address', when: isWired, value: d.payload?.ipAddress },
    { label: 'center.common_device', when: isTouchPanel, opens: '/manage/select-common-device', unguarded: true },
    { label: 'gateway_detail.first_page_scene', when: isTouchPanel, opens: '/manage/select-home-scene', unguarded: true },
    { label: 'gateway_detail.scan_third_party_device', when: isTouchPanel && !!d.isMaster, tap: (page) => page.gateway.scanThirdPartyDevice() },
  ];
}

/**
 * Used at three places, since the row stands among the hardware, after the connection or after the
 * lighting rows depending on the type. At most one of the conditions should hold for a type, or
 * the row appears twice.
 */
const ledLevel = ({ id, switchIndex }: Facts, when: boolean): DetailRow => ({
  label: 'device.led_level',
  when,
  opens: '/manage/led-level',
  params: { id, switchIndex },
});

/**
 * SwitchGateway would match the pattern by its start, but gets its row at the end of connection().
 * Dimmers don't match, as "Dimmer_Switch" doesn't begin with "Switch"; theirs is in lights().
 * "Socket" counts anywhere in the name, so TrackSocket has to be ruled out first.
 */
function hasLed(d: Facts): boolean {
  if (is(d, 'SwitchGateway', 'TrackSocket')) return false;
  if (begins(d, 'SceneSwitch')) return d.modelId !== SCENE_CONTROLLER;
  return /Socket|^(Switch|Auxiliary|Velta(Switch|Curtain|SceneSwitch)|SosSensor$)/.test(d.type);
}

// prettier-ignore
function hardware(d: Facts): DetailRow[] {
  // Devices for which isWifiDevice holds get version and serial number from lockFacts(), so
  // showing them here would double them. Infrared remotes have neither row.
  const hasOwn = !isInfraredRemote(d.type) && !isWifiDevice(d.type);
  // Changes the label only: the value is the device's id in both cases.
  const hasSerial = is(d, 'TrackSocket') || isPanelGateway(d.type) || isSmartSocket(d.type);
  return [
    { label: 'manage.equip_version', when: hasOwn, widget: 'firmware' },
    { label: hasSerial ? 'gateway_detail.serial_no' : 'device.mac_address', when: hasOwn, value: d.id },
    ledLevel(d, hasLed(d)),
  ];
}

// prettier-ignore
function connection(d: Facts): DetailRow[] {
  // The address has two names in the payload: `ip` for a smart socket, `ipAddress` for a panel
  // gateway.
  const isSocket = isSmartSocket(d.type);
  const isPanel = isPanelGateway(d.type);
  const isSwitch = is(d, 'SwitchGateway');
  // The signal is tested against undefined, so an empty word still shows the row, with an empty
  // value and no text looked up.
  return [
    { label: 'gateway_detail.ip_address', when: isSocket || isPanel, value: isSocket ? d.payload?.ip : d.payload?.ipAddress },
    { label: 'gateway_detail.gateway_type', when: isPanel, value: d.text(d.isMaster ? 'gateway_detail.master_gateway' : 'gateway_detail.sub_gateway') },
    { label: 'gateway_reset.title', when: isSwitch, opens: '/manage/gateway-reset', params: { gatewayType: d.type }, unguarded: true },
    { label: 'gateway_manage.replace_gateway', when: isPanel, tap: (page) => page.onReplaceGateway() },
    { label: 'gateway_detail.signal_strength', when: d.signal !== undefined, value: d.signal && d.text(`device.lock_panel.wifi_${d.signal}`) },
    ledLevel(d, isSocket || isSwitch),
  ];
}

/** A group for each channel of a curtain switch. */
// prettier-ignore
function curtainChannels(d: Facts): DetailGroup[] {
  // Other devices count as 0, which makes the slice empty and yields no group. With Curtain_2gang
  // both sides remain; more than two channels would not be shown, as there are only two sides.
  const count = getDeviceType(d) === 'curtain' ? keyCount(d.type) : 0;
  // An auxiliary switch has no motor of its own to set up or calibrate, so just the binding row is
  // left for each of its channels.
  const drivesMotor = !isCurtainMotorAuxSwitch(d.type);
  return ['device.left', 'device.right'].slice(0, count).map((side, index) => {
    // The payload and CurtainSettings count channels from 1, channelNames from 0: the right side
    // is index 1 and channel 2.
    const channel = index + 1;
    // Number() accepts 1 and '1' alike. A device that has told nothing gives NaN and so reads as
    // high voltage, the same default as in the dialog.
    const motorType = Number(d.payload?.MotorType?.[channel]) === 1 ? 'device.dry_connected' : 'device.high_voltage';
    return {
      title: count > 1 ? `${d.text(side)}·${d.channelNames[index] ?? ''}` : undefined,
      rows: [
        { label: 'device.motor_type', when: drivesMotor, value: d.text(motorType), tap: (page) => page.curtain.onSelectMotorType(channel) },
        { label: 'device.calibration_mode', when: drivesMotor, tap: (page) => page.curtain.onCurtainCalibration(channel) },
        { label: 'device.curtain_motor_bind', opens: '/manage/curtain-motor-bound', params: { id: d.id, switchIndex: channel, type: d.type } },
        { label: 'device.calibration_reverse', when: begins(d, 'Velta'), isOn: Number(d.payload?.RunMode?.[channel]) === 1, tap: (page) => page.curtain.onCurtainMotorReverse(channel) },
      ],
    };
  });
}

// prettier-ignore
function curtainMotor(d: Facts): DetailRow[] {
  // A motor keeps its settings under key 1 of Mode, where CurtainSettings reads them as well. When
  // it is missing, the switches below show as off.
  const mode = d.payload?.Mode?.[1];
  // Two motors of other makers: one has limits in place of a calibration, the other neither.
  const hasLimits = !!d.modelId?.includes('_TZE284_oafero31');
  // Also true when modelId is missing, because the negation turns undefined into true. Manual
  // assist therefore asks for a modelId besides.
  const isOurs = !hasLimits && !d.modelId?.includes('_TZE200_inbxxas1');
  const limit = (status: string): Partial<DetailRow> => ({ when: hasLimits, opens: '/manage/curtain-limit-setting', params: { deviceId: d.id, type: d.type, status } });
  // Stored modes count from 1: '3' picks choices[2]. A missing value becomes NaN and one past the
  // list finds nothing, and both fall back to the title for non-rebound switches. The test for the
  // exact type keeps the row from curtainMotor_battery.
  const voltage = (type: string, choices: { title: string }[], value?: string): Partial<DetailRow> => ({
    when: isOurs && is(d, 'CurtainMotor'),
    value: d.text(choices[Number(value) - 1]?.title ?? 'device.swith_mode_not_rebound_title'),
    opens: '/manage/curtain-motor-voltage',
    params: { id: d.id, type },
  });
  // Reversing has no condition, so it is the one row that all curtain motors share.
  return [
    { label: 'device.calibration_mode', hint: 'device.calibration_mode_hint', when: isOurs, tap: (page) => page.curtain.showCurtainMotorCalibrationDialog() },
    { label: 'device.upper_limit', ...limit('upper') },
    { label: 'device.lower_limit', ...limit('lower') },
    { label: 'device.calibration_reverse', isOn: Number(mode?.RunMode) === 1, tap: (page) => page.curtain.onCurtainMotorReverse() },
    { label: 'device.manual_assist', when: isOurs && !!d.modelId, isOn: Number(mode?.ManualSet) === 1, tap: (page) => page.curtain.onManualAssist() },
    { label: 'device.low_voltage_swith_mode', ...voltage('low', getCurtainMotorLowSelections(), mode?.WeakSwitchMode) },
    { label: 'device.high_voltage_swith_mode', ...voltage('high', getCurtainMotorHighSelections(), mode?.StrongSwitchMode) },
  ];
}

const lockFacts = (d: Facts): DetailRow[] => [
  { label: 'device.lock_panel.lock_model', value: lockModel(d) },
  { label: 'manage.equip_version', widget: 'firmware' },
  { label: 'common.serial_no', value: d.id },
  { label: 'McuSN', when: !isTuyaLock(d.type), value: d.mcuSN },
];

// prettier-ignore
function lockSettings(d: Facts): DetailRow[] {
  // Tuya locks lose the alert, notification, speaker and volume rows through this.
  const isOurs = !isTuyaLock(d.type);
  const hasVideo = is(d, 'Lock_K481');
  const { volume, speaker } = lockWords(d);
  // A missing name is passed on as it is, so no text is looked up for a key that ends in
  // "undefined".
  const word = (name?: string) => name && d.text(`device.lock_panel.${name}`);
  // Lock pages open through a tap, not `opens`, because toLockPage is also told what the page
  // needs. Speaker, volume and hibernation ask for the lock itself, the others for the internet.
  const to = (url: string, need: 'internet' | 'lock' = 'internet'): Partial<DetailRow> => ({ tap: (page) => page.lock.toLockPage(url, need) });
  // Hibernation is for Lock_K481 and for Tuya locks other than Lock_M137: Lock_K591 shows it,
  // Lock_K241 doesn't. The reset asks isK251Lock with the whole record, not with the type alone.
  return [
    { label: 'device.lock_panel.safety_settings', ...to('/manage/lock-security') },
    { label: 'device.lock_panel.alert_settings', when: isOurs, ...to('/manage/lock-hijack') },
    { label: 'device.lock_panel.notification_settings', when: isOurs, ...to('/manage/lock-notification') },
    { label: 'device.lock_panel.speaker_settings', when: isOurs && !hasVideo, value: word(speaker), ...to('/manage/lock-speaker', 'lock') },
    { label: 'device.lock_panel.volume_settings', when: isOurs, value: word(volume), ...to('/manage/lock-volume', 'lock') },
    { label: 'device.lock_panel.hibernation_settings', when: hasVideo || (!isOurs && !is(d, 'Lock_M137')), ...to('/manage/hibernation-setting', 'lock') },
    { label: 'device.lock_panel.stay_warning', when: hasVideo, isOn: d.stayMode, tap: (page) => page.lock.onStayWarningReverse() },
    { label: 'device.lock_panel.network_config', ...to('/manage/lock-network') },
    { label: 'gateway_reset.deep_reset', when: isK251Lock(d), tap: (page) => page.onRebootLock() },
  ];
}

// prettier-ignore
function sensors(d: Facts): DetailRow[] {
  // Needed for the rows that pass their own params.
  const { id } = d;
  const isSiren = is(d, 'AudibleAndVisualAlarm');
  const isAir = is(d, 'AirQualitySensor');
  const isFire = is(d, 'CombustibleGasDetector', 'SmokeDetector');
  const isPresence = is(d, 'InfraredCurtainDetector', 'HumanPresenceSensor');
  const isFall = is(d, 'FallDetector');
  // "device_panel.led_status" stands here twice, since a fall detector sets it on a page of its
  // own, where `enterType` picks the part. Quiet mode shares the page of the indicator status and
  // is told apart by `mode`.
  return [
    { label: 'device.lock_panel.notification_settings', when: is(d, 'TrackSocket', 'WaterDetector'), opens: '/manage/track-socket-notification', unguarded: true },
    { label: 'sos_sensor_panel.emergency_alert', when: is(d, 'SosSensor'), opens: '/device/sos-sensor', unguarded: true },
    { label: 'device_panel.audio_alarm_type', when: isSiren, opens: '/manage/audible-alarm-type' },
    { label: 'device_panel.audio_alarm_time', when: isSiren, opens: '/manage/audible-alarm-duration' },
    { label: 'device_panel.led_status', when: isAir || isFire || isPresence, opens: '/manage/indicator-status' },
    { label: 'device_panel.threshold_set', when: isAir, opens: '/manage/alarm-threshold-set' },
    { label: 'device.quiet_mode', when: isAir, opens: '/manage/indicator-status', params: { id, mode: 'silentMode' } },
    { label: 'device_panel.self_check', when: isSiren || isFire, tap: (page) => page.presentSelfCheckAlertMessage() },
    { label: 'device_panel.light_intensity', when: isPresence, opens: '/manage/sensor-light-intensity' },
    { label: 'device_panel.sensitivity', when: isPresence || is(d, 'TrackSocket'), opens: '/manage/sensor-sensitivity' },
    { label: 'device_panel.installation', when: isFall, opens: '/manage/fall-detector', params: { enterType: 'installation', id } },
    { label: 'device_panel.fall_detection', when: isFall, opens: '/manage/fall-detector-sensitivity' },
    { label: 'device_panel.led_status', when: isFall, opens: '/manage/fall-detector', params: { enterType: 'led_status', id } },
    { label: 'device_panel.fall_detector_alert', when: isFall, opens: '/manage/fall-detector-alert', unguarded: true },
  ];
}

/**
 * Dimmers share the lighting and reset rows of the "VeltaSwitch" types but lack that prefix, so
 * they are named one by one.
 */
const isDimmer = (d: Facts) => is(d, 'Dimmer_Switch_1gang', 'Dimmer_Switch_2gang');

// prettier-ignore
function lights(d: Facts): DetailRow[] {
  const { id, type, switchIndex } = d;
  // "VeltaSceneSwitch" types don't begin with this and get no lighting rows.
  const isSwitch = begins(d, 'VeltaSwitch');
  // For a dimmer the LED level follows the lighting rows; a "VeltaSwitch" has it among the
  // hardware, so this one stays hidden there.
  return [
    { label: 'device.power_on_behavior', when: isSwitch, opens: '/manage/power-on-behavior' },
    { label: 'device.smart_lighting_bind', when: isSwitch || isDimmer(d), opens: '/manage/light-group-bound', params: { id, switchIndex, type } },
    { label: 'device.smart_lighting_mode', when: isSwitch || isDimmer(d), opens: '/manage/smart-lighting-mode', params: { id, switchIndex } },
    ledLevel(d, isDimmer(d)),
    { label: 'device.fadeInOut', when: is(d, 'Light_1gang'), opens: '/manage/fade-in-out' },
    { label: 'device.powerRecovery', when: is(d, 'Light_1gang'), opens: '/manage/power-off' },
  ];
}

// prettier-ignore
function thermostatAndReset(d: Facts): DetailRow[] {
  const isThermostat = is(d, 'VeltaAirCondition', 'VeltaFloorHeating', 'VeltaFreshAir');
  // Thermostats begin with "Velta" too and must be taken out: they clear their network info
  // instead, through the same method with `true`. VeltaFreshAir thus gets the first two rows,
  // VeltaCurtain_1gang only the last.
  const canReset = (begins(d, 'Velta') && !isThermostat) || isDimmer(d) || is(d, 'Light_1gang');
  return [
    { label: 'device.thermostat_led_level', when: isThermostat, opens: '/manage/thermostat-led-level' },
    { label: 'manage.ClearNetworkInfo', when: isThermostat, tap: (page) => page.removal.DeviceRestoreFactorySettings(true) },
    { label: 'manage.factorySet', when: canReset, tap: (page) => page.removal.DeviceRestoreFactorySettings() },
  ];
}
