import { Visit } from '../../utils/visit';

export const POLL_MS = 6000;

/** Asks how an upgrade stands, at once and then again and again, until the poll that is returned or the visit ends. */
export function pollJob<State>(
  visit: Visit,
  ask: () => Promise<State>,
  take: (state: State) => void,
): Visit {
  const poll = new Visit();
  visit.add(poll);
  const getUpdateStatus = async () => {
    const state = await ask();
    if (!poll.closed) take(state);
  };
  poll.every(POLL_MS, getUpdateStatus);
  if (!poll.closed) void getUpdateStatus();
  return poll;
}
