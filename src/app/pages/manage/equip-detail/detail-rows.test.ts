/*
 * Pins down which rows a device type gets, in which order and with which values, by comparing them
 * with the English texts of en.json. Small helpers build the facts of a made-up device, run
 * detailGroups on them and flatten the result. A renamed text in en.json can therefore break a
 * case here as much as a moved row can.
 */
import en from '../../../../assets/i18n/en.json';
import type { DeviceRecord } from '../../../service/model/device';
import { type Facts, detailGroups } from './detail-rows';

/**
 * Walks the dotted key down the table: "device.led_level" reads en.device and then its led_level.
 * A path that leads nowhere gives the key itself, so a missing text shows up in the comparison
 * instead of throwing.
 */
const text = (key: string) =>
  String(key.split('.').reduce<unknown>((table, name) => (table as never)?.[name], en) ?? key);

/**
 * `more` is spread last, so a case can replace a default as well as add a field. No modelId,
 * payload or signal is set here, which makes the plain cases cover a device that has reported
 * nothing yet.
 */
const groupsOf = (type: DeviceRecord['type'], more: Partial<Facts> = {}) =>
  detailGroups({
    id: 'd1',
    type,
    roomName: 'Hall',
    channelNames: ['Night', 'Sheer'],
    keyNames: ['Up', 'Down'],
    stayMode: true,
    text,
    ...more,
  });
/**
 * Drops the borders between the groups, so the cases check the order of the rows but not where one
 * white group ends.
 */
const rowsOf = (type: DeviceRecord['type'], more?: Partial<Facts>) =>
  groupsOf(type, more).flatMap(({ rows }) => rows);
/**
 * Looks by the English label and takes the first match. Where a label occurs twice, as "Motor
 * bind" does for two channels, the second is out of its reach.
 */
const row = (label: string, type: DeviceRecord['type'], more?: Partial<Facts>) =>
  rowsOf(type, more).find((each) => text(each.label) === label);

/**
 * The rows of hardware() for a device that shows a MAC address in place of a serial number. The
 * room is left out, since the test takes it off first.
 */
const COMMON = 'Firmware Version, MAC Address';
/**
 * The start of lockFacts(). McuSN is not part of it, because Tuya locks lack that row.
 */
const LOCK = 'Model, Firmware Version, SerialNo';

