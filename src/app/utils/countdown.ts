/** Tells the seconds that are left, now and each second, until what it returns is called. */
export function countDown(seconds: number, tell: (left: number) => void): () => void {
  const end = Date.now() + seconds * 1000;
  const tick = () => tell(Math.max(0, Math.round((end - Date.now()) / 1000)));
  tick();
  const timer = setInterval(tick, 1000);
  return () => clearInterval(timer);
}

/** "2:05", "17:32"; an hour at most. */
export const minutesOf = (seconds: number): string =>
  new Date(Math.min(seconds, 3599) * 1000).toISOString().slice(14, 19).replace(/^0/, '');
