/*
 * Answers the requests about house templates. The templates themselves are stored by id in one map
 * that is reached through the cloud, while an account holds just a set of ids. Listing therefore
 * looks the names up, and taking a template off an account's list leaves it in the map for others
 * who have the id. Adding, changing and the demo home all go through `addTemplate`, and looking
 * one up by a request's field goes through `templateOf`.
 */
import { randomUUID } from 'node:crypto';
import type { Account } from '../accounts.ts';
import type { Call, Routes } from '../call.ts';
import type { Cloud } from '../cloud.ts';
import { DEMO_TEMPLATE } from '../demo-template.ts';
import { kept } from '../kept.ts';
import { Refusal } from '../refusal.ts';

export interface TemplateDevice {
  id: string;
  name: string;
  type: string;
  realType?: string;
  icon: string;
  typeName?: string;
  gatewayId?: string;
  payload?: object;
}

interface TemplateContent {
  rooms?: { fullName: string; devlists?: string[] }[];
  devices: TemplateDevice[];
  gateways: TemplateDevice[];
  scenes: { id: string }[];
  automation: { id: string }[];
}

/** A home planned by an installer. Whoever knows the id can add it to their own list. */
export interface HouseTemplate {
  temId: string;
  name: string;
  content: TemplateContent;
}

const templates = kept<Cloud, Map<string, HouseTemplate>>(() => new Map());

const TEMPLATES = 'app-management/house-template-service';

export const templateRoutes: Routes = {
  [`GET ${TEMPLATES}`]: (call) =>
    [...call.account.templates].map((temId) => ({
      temId,
      name: templates(call.cloud).get(temId)?.name,
    })),

  [`POST ${TEMPLATES}`]: (call) =>
    addTemplate(call, call.text('name'), call.params['content'] as TemplateContent),

  // `templateOf` comes first so that an unknown id is refused with 1010 and never gets into the
  // list. Adding an id twice changes nothing, because the list is a set.
  [`PUT ${TEMPLATES}`]: (call) => void call.account.templates.add(templateOf(call, 'temId').temId),

  [`DELETE ${TEMPLATES}`]: (call) => void call.account.templates.delete(call.text('temId')),

  'GET app-management/template-service': (call) => ({ content: templateOf(call, 'temId').content }),

  // Others may have the template in their list, so a changed one is a new one.
  'PUT app-management/template-service': (call) => {
    const { temId, content } = templateOf(call, 'temId');
    // Without new content the old is carried over, so a request with just a name makes a renamed
    // copy. Both templates then share one content object.
    const changed = (call.params['content'] ?? content) as TemplateContent;
    // The new one is added before the old one leaves the list: if the name is empty, `addTemplate`
    // throws here and the account keeps what it had.
    const added = addTemplate(call, call.text('name'), changed);
    call.account.templates.delete(temId);
    return added;
  },
};

export const addDemoTemplate = (cloud: Cloud, account: Account) =>
  addTemplate({ cloud, account }, DEMO_TEMPLATE.name, DEMO_TEMPLATE.content);

function addTemplate(
  { cloud, account }: Pick<Call, 'cloud' | 'account'>,
  name: string,
  content: TemplateContent,
): { temId: string } {
  // The `?.` lets missing content end in the same 400 as content without a list of devices.
  if (!name || !Array.isArray(content?.devices)) throw new Refusal(400);
  const temId = randomUUID();
  templates(cloud).set(temId, { temId, name, content });
  account.templates.add(temId);
  return { temId };
}

export function templateOf(call: Call, parameter: string): HouseTemplate {
  const template = templates(call.cloud).get(call.text(parameter));
  if (!template) throw new Refusal(1010);
  return template;
}
