import { Capacitor, registerPlugin } from '@capacitor/core';

/** The phone that the app runs on; "web" is a plain browser, where most facilities are missing. */
export type PhoneKind = 'android' | 'ios' | 'web';

export const phoneKind = (): PhoneKind => Capacitor.getPlatform() as PhoneKind;

export const isPhone = (): boolean => Capacitor.isNativePlatform();

/**
 * A facility of the phone that has no well-kept package: our own plug-in with a typed interface.
 * Its web side simulates the phone, and must stay out of production builds, so write it as
 *
 *     phonePlugin<Tuya>('Tuya', SIMULATED_PHONE && (() => import('./simulated/tuya').then((m) => new m.SimulatedTuya())));
 *
 * Never return the plug-in itself from an async function: it answers to `then`, and never settles.
 */
export function phonePlugin<T>(name: string, simulate: false | (() => Promise<T>)): T {
  return registerPlugin<T>(name, simulate ? { web: simulate } : {});
}
