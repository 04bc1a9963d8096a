import { isRecord, list, number, optional, record, type Shape, text } from '../../../utils/shape';
import { type HomeRecord, homeRecord } from '../../model/home';
import { templateSetup } from '../../model/installation';
import { userProfile } from '../../model/login';
import { securityHistory } from '../../model/security';
import { houseTemplate, type TemplateContent, templateContent } from '../../model/template';
import type { UserSettings } from '../../model/user-settings';
import type { WidgetCard, WidgetConfig, WidgetConfigs } from '../../model/widgets';
import type { Cloud } from './cloud';

/** Kept whole: other versions of the app may have written more into it. */
const settings: Shape<UserSettings | undefined> = (value) =>
  isRecord(value) ? (value as UserSettings) : undefined;

const cards = record({
  cards: list(
    record({
      type: text,
      items: list(record({ name: text, icon: optional(text) })),
    }) as Shape<WidgetCard>,
  ),
});
const widgetConfig = record({
  homeId: text,
  ios: cards,
  android_os: cards,
  sensor: list(record({ id: text })),
}) as Shape<WidgetConfig>;

/** By home id. A kept reply also carries a "message", which must not be saved as a home. */
const widgetConfigs: Shape<WidgetConfigs> = (value) =>
  Object.fromEntries(
    Object.entries(isRecord(value) ? value : {})
      .filter(([, config]) => isRecord(config))
      .map(([homeId, config]) => [homeId, widgetConfig(config)]),
  );

const page = (queryToken?: string, date?: string) => ({
  queryToken: queryToken || undefined,
  date: date || undefined,
});

/** `version` is "LATEST" when what is installed, or was accepted, is up to date. */
const appVersion = record({ version: text, url: text, required: text });
const legalText = list(record({ version: text, os: text, url: text }));
export type AppVersion = ReturnType<typeof appVersion>;
export type LegalTextVersions = ReturnType<typeof legalText>;

const templateHome: Shape<HomeRecord & { setupId: string }> = (value) => ({
  ...homeRecord(value),
  ...record({ setupId: text })(value),
});

type Latest<T> = T extends 'APP' ? AppVersion : LegalTextVersions;

/** The app itself: versions, settings, widgets, histories, and the installers' house templates. */
export const app = (cloud: Cloud) => ({
  /** An "optional" update may be declined. */
  getLatestAppVersion: <T extends 'APP' | 'AGREEMENT' | 'POLICY'>(
    type: T,
    os: string,
    version: string,
  ) =>
    cloud.post(
      'app-management/upgrade-service',
      { type, os, version },
      (type === 'APP' ? appVersion : legalText) as Shape<Latest<T>>,
    ),

  getRawDataService: () =>
    cloud.get('app-management/raw-data-service', undefined, optional(record({ info: settings }))),

  /** Replaces the whole document. */
  setRawDataService: (body: { info: UserSettings }) =>
    cloud.post('app-management/raw-data-service', body),

  /** The reply is the bare map of all homes. */
  getWidgetDataService: ({ freshOnly = false } = {}) =>
    cloud.getBare('app-management/widgets/config', widgetConfigs, freshOnly),

  /** Replaces the whole map. An empty reply means stored, too. */
  setWidgetDataService: (body: WidgetConfigs) => cloud.post('app-management/widgets/config', body),

  getUserMessage: () => cloud.get('app-management/user-message-service', undefined, userProfile),

  /** The alarms that a main gateway has raised, newest first. */
  geSecurityHistory: (serialNo: string, queryToken?: string, date?: string) =>
    cloud.get(
      'app-management/security-history-service',
      { serialNo, ...page(queryToken, date) },
      record({ result: list(securityHistory), queryToken: text }),
    ),

  /** The alarms of a sensor, newest first; `time` in milliseconds since the epoch. */
  getPirHistory: (serialNo: string, device: string, queryToken?: string, date?: string) =>
    cloud.get(
      'app-management/pir-history-service',
      { serialNo, device, ...page(queryToken, date) },
      record({
        result: list(
          record({ time: number, firstAlarm: optional(number), secondAlarm: optional(number) }),
        ),
        queryToken: text,
      }),
    ),

  uploadTplData: (name: string, content: TemplateContent) =>
    cloud.post('app-management/house-template-service', { name, content }),

  getAllTplData: () =>
    cloud.get('app-management/house-template-service', undefined, list(houseTemplate)),

  deleteTpl: (temId: string) => cloud.delete('app-management/house-template-service', { temId }),

  /** Adds a template that somebody shared to the installer's own. */
  getShareTpl: (temId: string) => cloud.put('app-management/house-template-service', { temId }),

  getTplData: (temId: string) =>
    cloud.get(
      'app-management/template-service',
      { temId },
      record({ content: optional(templateContent) }),
    ),

  /** Without content, a change of name. The template may have another id from then on. */
  configTemplate: (temId: string, name: string, content?: TemplateContent) =>
    cloud.put('app-management/template-service', { temId, name, content }, record({ temId: text })),

  getUnFinishedTpl: () =>
    cloud.get('app-management/template-setup-service', undefined, list(templateSetup)),

  /** 654: not the name of that home. */
  delUnfinishedTpl: (setupId: string, homeName: string) =>
    cloud.delete('app-management/template-setup-service', { setupId, homeName }),

  /** Creates the home in which the template is to be installed. */
  createTplHome: (templateId: string, homeName: string, homeAreaCode: string) =>
    cloud.post(
      'app-management/template-setup-service/home',
      { templateId, homeName, homeAreaCode },
      templateHome,
    ),

  /** Scenes that suit the gateway's devices. */
  getRecommendationService: (serialNo: string) =>
    cloud.get('app-management/recommendation-service', { serialNo }),
});
