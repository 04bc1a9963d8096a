/*
 * Serves the calls with which an account lists, creates, renames, deletes and joins homes, and
 * manages their members and gateway. A handler takes the household from the call or the cloud and
 * changes it in place; homeRecord turns it into an answer for the account that asks. The helpers
 * ownedHousehold and member double as guards: they return what a route needs or throw a Refusal,
 * so they run before anything is changed. Names given to members are kept per household and not on
 * the account, so one account can be called differently in each home.
 */
import type { Account } from '../accounts.ts';
import type { Routes } from '../call.ts';
import type { Household } from '../households.ts';
import { placeNames } from '../../static/places.ts';
import { kept } from '../kept.ts';
import { bindThing } from '../bind-thing.ts';
import { Refusal } from '../refusal.ts';

/** What people are called in a home, where that isn't their user name. */
const names = kept<Household, Map<Account, string>>(() => new Map());

export const memberRoutes: Routes = {
  'GET member-management/get-home-service': (call) =>
    call.cloud.households.of(call.account).map((household) => homeRecord(household, call.account)),

  'POST member-management/create-home-service': (call) => {
    // The name is checked before the home is created, so a refusal leaves nothing behind.
    const name = call.text('homeName');
    if (!name) throw new Refusal(400);
    const household = call.cloud.households.create(call.account, 'empty', { name });
    household.homeAddress = call.text('homeAddress');
    household.homeAreaCode = call.text('homeAreaCode');
    return homeRecord(household, call.account);
  },

  'POST member-management/rename-home-service': (call) => {
    const { household } = call;
    // The name is set on every call, but address and area code only when they are sent, so leaving
    // them out keeps the old ones.
    household.home.name = call.text('newName');
    if (call.has('newAddress')) household.homeAddress = call.text('newAddress');
    if (call.has('newAreaCode')) household.homeAreaCode = call.text('newAreaCode');
  },

  'POST member-management/delete-home-service': (call) => {
    const { household } = call;
    // The owner may delete the home whoever else is in it; another member is refused with 547 as
    // long as the home has more than one.
    if (household.owner !== call.account && household.members.size > 1) throw new Refusal(547);
    call.cloud.households.remove(household);
  },

  'POST member-management/set-default-home-service': (call) => {
    // The default is stored on the account, so members of one home can have different defaults.
    call.account.defaultHome = call.household.home.homeId;
  },

  'POST member-management/transfer-owner-service': (call) => {
    const household = ownedHousehold(call.household, call.account);
    // The new owner must already be a member. The old one stays in the home as an ordinary member.
    household.owner = member(household, call.text('memberId'));
  },

  'POST member-management/exit-home-service': (call) => {
    const { household } = call;
    // The owner can't leave, since the home would keep an owner who isn't a member. Ownership has
    // to be transferred first.
    if (household.owner === call.account) throw new Refusal(547);
    household.members.delete(call.account);
  },

  'POST member-management/delete-member-service': (call) => {
    const household = ownedHousehold(call.household, call.account);
    const leaving = member(household, call.text('memberId'));
    // For the same reason, owners can't remove themselves here either.
    if (leaving === household.owner) throw new Refusal(547);
    household.members.delete(leaving);
  },

  'GET member-management/get-home-qrcode-service': (call) => ({
    qrCode: call.cloud.households.invitation(call.household),
  }),

  'POST member-management/join-home-service': (call) => ({
    homeId: call.cloud.households.join(call.account, call.text('qrCode')).home.homeId,
  }),

  'POST member-management/add-member-service': (call) => {
    const { household } = call;
    // Looks through the accounts of the whole cloud, not the home's members, because the person
    // isn't one yet.
    const added = call.cloud.accounts.find(({ userId }) => userId === call.text('memberId'));
    if (!added) throw new Refusal(652);
    household.members.add(added);
    // Without a name nothing is stored, and the member list falls back to the user name.
    if (call.text('memberName')) names(household).set(added, call.text('memberName'));
  },

  'POST member-management/rename-member-service': (call) => {
    const { household } = call;
    names(household).set(member(household, call.text('memberId')), call.text('memberName'));
  },

  'GET member-management/get-home-members-service': (call) => {
    const { household } = call;
    const { members, owner } = household;
    return [...members].map((account) => ({
      memberId: account.userId,
      memberName: names(household).get(account) ?? account.userName,
      username: account.userName,
      telephone: account.telephone,
      homeOwner: account === owner,
    }));
  },

  'GET member-management/home-gateway-service': (call) => call.household.home.mainGateway ?? '',

  // Whether the gateway may take the lead in this home; the app then asks the user.
  'PUT member-management/home-gateway-service': (call) => ({
    checkKeep: Number(!call.household.home.leader),
  }),

  'POST member-management/home-gateway-service': (call) => ({
    serialNo: bindThing(call),
    engineering: 0,
  }),

  'DELETE member-management/home-gateway-service': (call) =>
    call.household.home.removeDevice(call.text('serialNo')),
};

/**
 * The same home gives different records to different accounts: isOwner, default and the language
 * of the place names depend on who asks. Any language but "en" gets the Chinese names.
 */
function homeRecord(household: Household, account: Account): object {
  const { home } = household;
  return {
    homeId: home.homeId,
    homeName: home.name,
    homeAddress: household.homeAddress,
    homeAreaCode: household.homeAreaCode,
    ...placeNames(household.homeAreaCode, account.lang === 'en' ? 'en' : 'zh'),
    isOwner: household.owner === account,
    homeOwner: household.owner.userName,
    isEngMode: household.isEngMode,
    default: account.defaultHome === home.homeId,
  };
}

/**
 * Gives back the household it was handed, so that a route can check and fetch in one step.
 */
function ownedHousehold(household: Household, account: Account): Household {
  if (household.owner !== account) throw new Refusal(547);
  return household;
}

/**
 * Finds a member by user id within this home. An account that exists in the cloud but isn't in the
 * home is refused with 547.
 */
function member({ members }: Household, memberId: string): Account {
  const found = [...members].find(({ userId }) => userId === memberId);
  if (!found) throw new Refusal(547);
  return found;
}
