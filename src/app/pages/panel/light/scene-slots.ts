/** Sleep and entertainment work before anybody has set them; the others are the user's own. */
export const SCENE_SLOTS = [
  { index: 0, icon: 'nighttime', isBuiltIn: true },
  { index: 1, icon: 'entertainment', isBuiltIn: true },
  { index: 2, icon: 'meeting', isBuiltIn: false },
  { index: 3, icon: 'dining', isBuiltIn: false },
] as const;
