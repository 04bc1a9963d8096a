import { isPanelGateway } from '../device/type-lists';
import type { ThingEntry, ThingShadow } from '../model/home';

/** What can lead a home, best first. A hub or panel is there once it has told its devices. */
const LEADERS: readonly ((thing: ThingEntry) => boolean)[] = [
  ({ gateway, devices }) =>
    !!devices && (isHub(gateway) || (isPanel(gateway) && gateway?.['isMaster'] === 1)),
  // Nobody was made the master.
  ({ gateway, devices }) => !!devices && isPanel(gateway),
  ({ gateway }) => gateway?.['type'] === 'HalvoGateway_KQ4',
];

/**
 * The gateway that leads the home: the one that has led it so far, as long as the cloud still has it. A phone
 * that knows of none takes the first, so that all phones agree.
 */
export function mainGatewayOf(things: ThingShadow, known?: string): string | undefined {
  // Also one that has told no devices yet: it has just taken another's place.
  if (known && isHub(things[known]?.gateway)) return known;
  const candidates = LEADERS.map((canLead) =>
    Object.keys(things).filter((id) => canLead(things[id])),
  ).find(({ length }) => length);
  if (!candidates || (known && candidates.includes(known))) return candidates && known;
  return candidates.find((id) => isHub(things[id].gateway)) ?? candidates[0];
}

/** Any of several hubs may be the leader, and the phone knows of none: the order in which they come says nothing. */
export const isLeaderUnclear = (things: ThingShadow, known?: string): boolean =>
  !(known && isHub(things[known]?.gateway)) &&
  Object.values(things).filter(({ gateway }) => isHub(gateway)).length > 1;

const isHub = (gateway: ThingEntry['gateway']) => gateway?.['type'] === 'Gateway';
const isPanel = (gateway: ThingEntry['gateway']) => isPanelGateway(gateway?.['type'] as string);