// In the first table the last column is the complete list of labels after the room, so a row that
// appears, vanishes or moves fails its case. In the second, a case looks at the value of a single
// row.
describe('the rows of the detail page', () => {
  // prettier-ignore
  it.each<[DeviceRecord['type'], Partial<Facts>, string]>([
    ['Switch_2gang', { signal: 'weak' }, `${COMMON}, Led Level, Signal Strength`],
    ['VeltaSwitch_2gang', {}, `${COMMON}, Led Level, Power-on behavior, Smart lighting bind, Smart lighting mode, Restore Factory Settings`],
    ['Dimmer_Switch_1gang', {}, `${COMMON}, Smart lighting bind, Smart lighting mode, Led Level, Restore Factory Settings`],
    ['Light_1gang', {}, `${COMMON}, Fade In Out setting, Power Recovery setting, Restore Factory Settings`],
    ['SceneSwitch_6gang', {}, `Device name, ${COMMON}, Led Level`],
    ['SceneSwitch_6gang', { modelId: 'ZEL015' }, `Device name, ${COMMON}`],
    ['auxSwitch_2gang', {}, `Device name —— Left button, Device name —— Right button, ${COMMON}`],
    ['tv', {}, ''],
    ['TrackSocket', {}, 'Firmware Version, Serial number, Notification settings, Sensitivity'],
    ['WaterDetector', {}, `${COMMON}, Notification settings`],
    ['BlemeshGateway', { signal: 'strong' }, 'Firmware Version, Serial number, IP address, Signal Strength, Led Level'],
    ['HalvoGateway_KQ4', {}, `RS-485 Configuration, IP address, ${COMMON}`],
    ['TouchPanelGateway', { isMaster: 0 }, 'Favorites, Home-page scenes, Firmware Version, Serial number, IP address, Gateway type, Replace the gateway'],
    ['SwitchGateway', { isMaster: 1 }, 'Firmware Version, Serial number, IP address, Gateway type, Reboot & Reset, Replace the gateway, Led Level'],
    ['SosSensor', {}, `${COMMON}, Led Level, Emergency button alarm`],
    ['AudibleAndVisualAlarm', {}, `${COMMON}, Alarm type, Alarm duration, self inspection`],
    ['SmokeDetector', {}, `${COMMON}, Indicator status, self inspection`],
    ['AirQualitySensor', {}, `${COMMON}, Indicator status, Alarm Threshold Setting, Quiet Mode`],
    ['HumanPresenceSensor', {}, `${COMMON}, Indicator status, Light intensity, Sensitivity`],
    ['FallDetector', {}, `${COMMON}, Installation, Fall Detection, Indicator status, Fall Detection Alert`],
    ['VeltaFreshAir', {}, `${COMMON}, Standby screen brightness, Clear Network Info`],
    ['Curtain_1gang', {}, `${COMMON}, Motor Type, Calibration Mode, Motor bind`],
    ['VeltaCurtain_1gang', {}, `${COMMON}, Led Level, Motor Type, Calibration Mode, Motor bind, Motor reverse, Restore Factory Settings`],
    ['CurtainMotorAuxSwitch_2gang', {}, `${COMMON}, Motor bind, Motor bind`],
    ['CurtainMotor', { modelId: 'ZEL024' }, `${COMMON}, Calibration Mode, Motor reverse, Manual assist, Low voltage swith mode, High voltage swith mode`],
    ['CurtainMotor', { modelId: '_TZE284_oafero31' }, `${COMMON}, Upper limit setting, Lower limit setting, Motor reverse`],
    ['CurtainMotor', { modelId: '_TZE200_inbxxas1' }, `${COMMON}, Motor reverse`],
    ['curtainMotor_battery', {}, `${COMMON}, Calibration Mode, Motor reverse`],
    ['Lock_K241', { model: 'K241' }, `${LOCK}, McuSN, Safety settings, Alert settings, Notification settings, Speaker settings, Volume settings, Network config, Factory reset`],
    ['Lock_K481', {}, `${LOCK}, McuSN, Safety settings, Alert settings, Notification settings, Volume settings, Hibernation settings, Stay Warning, Network config`],
    ['Lock_K591', {}, `${LOCK}, Safety settings, Hibernation settings, Network config`],
    ['Lock_M137', {}, `${LOCK}, Safety settings, Network config`],
  ])('of a %s %o', (type, more, expected) => {
    // The room has no condition and comes first for each type. With 'tv' nothing follows it, and
    // joining the empty rest gives the '' that the table expects.
    const [first, ...others] = rowsOf(type, more).map(({ label }) => text(label));
    expect(first).toBe('Device Room');
    expect(others.join(', ')).toBe(expected);
  });

  // prettier-ignore
  it.each<[string, DeviceRecord['type'], Partial<Facts>, string]>([
    ['Model', 'Lock_K241', { model: 'K241' }, 'K251'],
    ['Model', 'Lock_M137', { model: '0zsnwnu2lkttar8x' }, 'K241N/K251H/K265H'],
    ['Volume settings', 'Lock_K481', { model: 'K481', volume: 0 }, 'Mute'],
    ['Volume settings', 'Lock', { model: 'M133', volume: 0 }, 'Low'],
    ['Volume settings', 'Lock', { model: 'M133', volume: 4 }, 'High'],
    ['Speaker settings', 'Lock', { model: 'M153', language: 2 }, 'Cantonese'],
    ['Speaker settings', 'Lock_K241', { model: 'K251', language: 2 }, 'Chinese'],
    ['Motor Type', 'Curtain_1gang', {}, 'High Voltage'],
    ['Motor Type', 'Curtain_1gang', { payload: { MotorType: { 1: '1' } } }, 'Dry Contact'],
    ['High voltage swith mode', 'CurtainMotor', { payload: { Mode: { 1: { StrongSwitchMode: '3' } } } }, 'Hotel mode'],
    ['Low voltage swith mode', 'CurtainMotor', { payload: { Mode: { 1: { WeakSwitchMode: '9' } } } }, 'Double button non-rebound switch mode'],
    ['Signal Strength', 'PIRSensor', { signal: 'middle' }, 'Moderate'],
  ])('say at "%s" of a %s %o "%s"', (label, type, more, value) => {
    // A row that isn't there gives undefined and fails too, so a case also proves that its row is
    // shown.
    expect(row(label, type, more)?.value).toBe(value);
  });

  it('name the two channels of a curtain switch, and lead to the motors of each', () => {
    // Only the channels of a curtain switch with more than one channel have a title, so this
    // leaves out the room and the hardware.
    const channels = groupsOf('Curtain_2gang').filter(({ title }) => title);
    // The motor row is last only because "Motor reverse" is filtered out for a type that doesn't
    // begin with "Velta". The params show that switchIndex counts from 1 while channelNames counts
    // from 0.
    expect(channels.map(({ title, rows }) => [title, rows.at(-1)?.params])).toEqual([
      ['Left·Night', { id: 'd1', switchIndex: 1, type: 'Curtain_2gang' }],
      ['Right·Sheer', { id: 'd1', switchIndex: 2, type: 'Curtain_2gang' }],
    ]);
  });
});
