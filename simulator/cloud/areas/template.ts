import { randomUUID } from 'node:crypto';
import type { Call, Routes } from '../call.ts';
import type { Cloud } from '../cloud.ts';
import type { Household } from '../households.ts';
import { kept } from '../kept.ts';
import { bindThing } from '../bind-thing.ts';
import { Refusal } from '../refusal.ts';
import { sceneFrom } from './automation.ts';

interface TemplateDevice {
  id: string;
  name: string;
  type: string;
  realType?: string;
  icon: string;
  gatewayId?: string;
}

interface TemplateContent {
  devices: TemplateDevice[];
  gateways: TemplateDevice[];
  scenes: { id: string }[];
  automation: { id: string }[];
}

/** A home planned by an installer. Whoever knows the id can add it to their own list. */
interface HouseTemplate {
  temId: string;
  name: string;
  content: TemplateContent;
}

/** A template on its way into a new home. */
interface Installation {
  setupId: string;
  template: HouseTemplate;
  household: Household;
  process: 'home' | 'gateway' | 'device' | 'scene' | 'automation';
  /** Serial numbers by id of the template's gateway; the first one is the main gateway. */
  gateways: Map<string, string>;
  /** Devices of the home by id of the template's device. */
  devices: Map<string, string>;
  /** Scenes and automations of the home by their id in the template. */
  scenes: Map<string, { sceneId: string; since: number }>;
  /** Gateways and scene panels that have got their settings. */
  configured: Set<string>;
}

const templates = kept<Cloud, Map<string, HouseTemplate>>(() => new Map());
const installations = kept<Cloud, Map<string, Installation>>(() => new Map());

const TEMPLATES = 'app-management/house-template-service';
const SETUP = 'app-management/template-setup-service';
const SCENE_PANEL = /^(Velta)?Scene(Controller|Switch)/;
const CREATING_TAKES = 2_000;

export const templateRoutes: Routes = {
  [`GET ${TEMPLATES}`]: (call) =>
    [...call.account.templates].map((temId) => ({
      temId,
      name: templates(call.cloud).get(temId)?.name,
    })),

  [`POST ${TEMPLATES}`]: (call) =>
    addTemplate(call, call.text('name'), call.params['content'] as TemplateContent),

  [`PUT ${TEMPLATES}`]: (call) => void call.account.templates.add(templateOf(call, 'temId').temId),

  [`DELETE ${TEMPLATES}`]: (call) => void call.account.templates.delete(call.text('temId')),

  'GET app-management/template-service': (call) => ({ content: templateOf(call, 'temId').content }),

  // Others may have the template in their list, so a changed one is a new one.
  'PUT app-management/template-service': (call) => {
    const { temId, content } = templateOf(call, 'temId');
    call.account.templates.delete(temId);
    const changed = (call.params['content'] ?? content) as TemplateContent;
    return addTemplate(call, call.text('name'), changed);
  },

  [`GET ${SETUP}`]: (call) =>
    [...installations(call.cloud).values()]
      .filter(({ household }) => household.owner === call.account)
      .map(({ setupId, template, household, process, gateways }) => ({
        setupId,
        templateName: template.name,
        homeName: household.home.name,
        templateContent: JSON.stringify(template.content),
        process,
        progressGateway: [...gateways.values()].at(-1) ?? '',
      })),

  // The installer types the home's name to confirm; the home goes too.
  [`DELETE ${SETUP}`]: (call) => {
    const { setupId, household } = installationOf(call);
    if (household.home.name !== call.text('homeName')) throw new Refusal(654);
    call.cloud.households.remove(household);
    installations(call.cloud).delete(setupId);
  },

  [`POST ${SETUP}/home`]: (call) => {
    const template = templateOf(call, 'templateId');
    const name = call.text('homeName');
    const household = call.cloud.households.create(call.account, 'empty', { name });
    Object.assign(household, { homeAreaCode: call.text('homeAreaCode'), isEngMode: true });
    const installation: Installation = {
      setupId: randomUUID(),
      template,
      household,
      process: 'home',
      gateways: new Map(),
      devices: new Map(),
      scenes: new Map(),
      configured: new Set(),
    };
    installations(call.cloud).set(installation.setupId, installation);
    return {
      setupId: installation.setupId,
      homeId: household.home.homeId,
      homeName: name,
      isOwner: true,
      isEngMode: true,
    };
  },

  [`POST ${SETUP}/gateway`]: (call) => {
    const installation = installationOf(call);
    const { household, template, gateways } = installation;
    const gatewayId = call.text('gatewayId');
    const serialNo = bindThing(call.with({ ...call.params, homeId: household.home.homeId }));
    gateways.set(gatewayId, serialNo);
    installation.process = 'gateway';
    // The installer has already put up the devices: they wait near the gateway.
    for (const device of template.content.devices) {
      if (device.gatewayId !== gatewayId) continue;
      household.home.nearby.set(household.home.nextZigbeeId(), device.realType ?? device.type);
    }
  },

  [`GET ${SETUP}/gateway`]: (call) => {
    const { gateways, household, template } = installationOf(call);
    return template.content.gateways.map(({ id }) => {
      const serialNo = gateways.get(id) ?? '';
      return {
        gatewayId: id,
        status: serialNo ? 1 : 0,
        isMaster: serialNo && serialNo === [...gateways.values()][0] ? 1 : 0,
        serialNo,
        homeId: household.home.homeId,
      };
    });
  },

  [`GET ${SETUP}/device`]: (call) =>
    joinProgress(installationOf(call), call.text('progressGateway')),

  [`POST ${SETUP}/device`]: (call) => {
    installationOf(call).devices.set(call.text('deviceId'), call.text('serialNo'));
  },

  [`POST ${SETUP}/automation/scene/create`]: (call) => {
    const installation = installationOf(call);
    const isScene = call.text('type') === 'scene';
    installation.process = isScene ? 'scene' : 'automation';
    const scene = call.with({
      ...(call.params['automationCreateParams'] as object),
      sceneType: isScene ? 'scene' : 'auto',
      enable: 1,
    });
    const sceneId = installation.household.home.addScene(sceneFrom(scene)).id;
    const templateId = call.text(isScene ? 'sceneId' : 'automationId');
    installation.scenes.set(templateId, { sceneId, since: Date.now() });
  },

  [`GET ${SETUP}/automation/scene/schedule`]: (call) => {
    const { template, scenes } = installationOf(call);
    const progress = ({ id }: { id: string }) => {
      const made = scenes.get(id);
      const status = !made ? 0 : Date.now() - made.since < CREATING_TAKES ? 3 : 1;
      return { id, status, failReason: '', sceneId: made?.sceneId };
    };
    return {
      sceneList: template.content.scenes.map(progress),
      automationList: template.content.automation.map(progress),
    };
  },

  [`GET ${SETUP}/special`]: (call) => {
    const { template, configured } = installationOf(call);
    const { gateways, devices } = template.content;
    return [...gateways, ...devices.filter(({ type }) => SCENE_PANEL.test(type))].map(
      ({ id, type, name }) => ({ deviceId: id, type, name, status: configured.has(id) ? 1 : 0 }),
    );
  },

  [`POST ${SETUP}/special`]: (call) =>
    void installationOf(call).configured.add(call.text('deviceId')),

  [`GET ${SETUP}/home/finish`]: (call) => {
    const { setupId } = installationOf(call);
    installations(call.cloud).delete(setupId);
  },
};

