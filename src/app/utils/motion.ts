type Pace = 'quick' | 'calm' | 'slow';
type Curve = 'ease' | 'pass';

/** For what a script moves: the times and curves of `tokens.css`. It takes no time for who wants no motion. */
export function motion(pace: Pace, curve: Curve = 'ease') {
  const tokens = getComputedStyle(document.documentElement);
  const time = tokens.getPropertyValue(`--${pace}`).trim();
  return {
    duration: (parseFloat(time) || 0) * (time.endsWith('ms') ? 1 : 1000),
    easing: tokens.getPropertyValue(`--${curve}`).trim() || 'linear',
  };
}

/** How a list goes to what it shall show. */
export const scrolling = (): ScrollBehavior => (motion('calm').duration ? 'smooth' : 'instant');
