/** Settles when the phone has nothing more urgent to do. */
export const idle = (): Promise<void> =>
  new Promise((resolve) => {
    // Safari has no idle callback.
    const whenIdle = globalThis.requestIdleCallback as typeof requestIdleCallback | undefined;
    if (whenIdle) whenIdle(() => resolve(), { timeout: 5000 });
    else setTimeout(resolve);
  });