function addTemplate(call: Call, name: string, content: TemplateContent): { temId: string } {
  if (!name || !Array.isArray(content?.devices)) throw new Refusal(400);
  const temId = randomUUID();
  templates(call.cloud).set(temId, { temId, name, content });
  call.account.templates.add(temId);
  return { temId };
}

function templateOf(call: Call, parameter: string): HouseTemplate {
  const template = templates(call.cloud).get(call.text(parameter));
  if (!template) throw new Refusal(1010);
  return template;
}

function installationOf(call: Call): Installation {
  const installation = installations(call.cloud).get(call.text('setupId'));
  if (installation?.household.owner !== call.account) throw new Refusal(654);
  return installation;
}

/** Which of the template's devices have joined. A new device takes the place of one of its type. */
function joinProgress(installation: Installation, serialNo: string): object {
  const { template, household, gateways, devices } = installation;
  const { home } = household;
  const served = template.content.devices.filter(
    ({ gatewayId }) =>
      gatewayId && gateways.has(gatewayId) && (!serialNo || gateways.get(gatewayId) === serialNo),
  );
  const taken = new Set(devices.values());
  const confirm = [];
  for (const thing of Object.values(home.things)) {
    for (const id of Object.keys(thing.devices ?? {})) {
      const joined = home.device(id);
      if (!/^(?!0+$)[\da-f]{16}$/.test(id) || !joined || taken.has(id)) continue;
      const place = served.find(
        (device) => !devices.has(device.id) && [device.type, device.realType].includes(joined.type),
      );
      if (place) devices.set(place.id, id);
      else confirm.push({ ...joined, id });
    }
  }
  if (devices.size) installation.process = 'device';
  return {
    confirm,
    finish: served
      .filter(({ id }) => devices.has(id))
      .map(({ id, type, name, icon, gatewayId }) => {
        const joined = devices.get(id)!;
        const { modelId } = home.device(joined) ?? {};
        return { deviceId: id, serialNo: joined, type, modelId, name, icon, gatewayId };
      }),
    uninstall: served.filter(({ id }) => !devices.has(id)).map(({ id }) => ({ deviceId: id })),
    gateways: [...gateways.values()].map((id) => ({ id, alive: home.device(id)?.alive ?? 0 })),
  };
}
