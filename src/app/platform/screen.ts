/** From this width on, a turned screen shows a second page beside the home page. */
const TWO_PANES_PX = 760;

/**
 * The page is wider than an upright phone, which may round its own width. How high it is tells nothing: an
 * open keyboard takes half of it.
 */
const turnedPx = () => 1.05 * Math.min(screen.width, screen.height);
const isWide = (px: number) => matchMedia(`(min-width: ${px}px)`).matches;

export const isLandscape = (): boolean => isWide(turnedPx());

export const hasTwoPanes = (): boolean => isWide(Math.max(turnedPx(), TWO_PANES_PX));

/** Hears of it when the phone is turned. Returns the operation that stops listening. */
export function onTwoPanesChange(receiver: (twoPanes: boolean) => void): () => void {
  const tell = () => receiver(hasTwoPanes());
  addEventListener('resize', tell);
  return () => removeEventListener('resize', tell);
}

/** Some phones play a video in a player of their own, which lies over the whole app. */
type PhoneVideo = HTMLVideoElement & { webkitExitFullscreen?(): void };

/** Ends a video that fills the screen: nothing else could be seen. */
export function leaveFullScreen(): void {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => undefined);
  for (const video of document.querySelectorAll<PhoneVideo>('video'))
    video.webkitExitFullscreen?.();
}
