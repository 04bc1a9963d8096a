/** Scenes that the user hasn't ordered come after the first hundred that he has. */
const UNORDERED = 100;

/** How many scenes the home page shows. */
export const SHOWN_SCENES = 8;

/** The scenes in the order that the user has saved. */
export function inSavedOrder<Scene extends { id: string }>(
  scenes: readonly Scene[],
  saved: readonly (string | number)[],
): Scene[] {
  const ids = saved.map(String);
  const rank = ({ id }: Scene) => {
    const place = ids.indexOf(id);
    return place < 0 ? UNORDERED : place;
  };
  return [...scenes].sort((one, other) => rank(one) - rank(other));
}
