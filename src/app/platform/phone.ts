import { Capacitor, type PluginListenerHandle, registerPlugin } from '@capacitor/core';

/** The phone that the app runs on; "web" is a plain browser, where most facilities are missing. */
export type PhoneKind = 'android' | 'ios' | 'web';

export const phoneKind = (): PhoneKind => Capacitor.getPlatform() as PhoneKind;

export const isPhone = (): boolean => phoneKind() !== 'web';

/**
 * A facility of the phone: the plug-in of a Capacitor package under its own name, of which only the
 * types are imported, or one of our own. Its web side simulates the phone, and must stay out of
 * production builds, so write it as
 *
 *     phonePlugin<Tuya>('Tuya', SIMULATED_PHONE && (() => import('./simulated/tuya').then((m) => new m.SimulatedTuya())));
 *
 * Never return the plug-in itself from an async function: it answers to `then`, and never settles.
 */
export function phonePlugin<T>(name: string, simulate: false | (() => Promise<Partial<T>>)): T {
  if (!simulate) return registerPlugin<T>(name, {});
  // Capacitor asks for it again with each call that comes before it has been loaded.
  let simulated: Promise<Partial<T>> | undefined;
  return registerPlugin<T>(name, { web: () => (simulated ??= simulate()) });
}

/** What a plug-in calls its failure. */
export const codeOf = (failure: unknown): unknown => (failure as { code?: unknown } | null)?.code;

/** The call has failed because this build has no such plug-in. */
export const isMissing = (failure: unknown): boolean => codeOf(failure) === 'UNIMPLEMENTED';

interface Reporting {
  addListener(event: never, receiver: never): Promise<PluginListenerHandle>;
}

/** Listens to a plug-in's event and returns the operation that ends this. */
export function listen<T = void>(
  plugin: Reporting,
  event: string,
  receiver: (data: T) => void,
): () => void {
  let open = true;
  const receive = (data: T) => open && receiver(data);
  const handle = plugin.addListener(event as never, receive as never).catch(() => undefined);
  return () => {
    open = false;
    void handle.then((it) => it?.remove());
  };
}

/** Asks the phone for something that the user can do without when it fails. */
export function ask(work: () => Promise<unknown>): void {
  if (isPhone()) work().catch((error: unknown) => console.warn('phone', error));
}

/** What a plug-in says of its failure. */
export const messageOf = (failure: unknown): string =>
  (failure as { message?: string } | undefined)?.message ?? String(failure);
