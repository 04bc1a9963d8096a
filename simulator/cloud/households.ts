import { randomUUID } from 'node:crypto';
import type { SimHome } from '../home/sim-home.ts';
import type { HomeKind, HomeOptions, World } from '../home/world.ts';
import type { Account } from './accounts.ts';
import { Refusal } from './refusal.ts';

const INVITATION_LIFE = 5 * 60 * 1000;

/** A home with the people who live in it. */
export interface Household {
  home: SimHome;
  homeAddress: string;
  homeAreaCode: string;
  isEngMode: boolean;
  owner: Account;
  /** The owner too. */
  members: Set<Account>;
}

/** Which homes there are, and who may enter them. */
export class Households {
  private readonly all = new Map<string, Household>();
  private readonly invitations = new Map<string, { homeId: string; until: number }>();

  constructor(private readonly world: World) {}

  create(owner: Account, kind: HomeKind, options: HomeOptions): Household {
    const household: Household = {
      home: this.world.createHome(kind, options),
      homeAddress: '',
      homeAreaCode: '',
      isEngMode: false,
      owner,
      members: new Set([owner]),
    };
    const { homeId, settings } = household.home;
    this.all.set(homeId, household);
    owner.settings = { ...owner.settings, [homeId]: settings };
    return household;
  }

  remove({ home }: Household): void {
    this.all.delete(home.homeId);
    this.world.deleteHome(home.homeId);
  }

  of(account: Account): Household[] {
    return [...this.all.values()].filter(({ members }) => members.has(account));
  }

  find(homeId: string): Household | undefined {
    return this.all.get(homeId);
  }

  isMember(account: Account, homeId: string): boolean {
    return !!this.all.get(homeId)?.members.has(account);
  }

  /** The home with this id, if the account is one of its members. */
  get(account: Account, homeId: string): Household {
    const household = this.all.get(homeId);
    if (!household) throw new Refusal(1303);
    if (!household.members.has(account)) throw new Refusal(547);
    return household;
  }

  isBound(serialNo: string): boolean {
    return [...this.all.values()].some(({ home }) => home.things[serialNo]);
  }

  /** The home in which this gateway, lock or socket is. */
  withThing(account: Account, serialNo: string): Household {
    const household = this.of(account).find(({ home }) => home.things[serialNo]);
    if (!household) throw new Refusal(547);
    return household;
  }

  /** A new code each time; those before it last out their five minutes. */
  invitation({ home }: Household): string {
    const qrCode = randomUUID();
    this.invitations.set(qrCode, { homeId: home.homeId, until: Date.now() + INVITATION_LIFE });
    return qrCode;
  }

  join(account: Account, qrCode: string): Household {
    const invitation = this.invitations.get(qrCode);
    const household = invitation && invitation.until > Date.now() && this.find(invitation.homeId);
    if (!household) throw new Refusal(1010);
    household.members.add(account);
    return household;
  }
}
