const DOUBLE_TAP_MS = 350;
const FINGER_PX = 24;

/**
 * Tells the second tap of a double one. What has moved on by then lets another neighbour come under the
 * finger, which nobody meant.
 */
export function secondTaps(): (tap: MouseEvent) => boolean {
  let last: MouseEvent | undefined;
  return (tap) => {
    const isSecond =
      !!last &&
      tap.timeStamp - last.timeStamp < DOUBLE_TAP_MS &&
      Math.abs(tap.clientX - last.clientX) < FINGER_PX;
    last = isSecond ? undefined : tap;
    return isSecond;
  };
}
