import { computed, effect, inject, signal, untracked } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { type TemplateContent, templateContent } from '../model/template';
import { StorageService } from '../storage.service';
import { UserInfoService } from '../user/user-info.service';
import { reconfigStoreTplData, reconfigTplData } from './template-format';
import type { WorkingTemplate } from './working-template';

/** Several installers may share a phone. An earlier version kept one draft for all, under the bare key. */
const KEY = 'engmode_tmp';
const keyOf = (userId: string | null) => `${KEY}_${userId}`;
/** A large template takes some time to put together: once for each turn of a page, and not while it is drawn. */
const WRITE_MS = 400;

interface Place {
  /** The step that it has reached, below "/engmode": "add-scene". */
  path: string;
  /** The template that it is to replace. */
  temId?: string;
  userId: string | null;
}

/** A template that the wizard has not brought to the cloud yet. */
export interface WizardSnapshot extends Place {
  newTemplateName: string;
  /** In the cloud's form, which holds each device once: a fifth as much to encrypt. */
  content: TemplateContent;
}

/** Keeps the wizard's work on the phone, so that neither leaving nor an empty battery loses it. */
export class WizardDraft {
  private readonly storage = inject(StorageService);
  private readonly userInfo = inject(UserInfoService);
  /** Set while the working template is the draft. */
  private readonly place = signal<Place | undefined>(undefined);
  private readonly work = computed(() => {
    const place = this.place();
    if (!place) return undefined;
    const { template } = this;
    const lists = {
      rooms: template.toInstallRooms,
      devices: template.toInstallDevices,
      gateways: template.toInstallGateWays,
      scenes: template.toInstallScenes,
      automation: template.toInstallAutoList,
    };
    return { ...place, newTemplateName: template.newTemplateName, lists };
  });
  /** What was written last, or what the wizard was opened with: only looking at a template leaves no draft. */
  private kept?: object;

  constructor(private readonly template: WorkingTemplate) {
    effect((onCleanup) => {
      if (!this.work()) return;
      const timer = setTimeout(() => this.write(false), WRITE_MS);
      onCleanup(() => clearTimeout(timer));
    });
  }

  follow(path: string, temId?: string): void {
    const isFirstStep = !this.place();
    this.place.set({ path, temId, userId: this.userInfo.getUserId() });
    if (isFirstStep) this.kept = this.work();
  }

  /** Brings to the phone what it doesn't have yet: at once, as the app may be about to end. */
  write(isLeaving = true): void {
    const work = untracked(this.work);
    if (!work || isEqual(work, this.kept)) return;
    this.kept = work;
    const { lists, ...about } = work;
    const content = reconfigStoreTplData({ ...lists, constructedRooms: [] });
    const snapshot: WizardSnapshot = { ...about, content };
    const text = JSON.stringify(snapshot);
    if (isLeaving) this.storage.setLocalStorageItem(keyOf(about.userId), text);
    else this.storage.renewLocalStorageItem(keyOf(about.userId), text);
  }

  /** The working template is about to become something else; the draft stays as it is now. */
  letGo(): void {
    this.write();
    this.place.set(undefined);
  }

  /** @param userId whose it is; he may not be signed in any more */
  clear(userId = this.userInfo.getUserId()): void {
    this.place.set(undefined);
    this.storage.removeLocalStorageItem(keyOf(userId));
    if (this.readAt(KEY, userId)) this.storage.removeLocalStorageItem(KEY);
  }

  /** That of another user is none, and stays his. */
  read(): WizardSnapshot | undefined {
    this.write();
    return this.readAt(keyOf(this.userInfo.getUserId())) ?? this.readAt(KEY);
  }

  private readAt(key: string, userId = this.userInfo.getUserId()): WizardSnapshot | undefined {
    const draft = parseJson(this.storage.getLocalStorageItem(key));
    const isHis = isRecord(draft) && draft['userId'] === userId;
    return isHis ? (draft as unknown as WizardSnapshot) : undefined;
  }

  restore(): WizardSnapshot | undefined {
    const draft = this.read();
    if (!draft) return undefined;
    const { template } = this;
    template.setNewTemplateName(draft.newTemplateName);
    const { rooms, devices, scenes, automation } = reconfigTplData(templateContent(draft.content));
    template.setToInstallAllData(rooms, devices, scenes, automation);
    return draft;
  }

  /** The template that the draft is to replace has another id now, or is gone. */
  retarget(temId: string, change: Partial<WizardSnapshot>): void {
    const draft = this.read();
    if (draft?.temId !== temId) return;
    const changed = { ...draft, ...change };
    this.storage.setLocalStorageItem(keyOf(draft.userId), JSON.stringify(changed));
  }
}
