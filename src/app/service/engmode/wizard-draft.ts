import { effect, inject, signal, untracked } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { StorageService } from '../storage.service';
import { UserInfoService } from '../user/user-info.service';
import { TEMPLATE_FIELDS, type WorkingTemplate } from './working-template';

const KEY = 'engmode_tmp';

interface Place {
  /** The step that it has reached, below "/engmode": "add-scene". */
  path: string;
  /** The template that it is to replace. */
  temId?: string;
  userId: string | null;
}

/** A template that the wizard has not brought to the cloud yet. */
export type WizardSnapshot = Place & Pick<WorkingTemplate, (typeof TEMPLATE_FIELDS)[number]>;

/** Keeps the wizard's work on the phone, so that neither leaving nor an empty battery loses it. */
export class WizardDraft {
  private readonly storage = inject(StorageService);
  private readonly userInfo = inject(UserInfoService);
  /** Set while the working template is the draft. */
  private readonly place = signal<Place | undefined>(undefined);
  /** What the wizard was opened with: only looking at a template leaves no draft. */
  private opened?: object;

  constructor(private readonly template: WorkingTemplate) {
    effect(() => {
      if (this.snapshot()) untracked(() => this.write());
    });
  }

  follow(path: string, temId?: string): void {
    const isFirstStep = !this.place();
    this.place.set({ path, temId, userId: this.userInfo.getUserId() });
    if (isFirstStep) this.opened = this.snapshot();
  }

  /** The working template is about to become something else; the draft stays as it is now. */
  letGo(): void {
    this.write();
    this.place.set(undefined);
  }

  clear(): void {
    this.place.set(undefined);
    this.storage.setLocalStorageItem(KEY, '');
  }

  /** That of another user is none. */
  read(): WizardSnapshot | undefined {
    const draft = parseJson(this.storage.getLocalStorageItem(KEY));
    const isHis = isRecord(draft) && draft['userId'] === this.userInfo.getUserId();
    return isHis ? (draft as unknown as WizardSnapshot) : undefined;
  }

  restore(): WizardSnapshot | undefined {
    const draft = this.read();
    if (!draft) return undefined;
    const { template } = this;
    template.setNewTemplateName(draft.newTemplateName);
    template.setToInstallAllData(
      draft.toInstallRooms,
      draft.toInstallDevices,
      draft.toInstallScenes,
      draft.toInstallAutoList,
    );
    template.setToInstallGateway(draft.toInstallGateWays);
    return draft;
  }

  /** The template that the draft is to replace has another id now, or is gone. */
  retarget(temId: string, change: Partial<WizardSnapshot>): void {
    const draft = this.read();
    if (draft?.temId !== temId) return;
    this.storage.setLocalStorageItem(KEY, JSON.stringify({ ...draft, ...change }));
  }

  private snapshot(): object | undefined {
    const place = this.place();
    if (!place) return undefined;
    const fields = TEMPLATE_FIELDS.map((name) => [name, this.template[name]]);
    return { ...place, ...Object.fromEntries(fields) };
  }

  private write(): void {
    const snapshot = this.snapshot();
    if (!snapshot || isEqual(snapshot, this.opened)) return;
    this.opened = undefined;
    this.storage.setLocalStorageItem(KEY, JSON.stringify(snapshot));
  }
}
