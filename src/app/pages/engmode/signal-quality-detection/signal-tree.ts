import { type WritableSignal, signal } from '@angular/core';
import type { DeviceRecord } from '../../../service/model/device';
import { numberOf } from '../../../utils/number-of';
import { anything, list, record, text } from '../../../utils/shape';
import type { Visit } from '../../../utils/visit';

export type SignalLevel = 'icon-signal-strong' | 'icon-signal-mid' | 'icon-signal-weak';

/** What a row says of its device. */
export interface SignalDevice {
  readonly deviceId: string;
  readonly type: DeviceRecord['type'];
  readonly name: string;
  readonly icon: string;
  readonly place: string;
}

export interface SignalNode extends SignalDevice {
  /** How well it hears the node above it. */
  readonly signal: WritableSignal<SignalLevel>;
  readonly children: WritableSignal<readonly SignalNode[]>;
  /** It was called just now. */
  readonly animate: WritableSignal<boolean>;
}

export const SUB_GATEWAY = 'SubGateway_COO';
const BLINK_MS = 3000;

/** One node's table, or a part of it: the routers that it hears, or the end devices that it serves. */
const netInfoReport = record({
  id: text,
  type: text,
  StartIndex: anything,
  Neighbors: list(record({ Address: text, LQI: anything })),
  Children: list(record({ Address: text, ZedLQI: anything })),
});
type NetInfoReport = ReturnType<typeof netInfoReport>;

/** Some radios tell the strength in dBm, others the cost of the link. */
export function getSignal(lqi: unknown): SignalLevel {
  const value = numberOf(lqi) ?? Infinity;
  const within = (least: number, most: number) => value >= least && value <= most;
  if (within(-40, -1) || within(0, 3)) return 'icon-signal-strong';
  return within(-80, -40) || within(3, 5) ? 'icon-signal-mid' : 'icon-signal-weak';
}

export const signalNode = (device: SignalDevice, level: SignalLevel): SignalNode => ({
  ...device,
  signal: signal(level),
  children: signal([]),
  animate: signal(false),
});

/** Who hears whom. Every device stands under the gateway, with a weak signal, until a report knows better. */
export class SignalTree {
  /** The first level. */
  readonly list: WritableSignal<readonly SignalNode[]>;
  private readonly nodes: ReadonlyMap<string, SignalNode>;
  private readonly parents = new Map<SignalNode, SignalNode | undefined>();

  /** @param identify has the device show itself */
  constructor(
    devices: readonly SignalDevice[],
    private readonly clock: Pick<Visit, 'after'>,
    private readonly identify: (device: SignalDevice) => void,
  ) {
    const nodes = devices.map((device) =>
      signalNode(device, isSubGateway(device) ? 'icon-signal-strong' : 'icon-signal-weak'),
    );
    this.list = signal(nodes);
    this.nodes = new Map(nodes.map((node) => [node.deviceId, node]));
  }

  /** Answers why, when the report was passed over. */
  take(told: unknown): string | undefined {
    const report = netInfoReport(told);
    if (report.type === 'Neighbors') return this.takeNeighbors(report);
    this.takeChildren(report);
    return undefined;
  }

  /** The device shows itself, and so does each on its way to the gateway. */
  rollCall(node: SignalNode): void {
    for (const each of this.wayFrom(node)) {
      if (each.animate()) continue;
      each.animate.set(true);
      this.clock.after(BLINK_MS, () => each.animate.set(false));
      this.identify(each);
    }
  }

  private takeNeighbors({ id, StartIndex, Neighbors }: NetInfoReport): string | undefined {
    if (numberOf(StartIndex) !== 0) return 'startIndex is not 0';
    if (!Neighbors.length) return undefined;
    // The coordinator has no node.
    const entry =
      Neighbors.find(({ Address }) => {
        const node = this.nodes.get(Address);
        return !node || isSubGateway(node);
      }) ?? Neighbors[0];
    const [parent, child] = [this.nodes.get(entry.Address), this.nodes.get(id)];
    if (parent === child) return 'wrong data, returned';
    if (!child) return undefined;
    if (isSubGateway(child)) return 'no need to process subgateway';
    // The two change places.
    if (parent && this.parents.get(parent) === child) this.move(parent, this.parents.get(child));
    if (parent) this.attach(child, parent);
    child.signal.set(getSignal(entry.LQI));
    return undefined;
  }

  private takeChildren({ id, Children }: NetInfoReport): void {
    const parent = this.nodes.get(id);
    for (const { Address, ZedLQI } of Children) {
      const child = this.nodes.get(Address);
      child?.signal.set(getSignal(ZedLQI));
      if (child && parent && !isSubGateway(child)) this.attach(child, parent);
    }
  }

  /** A loop would take its devices out of sight: they stay where they are. */
  private attach(child: SignalNode, parent: SignalNode): void {
    const isLoop = this.wayFrom(parent).includes(child);
    if (!isLoop && this.parents.get(child) !== parent) this.move(child, parent);
  }

  /** To the end of the parent's children, or of the first level, with all that hangs on it. */
  private move(node: SignalNode, parent: SignalNode | undefined): void {
    const from = this.parents.get(node)?.children ?? this.list;
    from.update((level) => level.filter((other) => other !== node));
    (parent?.children ?? this.list).update((level) => [...level, node]);
    this.parents.set(node, parent);
  }

  private wayFrom(node: SignalNode | undefined): SignalNode[] {
    return node ? [node, ...this.wayFrom(this.parents.get(node))] : [];
  }
}

const isSubGateway = ({ type }: SignalDevice) => type === SUB_GATEWAY;
