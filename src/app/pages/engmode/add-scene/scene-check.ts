/*
 * Compares stored scenes and automations with the template's present devices and returns changed
 * copies, leaving the originals alone. Scenes hold their actions as objects, automations as JSON
 * text that is parsed first and written back as text. Both kinds go through renamed and isMissing.
 */
import {
  SecurityDeviceID,
  getDeviceType,
  isPanelGateway,
} from '../../../service/device/type-lists';
import { channelOf, hasChannels, partOf } from '../../../service/intelligent/device-states';
import { storedActions } from '../../../service/intelligent/stored-actions';
import type { SceneAction, StepPayload } from '../../../service/model/scene';
import type {
  TemplateAutomation,
  TemplateDevice,
  TemplateScene,
} from '../../../service/model/template';

// Scenes and automations with the names that their devices bear now, and marked where one has left the template.

type Devices = readonly TemplateDevice[];

export function checkedScene(scene: TemplateScene, devices: Devices): TemplateScene {
  // An action on SecurityDeviceID needs a sensor in the template: without one the scene counts as
  // missed, though no device id is absent.
  const isUnguarded =
    scene.lists.some(({ id }) => id === SecurityDeviceID) &&
    !devices.some((device) => getDeviceType(device) === 'sensor');
  return {
    ...scene,
    lists: scene.lists.map((action) => renamed(action, devices)),
    missed: isUnguarded || scene.lists.some((action) => isMissing(action, devices)),
  };
}

export function checkedAutomation(
  automation: TemplateAutomation,
  devices: Devices,
): TemplateAutomation {
  // Only items of type "device" get new names. Sensors keep theirs, but still count for missed
  // below.
  const [trigger, action] = [automation.trigger, automation.action].map((text) =>
    storedActions(text).map((item) => (item.type === 'device' ? renamed(item, devices) : item)),
  );
  return {
    ...automation,
    trigger: JSON.stringify(trigger),
    action: JSON.stringify(action),
    missed: [...trigger, ...action].some(
      (item) => ['device', 'sensor'].includes(item.type) && isMissing(item, devices),
    ),
  };
}

/**
 * SecurityDeviceID is not looked for among the devices, so it is never missing by itself.
 */
const isMissing = ({ id }: SceneAction, devices: Devices): boolean =>
  id !== SecurityDeviceID && !devices.some((device) => device.id === id);

function renamed(item: SceneAction, devices: Devices): SceneAction {
  const payload = item.payload as StepPayload | undefined;
  // The lights of a gateway have its id, and a switch's type.
  const device = devices.find(
    ({ id, type }) => id === item.id && (type === item.device?.type || isPanelGateway(type)),
  );
  if (!device || partOf(payload)) return item;
  const first = isPanelGateway(device.type) ? 1 : 0;
  // A panel gateway's channel names start at index 1, others at 0. Channel 2 thus reads index 1 +
  // 2 - 1 = 2 on a panel gateway and 0 + 2 - 1 = 1 elsewhere; without a channel, the first is
  // taken.
  const place = hasChannels(item.device) ? first + (channelOf(payload) ?? 1) - 1 : 0;
  const name = device.iconDevice[place]?.name;
  return name ? { ...item, name, device: { ...item.device, name } } : item;
}
