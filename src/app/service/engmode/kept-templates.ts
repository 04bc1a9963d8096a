import { parseJson } from '../../utils/parse-json';
import { list } from '../../utils/shape';
import { type HouseTemplate, houseTemplate } from '../model/template';
import type { StorageService } from '../storage.service';
import type { WorkingTemplate } from './working-template';

const TEMPLATES = 'templates';
const UNFINISHED = 'inprogress_tpl';

const LISTS = [
  'toInstallRooms',
  'toInstallDevices',
  'toInstallScenes',
  'toInstallAutoList',
] as const;
export type TemplateList = (typeof LISTS)[number];

/** How far an installation over the gateway's own hotspot has got. */
export interface UnfinishedInstallRecord extends Pick<WorkingTemplate, TemplateList> {
  name: string;
  /** The gateway's serial number. */
  sn: string | null;
  page: string;
}

type Texts = Pick<StorageService, 'getLocalStorageItem' | 'setLocalStorageItem'>;

/** The list of templates for when the cloud tells none, and the record of an unfinished installation. */
export class KeptTemplates {
  constructor(
    private readonly storage: Texts,
    private readonly template: WorkingTemplate,
  ) {}

  getTemplates(): HouseTemplate[] {
    return list(houseTemplate)(this.read(TEMPLATES));
  }

  setTemplates(templates: readonly HouseTemplate[]): void {
    this.write(TEMPLATES, templates);
  }

  getUnfinished(): UnfinishedInstallRecord | undefined {
    return (this.read(UNFINISHED) || undefined) as UnfinishedInstallRecord | undefined;
  }

  setUnfinished(page: string, sn: string | null): void {
    const name = this.template.newTemplateName;
    this.write(UNFINISHED, { name, sn, page, ...this.fields(LISTS) });
  }

  /** Renews these lists in the record, if there is one. */
  renewUnfinished(names: readonly TemplateList[]): void {
    const record = this.getUnfinished();
    if (record) this.write(UNFINISHED, { ...record, ...this.fields(names) });
  }

  clearUnfinished(): void {
    this.write(UNFINISHED, null);
  }

  private fields(names: readonly (keyof WorkingTemplate)[]): object {
    return Object.fromEntries(names.map((name) => [name, this.template[name]]));
  }

  private read(key: string): object | false {
    return parseJson(this.storage.getLocalStorageItem(key));
  }

  private write(key: string, value: object | null): void {
    this.storage.setLocalStorageItem(key, JSON.stringify(value));
  }
}
