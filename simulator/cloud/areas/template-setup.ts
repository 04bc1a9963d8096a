/*
 * Lets an installer set up a new home from a template, step by step. Creating the home also
 * creates an Installation, which is kept per cloud under its setup id; the later calls find it
 * through installationOf and leave the work on gateways, devices, scenes and special settings to
 * it. The setup ends when it is finished, which keeps the home, or deleted, which removes it. An
 * account sees only the installations of homes that it owns and that still exist.
 */
import { bindThing } from '../bind-thing.ts';
import type { Call, Routes } from '../call.ts';
import type { Cloud } from '../cloud.ts';
import { Installation } from '../installation.ts';
import { kept } from '../kept.ts';
import { Refusal } from '../refusal.ts';
import { sceneFrom } from './automation.ts';
import { templateOf } from './template.ts';

/** Those that are not finished. */
const installations = kept<Cloud, Map<string, Installation>>(() => new Map());

const SETUP = 'app-management/template-setup-service';

export const templateSetupRoutes: Routes = {
  [`GET ${SETUP}`]: (call) =>
    [...installations(call.cloud).values()]
      .filter((installation) => isOf(call, installation))
      .map(({ setupId, template, household, process, progressGateway }) => ({
        setupId,
        templateName: template.name,
        homeName: household.home.name,
        templateContent: JSON.stringify(template.content),
        process,
        progressGateway,
      })),

  // The installer types the home's name to confirm; the home goes too.
  [`DELETE ${SETUP}`]: (call) => {
    const { setupId, household } = installationOf(call);
    // A wrong name is refused before anything is removed, with the same code as an unknown setup.
    if (household.home.name !== call.text('homeName')) throw new Refusal(654);
    call.cloud.households.remove(household);
    installations(call.cloud).delete(setupId);
  },

  [`POST ${SETUP}/home`]: (call) => {
    const template = templateOf(call, 'templateId');
    const name = call.text('homeName');
    // Template and name come before the creation of the home, so a refusal over either leaves no
    // empty home behind.
    if (!name) throw new Refusal(400);
    const household = call.cloud.households.create(call.account, 'empty', { name });
    // The home stays in engineering mode until the setup is finished.
    Object.assign(household, { homeAreaCode: call.text('homeAreaCode'), isEngMode: true });
    const installation = new Installation(template, household);
    const { setupId } = installation;
    installations(call.cloud).set(setupId, installation);
    const { homeId } = household.home;
    return { setupId, homeId, homeName: name, isOwner: true, isEngMode: true };
  },

  [`POST ${SETUP}/gateway`]: (call) => {
    const installation = installationOf(call);
    const { homeId } = installation.household.home;
    // The binding is passed as a function, so the installation decides when it runs. Since homeId
    // is spread last, the thing goes to the home of this setup whatever home the call names.
    installation.bindGateway(call.text('gatewayId'), call.number('isMaster'), () =>
      bindThing(call.with({ ...call.params, homeId })),
    );
  },

  [`GET ${SETUP}/gateway`]: (call) => installationOf(call).gatewayStates(),

  [`GET ${SETUP}/device`]: (call) =>
    installationOf(call).joinProgress(call.text('progressGateway')),

  [`POST ${SETUP}/device`]: (call) =>
    installationOf(call).bindDevice(
      call.text('progressGateway'),
      call.text('deviceId'),
      call.text('serialNo'),
    ),

  [`POST ${SETUP}/automation/scene/create`]: (call) => {
    // The kind also selects the parameter with the id: "scene" reads sceneId, anything else
    // automationId.
    const kind = call.text('type') === 'scene' ? 'scene' : 'automation';
    // The scene's own fields are nested in the call, so they are wrapped as a call of their own
    // for sceneFrom to read.
    const record = call.with({ ...(call.params['automationCreateParams'] as object) });
    installationOf(call).create(kind, call.text(`${kind}Id`), sceneFrom(record));
  },

  [`GET ${SETUP}/automation/scene/schedule`]: (call) => installationOf(call).schedule(),

  [`GET ${SETUP}/special`]: (call) => installationOf(call).specials(),

  [`POST ${SETUP}/special`]: (call) => installationOf(call).configure(call.text('deviceId')),

  // From now on it is a home like any other.
  [`GET ${SETUP}/home/finish`]: (call) => {
    const { household, setupId } = installationOf(call);
    // Although it is a GET, this changes state. The installation is forgotten, so further calls
    // with its setup id are refused.
    household.isEngMode = false;
    installations(call.cloud).delete(setupId);
  },
};

/** An installation ends with its home, too. */
function isOf({ cloud, account }: Call, { household }: Installation): boolean {
  // A home can also be deleted or handed to another owner outside the setup, which leaves the
  // installation in the map. Checking both here hides it from the list and from installationOf.
  return household.owner === account && !!cloud.households.find(household.home.homeId);
}

/**
 * Unknown setups, those of other accounts and those whose home is gone are all refused alike with
 * 654.
 */
function installationOf(call: Call): Installation {
  const installation = installations(call.cloud).get(call.text('setupId'));
  if (!installation || !isOf(call, installation)) throw new Refusal(654);
  return installation;
}
