import { getDeviceType } from '../../../service/device/type-lists';
import { getFilterDevicesByType } from '../../../service/intelligent/catalogue';
import type { StepDraft } from '../../../service/intelligent/editing-state';
import type { SceneStep } from '../../../service/model/scene';
import type { PageParams } from '../../../service/navigator/navigator.service';

/** Where a tap on a step leads, and what that page is handed. A step that needs no page has none. */
export interface StepPage {
  draft: StepDraft;
  /** The types that the device picker offers. */
  filter?: readonly string[];
  page?: [url: string, param?: PageParams];
}

const PICKER = '/scene/device';

/** A template's place, and a trigger whose device is gone, lead straight to the choice of a device. */
export function conditionPage(condition: SceneStep): StepPage {
  const { type, is_template, isDelete, device } = condition;
  if (!is_template && !isDelete) return { draft: condition, page: ['/scene/condition'] };
  const draft = { type };
  const filter = is_template ? condition.filterDevices : type === 'lock' ? [] : alike(condition);
  const replacing = !!isDelete && { isReplaceDevice: true, conditionOrAction: 'condition' };
  if (type === 'sensor' || type === 'lock') {
    return { draft, filter, page: [PICKER, { type: 'sensor', ...replacing }] };
  }
  if (type !== 'device') return { draft, page: ['/scene/condition_timer'] };
  const keys = replacing && { bleFreeDeviceShouldShow: !!device?.type?.includes('BlemeshFree') };
  return { draft, filter, page: [PICKER, { type: 'switch', ...replacing, ...keys }] };
}

/** An action whose device is gone can be deleted on its page, or given another device. */
export const actionPage = (action: SceneStep): StepPage =>
  action.is_template ? choiceFor(action) : { draft: action, page: ['/scene/action_list'] };

export function choiceFor(action: SceneStep): StepPage {
  const { type, is_template, isDelete, delay = 0 } = action;
  const replacing = !!isDelete && { isReplaceDevice: true, conditionOrAction: 'action' };
  const pages: Partial<Record<string, StepPage['page']>> = {
    device: [PICKER, { type: 'device', ...replacing }],
    scene: ['/scene/list'],
    security: ['/scene/security'],
  };
  const filter = is_template ? action.filterDevices : alike(action);
  return { draft: { type, delay }, filter, page: pages[type] };
}

const alike = ({ device }: SceneStep) => getFilterDevicesByType(getDeviceType(device));
