/** Settles when the phone has nothing more urgent to do, at the latest after the time. */
export const idle = (withinMs = 5000): Promise<void> =>
  new Promise((resolve) => {
    // Safari has no idle callback.
    const whenIdle = globalThis.requestIdleCallback as typeof requestIdleCallback | undefined;
    if (whenIdle) whenIdle(() => resolve(), { timeout: withinMs });
    else setTimeout(resolve);
  });

/** Settles when what has been drawn so far is on the screen. */
export const painted = (): Promise<void> =>
  new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve())));
