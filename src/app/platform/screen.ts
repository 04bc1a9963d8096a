/** From this width on, a turned screen shows a second page beside the home page. */
const TWO_PANES = '(orientation: landscape) and (min-width: 760px)';

export const hasTwoPanes = (): boolean => matchMedia(TWO_PANES).matches;

export const isLandscape = (): boolean => matchMedia('(orientation: landscape)').matches;

/** Hears of it when the phone is turned. Returns the operation that stops listening. */
export function onTwoPanesChange(receiver: (twoPanes: boolean) => void): () => void {
  const query = matchMedia(TWO_PANES);
  const tell = () => receiver(query.matches);
  query.addEventListener('change', tell);
  return () => query.removeEventListener('change', tell);
}

/** Some phones play a video in a player of their own, which lies over the whole app. */
type PhoneVideo = HTMLVideoElement & { webkitExitFullscreen?(): void };

/** Ends a video that fills the screen: nothing else could be seen. */
export function leaveFullScreen(): void {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => undefined);
  for (const video of document.querySelectorAll<PhoneVideo>('video'))
    video.webkitExitFullscreen?.();
}
