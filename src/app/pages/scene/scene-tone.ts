const TONES: Readonly<Partial<Record<string, string>>> = {
  daytime: 'warm',
  nighttime: 'night',
  entertainment: 'play',
};

/** The class that colours the tile of a scene with this icon. */
export const sceneTone = (icon = ''): string => TONES[icon] ?? '';
