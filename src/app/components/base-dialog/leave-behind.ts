import { motion } from '../../utils/motion';

/** A slow phone copies no more without a pause. */
const MOST_PARTS = 800;

/**
 * Leaves a dialog's picture on the screen for as long as it takes to go. The dialog itself can't stay:
 * its page empties it as it closes.
 */
export function leaveBehind(dialog: HTMLElement): void {
  const { duration } = motion('calm');
  const parts = dialog.getElementsByTagName('*');
  if (!duration || parts.length > MOST_PARTS) return;
  const picture = dialog.cloneNode(true) as HTMLElement;
  picture.inert = true;
  picture.classList.add('leaving');
  dialog.after(picture);
  const copies = picture.getElementsByTagName('*');
  [...parts].forEach(({ scrollTop }, place) => {
    if (scrollTop) copies[place].scrollTop = scrollTop;
  });
  setTimeout(() => picture.remove(), duration);
}
