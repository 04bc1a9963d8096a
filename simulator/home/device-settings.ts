/*
 * Turns the settings of a command into the shape in which a device's payload keeps them, and hands
 * the result to the home as a change. The device's type and the form of the values pick one of
 * several translations, tried in a fixed order. What a key already holds matters just when motors
 * are unbound from it.
 */
import { isRecord } from './merge.ts';
import type { DeviceRecord, Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';

/** Settings that are asked for in one form and kept in another. */
export function configureDevice(home: SimHome, device: DeviceRecord, asked: Payload): void {
  // Only an alive of exactly 0 counts as offline; a record without that member is still
  // configured.
  if (!device.id || device.alive === 0) return;
  home.change(device.id, { payload: kept(device, asked) });
}

function kept(device: DeviceRecord, asked: Payload): Payload {
  const type = device.type ?? '';
  if (/^CurtainMotor$|^curtainMotor/.test(type)) {
    const { CalibrateMode, ...settings } = asked;
    // Calibrating resets the position: { CalibrateMode: "1", Level: "40" } is kept as Level "0",
    // without CalibrateMode.
    return { Mode: { 1: CalibrateMode ? { ...settings, Level: '0' } : settings } };
  }
  // Tested before the curtain switches, whose translation would split such a key into one map per
  // setting.
  if (Object.values(asked).some(namesMotors)) return motorKeys(device, asked);
  if (/^Curtain_/.test(type)) return curtainSwitch(asked);
  if (isRecord(asked.sceneBind)) return { sceneBind: sceneBindings(asked.sceneBind) };
  if (isRecord(asked.lightScene)) return { ...asked, lightScene: lightScenes(asked.lightScene) };
  return Object.fromEntries(
    Object.entries(asked).map(([key, value]) => [key, isRecord(value) ? binding(value) : value]),
  );
}

/** `{ 2: { RunMode: "1" } }` is kept as `RunMode: { 2: "1" }`. */
function curtainSwitch(asked: Payload): Payload {
  const settings: Record<string, Payload> = {};
  for (const [channel, values] of Object.entries(asked)) {
    if (!isRecord(values)) continue;
    for (const [name, value] of Object.entries(values)) {
      if (name !== 'CalibrateMode') (settings[name] ??= {})[channel] = value;
    }
  }
  return settings;
}

/** A key that is freed is no longer listed. */
function sceneBindings(keys: Payload): Payload {
  return Object.fromEntries(
    Object.entries(keys as Record<string, Payload>).map(([key, { action, ...bound }]) => [
      key,
      action === 'Unbind' ? null : bound,
    ]),
  );
}

const namesMotors = (key: unknown) => isRecord(key) && Array.isArray(key.bindDstAddr);

/** A key is bound to all the motors that are named, and unbound from just those. */
function motorKeys({ payload = {} }: DeviceRecord, asked: Payload): Payload {
  return Object.fromEntries(
    Object.entries(asked as Record<string, Payload>).map(([channel, key]) => {
      if (key.action !== 'Unbind') return [channel, binding(key)];
      const held = (payload[channel] as Payload | undefined)?.bindDstAddr || [];
      // With a, b and c held, unbinding b leaves a and c in mode 1. A single motor left gives mode
      // 3, and none left clears the key.
      const left = (held as string[]).filter((id) => !(key.bindDstAddr as string[]).includes(id));
      const rest = { bindDstAddr: left, bindDstMode: left.length > 1 ? 1 : 3 };
      return [channel, left.length ? rest : binding(key)];
    }),
  );
}

/** An empty scene deletes the one that was there. */
function lightScenes(channels: Payload): Payload {
  return Object.fromEntries(
    Object.entries(channels as Record<string, Payload>).map(([channel, scenes]) => [
      channel,
      Object.fromEntries(
        Object.entries(scenes).map(([index, scene]) => [
          index,
          Object.keys(scene as Payload).length ? scene : null,
        ]),
      ),
    ]),
  );
}

function binding({ action, ...bound }: Payload): Payload {
  return action === 'Unbind' ? { bindDstAddr: '', bindDstEp: 0, bindFunc: 0 } : bound;
}
