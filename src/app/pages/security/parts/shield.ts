/** The outline of the security mode's shield, in a picture of 288 by 312. */
export const SHIELD =
  'M144 34C118 54 84 64 46 66a8 8 0 0 0-8 8v74c0 70 44 114 102 136a12 12 0 0 0 8 0c58-22 102-66 102-136V74a8 8 0 0 0-8-8c-38-2-72-12-98-32z';
