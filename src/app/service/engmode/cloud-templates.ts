import { Injectable, inject } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { EngmodeService } from '../engmode.service';
import { isFresh } from '../model/result';
import { type HouseTemplate, type TemplateContent, templateContent } from '../model/template';

/** As the cloud would tell it. */
const told = (content: unknown) => templateContent(JSON.parse(JSON.stringify(content ?? {})));

const idOf = ({ temId, uuid }: HouseTemplate) => temId || uuid || '';

/** The installer's templates, which get another id with each change. */
@Injectable({ providedIn: 'root' })
export class CloudTemplates {
  private readonly engmode = inject(EngmodeService);

  /** The id of the one with this name and content. Null: there is none. Nothing: the cloud can't tell just now. */
  async find(name: string, content: TemplateContent): Promise<string | null | undefined> {
    const templates = await this.engmode.getAllTplList();
    if (!isFresh(templates)) return undefined;
    for (const template of templates.body.filter((other) => other.name === name)) {
      const id = idOf(template);
      const reply = await this.engmode.getTplData(id);
      if (!isFresh(reply)) return undefined;
      if (isEqual(told(reply.body.content), told(content))) return id;
    }
    return null;
  }

  /** Whether the installer has it; nothing when the cloud can't tell just now. */
  async has(id: string): Promise<boolean | undefined> {
    const templates = await this.engmode.getAllTplList();
    return isFresh(templates) ? templates.body.some((each) => idOf(each) === id) : undefined;
  }

  /** Its id, which may be new, once it has this name. Null: it has another, or is gone. */
  async renamed(
    id: string,
    name: string,
    content?: TemplateContent,
  ): Promise<string | null | undefined> {
    const templates = await this.engmode.getAllTplList();
    if (!isFresh(templates)) return undefined;
    const held = templates.body.find((each) => idOf(each) === id);
    if (held) return held.name === name ? id : null;
    return content ? this.find(name, content) : null;
  }
}
