/** From this width on, a turned screen shows a second page beside the home page. */
const TWO_PANES = '(orientation: landscape) and (min-width: 760px)';

export const hasTwoPanes = (): boolean => matchMedia(TWO_PANES).matches;
