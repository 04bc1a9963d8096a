/** What an area of the cloud keeps about a home or a lock, made when it is first asked for. */
export function kept<Owner extends object, State>(make: () => State): (owner: Owner) => State {
  const states = new WeakMap<Owner, State>();
  return (owner) => {
    const state = states.get(owner) ?? make();
    states.set(owner, state);
    return state;
  };
}
