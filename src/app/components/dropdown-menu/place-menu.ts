const GAP = 6;
const MARGIN = 8;
const MAX_HEIGHT = 400;

/** Where a menu lies: its `inset` on the screen, and how tall it may get. */
export interface MenuPlace {
  inset: string;
  maxHeight: string;
}

type Edges = Pick<DOMRect, 'top' | 'right' | 'bottom' | 'left'>;

/**
 * Under what opens it, or over it where more of the menu then shows; never across an edge of the screen.
 * @param edge the edge of the trigger with which the menu is aligned
 * @param screen what of the screen can be used
 */
export function placeMenu(
  trigger: Edges,
  menu: { width: number; height: number },
  edge: 'left' | 'right',
  screen: Edges,
): MenuPlace {
  const wanted = edge === 'right' ? trigger.right - menu.width : trigger.left;
  const last = screen.right - MARGIN - menu.width;
  const left = Math.round(Math.max(screen.left + MARGIN, Math.min(wanted, last)));

  const below = screen.bottom - MARGIN - trigger.bottom - GAP;
  const above = trigger.top - GAP - screen.top - MARGIN;
  const isBelow = below >= Math.min(menu.height, MAX_HEIGHT) || below >= above;
  const maxHeight = `${Math.round(Math.min(MAX_HEIGHT, isBelow ? below : above))}px`;
  return isBelow
    ? { inset: `${Math.round(trigger.bottom + GAP)}px auto auto ${left}px`, maxHeight }
    : {
        inset: `auto auto calc(100% - ${Math.round(trigger.top - GAP)}px) ${left}px`,
        maxHeight,
      };
}
