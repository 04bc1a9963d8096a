/*
 * Handles certificates, the replacement of a gateway, and the energy, overload and track socket
 * data of devices. Replacement takes two requests: one lists the backups of the old gateway, the
 * other either swaps the things at once or notes on the new gateway's set-up which one it
 * replaces. Readings that name only a device are looked up in all homes of the account, while
 * changes apply to the home of the call.
 */
import { gatewayCertificate } from '../../gateway/certificates.ts';
import { energyReply } from '../../home/energy.ts';
import type { Routes } from '../call.ts';
import { pastEvents } from '../history.ts';
import { kept } from '../kept.ts';
import { bindThing, needHeardOf } from '../bind-thing.ts';
import { Refusal } from '../refusal.ts';

/**
 * One object per household, with the settings by serial number.
 */
const trackSocketSettings = kept(() => ({}) as Record<string, unknown>);

/** Fault codes of air-conditioning units, as their makers explain them. */
const FAULTS: Record<string, { errorInfo: string; scheme: string }> = {
  '01': {
    errorInfo: 'The outdoor unit reports too high a pressure.',
    scheme: 'Clear the outdoor unit of leaves and dust, then start it again.',
  },
  '02': {
    errorInfo: 'The water tray of the indoor unit is full.',
    scheme: 'Have the drain cleaned.',
  },
};

export const gatewayRoutes: Routes = {
  // No home is asked for: the app also needs that of a gateway which is about to replace another.
  'GET gateway-management/certificate-service': (call) => gatewayCertificate(call.text('serialNo')),

  'GET gateway-management/gateway-replace-service': (call) => {
    const old = call.text('oldSerialNo');
    const { households } = call.cloud;
    const isThere = households.of(call.account).some(({ home }) => home.things[old]);
    // They outlast the old gateway, for the one that has taken its place.
    if (!isThere) households.withThing(call.account, call.text('newSerialNo'));
    // Taken from the old serial, whether or not that gateway is still in a home. Each backup's
    // time loses its T, fraction and zone, and its path uses the day alone.
    const backups = pastEvents(old, 24, 3).map(({ time }) => new Date(time).toISOString());
    return {
      backupList: backups.map((time) => ({
        time: time.replace('T', ' ').slice(0, 19),
        bucketName: 'gateway-backups',
        pathName: `${old}/${time.slice(0, 10)}.tar`,
      })),
    };
  },

  // A touch panel takes over at once; any other gateway when it is told which backup to restore.
  'PUT gateway-management/gateway-replace-service': (call) => {
    const { home } = call.household;
    const [old, serial] = [call.text('old'), call.text('new')];
    if (!home.things[old]) throw new Refusal(400);
    const setUp = home.setUps.get(serial);
    // No set-up under the new serial means a swap right away. Otherwise only the note below is
    // made, and home.things stays as it is.
    if (!setUp) return home.replaceThing(old, bindThing(call, serial));
    needHeardOf(call, serial);
    setUp.replaces = old;
  },

  'POST gateway-management/gateway-restore-engineering': (call) => {
    if (!call.household.home.things[call.text('serialNo')]) throw new Refusal(590);
  },

  'DELETE gateway-management/ble-device-service': (call) =>
    call.household.home.removeDevice(call.text('mac')),

  'GET gateway-management/single-wifi-electric-quantity-query-service': (call) => {
    const id = call.text('trackPlugId');
    const measures = call.cloud.households.of(call.account).some(({ home }) => home.device(id));
    // An unknown plug is answered, not refused: the energy is then a list with -1, as JSON text.
    return measures ? energyReply(id, call.params) : { lastRecord: 0, energy: '[-1]' };
  },

  'GET gateway-management/ble-overload-record-service': (call) => {
    const serialNo = call.text('serialNo');
    const homes = call.cloud.households.of(call.account);
    // Refused with the same code that a stranger to a home gets.
    if (!homes.some(({ home }) => home.device(serialNo))) throw new Refusal(547);
    return {
      result: pastEvents(serialNo, 24 * 9, 8).map(({ time, dice }) => ({
        ...overload(dice),
        overloadDate: new Date(time).toISOString().slice(0, 19),
      })),
    };
  },

  'GET gateway-management/track-socket-service': (call) => ({
    trackSocketSetting: trackSocketSettings(call.household)[call.text('serialNo')] ?? true,
  }),

  'POST gateway-management/track-socket-service': (call) => {
    const settings = trackSocketSettings(call.household);
    // Stored as it came, without turning it into text, so a false is read back as false; only a
    // socket that was never set falls back to true.
    settings[call.text('serialNo')] = call.params['trackSocketSetting'];
  },

  'GET gateway-management/external-gateway-error-code-service': (call) => {
    // Codes are compared as text, so "1" doesn't find "01". An unknown code gives an empty list.
    const fault = FAULTS[call.text('errorCode')];
    return { codeInfoList: fault ? [fault] : [] };
  },
};

/** A record has the one value that was out of bounds. */
function overload(dice: number): object {
  // The dice is cut into shares of 0.3, 0.3, 0.2 and 0.2: 0.65 falls in the third and gives an
  // overcurrent of 17.2.
  if (dice < 0.3) return { alarmType: 'underVoltage', alarmVoltage: 172 };
  if (dice < 0.6) return { alarmType: 'overVoltage', alarmVoltage: 268 };
  if (dice < 0.8) return { alarmType: 'overCurrent', alarmElectricCurrent: 17.2 };
  return { alarmType: 'power', alarmPower: 3940 };
}
