import type { BatchInstallProgress, SetupGatewayState } from '../../../service/model/installation';
import type { TemplateDevice, TemplateRoom } from '../../../service/model/template';

/** A gateway of the template that a real one stands for. */
export interface BoundGateway extends SetupGatewayState {
  /** Missing while it is being asked for. */
  progress?: { joined: number; all: number };
  errMsg?: string;
}

/** "1F·Living room·Touch panel" */
export function placedName({ id, name }: TemplateDevice, rooms: readonly TemplateRoom[]): string {
  const room = rooms.findLast(({ devlists }) => devlists.includes(id));
  return [room?.floor, room?.name, name].filter(Boolean).join('·');
}

/** The master first. */
export const boundGateways = (states: readonly SetupGatewayState[]): BoundGateway[] =>
  states
    .filter(({ status }) => status === 1)
    .sort((one, other) => Number(other.isMaster === 1) - Number(one.isMaster === 1));

/** The template's gateways, with all that the cloud has bound to them. */
export const withBindings = (
  gateways: readonly TemplateDevice[],
  bound: readonly SetupGatewayState[],
): TemplateDevice[] =>
  gateways.map((gateway) => {
    const state = bound.find(({ gatewayId }) => gatewayId === gateway.id);
    return {
      ...gateway,
      status: Number(!!state),
      isMaster: state?.isMaster,
      serialNo: state?.serialNo,
    };
  });

/** The devices that the cloud expects on a gateway, as the template describes them. */
export const expectedDevices = (
  { uninstall, finish }: BatchInstallProgress,
  planned: readonly TemplateDevice[],
): TemplateDevice[] =>
  [...uninstall, ...finish].map(
    (entry) =>
      ({
        id: entry.deviceId,
        ...entry,
        ...planned.find(({ id }) => id === entry.deviceId),
        deviceId: entry.deviceId,
      }) as TemplateDevice,
  );
