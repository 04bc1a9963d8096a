import { randomInt } from 'node:crypto';
import type { Commands } from './commands.ts';
import type { Answer, Command } from './messages.ts';
import type { Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';

/** What is wrong with a gateway that is being set up. */
export interface SetUpFaults {
  /** Milliseconds by which it answers late, and gets into its network late. */
  lateBy?: number;
  /** The commands that it doesn't hear: "gateway/bind" … */
  deafTo?: string[];
  /** It belongs to somebody else's home. */
  boundElsewhere?: boolean;
  /** No cable is in it. */
  unplugged?: boolean;
  /** It answers with this error when it is to restore a backup. */
  restoreError?: number;
}

/** The passwords of the routers that a gateway can reach: none that sends on 5 GHz only. */
const ROUTERS: Partial<Record<string, string>> = {
  'Maple Street': 'corvant1',
  'Garden House': 'corvant1',
  'Linden Cafe': '',
};
const ANSWERS_AFTER = 200;
const ONLINE_AFTER = 2000;

/** A gateway from the long press on its button until it is in a home: a new one, or one of the home's. */
export class GatewaySetUp {
  readonly ssid: string;
  readonly randomNo = String(randomInt(100_000, 1_000_000));
  /** "lost" has left its hotspot for a network that doesn't let it in. */
  state: 'hotspot' | 'lost' | 'online' = 'hotspot';
  /** The gateway whose place the cloud has promised it. */
  replaces?: string;
  private isWired = false;
  private wifi: Payload = {};

  constructor(
    private readonly home: SimHome,
    readonly serial: string,
    readonly faults: SetUpFaults = {},
  ) {
    this.ssid = `Corvant_${serial.slice(-4)}`;
    home.setOnline(serial, false);
  }

  /** A command on its hotspot. */
  hear({ topic, data }: Command, answer: (answer: Answer) => void): void {
    if (this.faults.deafTo?.includes(topic)) return;
    const { serial, randomNo } = this;
    const reply = (payload?: Payload) =>
      this.later(ANSWERS_AFTER, () =>
        answer({ serial, topic: `${topic}/rsp`, payload: { error: 0, ...payload } }),
      );
    if (topic === 'gateway/bind') {
      reply({ data: { randomNo, serialNo: serial } });
    } else if (topic === 'gateway/info') {
      reply({ data: { sn: serial, ver: '1.7.2' } });
    } else if (topic === 'gateway/cfg/sys') {
      this.isWired = data.networkPrefer === 'ethernet';
      reply();
    } else if (topic === 'gateway/cfg/Wi-Fi') {
      this.wifi = data;
      reply();
    } else if (topic === 'gateway/exitAP') {
      this.state = 'lost';
      if (this.hasUplink()) this.later(ONLINE_AFTER, () => this.comeOnline());
    }
  }

  /** What it understands over the cloud before it is in the home. */
  get commands(): Commands {
    const { replaces, faults } = this;
    if (!replaces || faults.deafTo?.includes('gateway/replace')) return {};
    return {
      'gateway/replace': ({ answer }) => {
        if (!faults.restoreError) this.home.replaceThing(replaces, this.serial);
        answer({ error: faults.restoreError ?? 0 });
      },
    };
  }

  private hasUplink(): boolean {
    if (this.isWired) return !this.faults.unplugged;
    const { ssid, key, encryption } = this.wifi;
    return ROUTERS[String(ssid)] === key && (encryption === 'none') === (key === '');
  }

  private comeOnline(): void {
    this.state = 'online';
    this.home.onCable[this.isWired ? 'add' : 'delete'](this.serial);
    this.home.setOnline(this.serial, true);
  }

  private later(ms: number, act: () => void): void {
    this.home.timers.later(ms + (this.faults.lateBy ?? 0), act);
  }
}
