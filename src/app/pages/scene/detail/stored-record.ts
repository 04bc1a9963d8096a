import { computed, inject, signal } from '@angular/core';
import type { TextCode } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { MessageService } from '../../../service/helper/message.service';
import { type SaveForm, isSceneChanged } from '../../../service/intelligent/stored-form';
import type { EditingScene } from '../../../service/model/scene';
import { Visit } from '../../../utils/visit';
import { NameSaving } from '../../share/name-saving';
import { SceneStore } from './scene-store';

type Look = Pick<EditingScene, 'name' | 'icon'>;

interface Editor {
  visit(): Visit;
  /** As it is on the screen. */
  scene(): EditingScene;
  change(look: Partial<Look>): void;
  /** Shows below the name what is wrong. */
  say(text: string): void;
}

/**
 * The edited record as it is stored. A new name or icon goes there at once, while the user goes on: no device has
 * to do with it. All else that he has changed waits for "Save".
 */
export class StoredRecord {
  private readonly discover = inject(DiscoverHelperService);
  private readonly messages = inject(MessageService);
  private readonly names = inject(NameSaving);
  private readonly store = inject(SceneStore);
  private readonly known = signal<EditingScene | undefined>(undefined);
  /** Also in the phone's time: where that is another now, nothing has changed by it. */
  readonly scene = computed(() => {
    const known = this.known();
    return known && this.store.asKnown(known);
  });
  /** The new names and icons that are on their way, in the order in which they arrive. */
  private readonly sent = signal<readonly Partial<Look>[]>([]);
  readonly isSending = computed(() => this.sent().length > 0);
  /** Comes with the last of them. */
  arrival = Promise.resolve();
  /** What the list may still tell, though the last save is newer; that comes last. */
  private past: readonly SaveForm[] = [];

  constructor(private readonly editor: Editor) {}

  set(scene: EditingScene): void {
    this.known.set(scene);
    this.past = [];
  }

  /** With the name and icon that it is about to have. */
  latest = (): EditingScene => Object.assign({}, this.scene(), ...this.sent()) as EditingScene;

  /** As the list has it by now; nothing while that is older than the last save. */
  told(): EditingScene | undefined {
    const told = this.store.find(this.editor.scene());
    if (!told) return undefined;
    const form = this.store.getSceneSaveData(told);
    const place = this.past.findLastIndex((past) => !isSceneChanged(form, past));
    return place < 0 || place === this.past.length - 1 ? told : undefined;
  }

  async save(visit: Visit, form: SaveForm, opened?: SaveForm): Promise<boolean> {
    const scene = this.editor.scene();
    const saved = await this.store.save(visit, this, form, opened);
    if (saved) {
      this.note(scene, saved);
      this.takeLook(saved);
    }
    return !!saved;
  }

  /** The name and icon that it has got elsewhere, unless the user has changed them here. */
  takeLook(told: Look): void {
    const [known, now] = [this.known()!, this.editor.scene()];
    const fields = (['name', 'icon'] as const).filter((field) => now[field] === known[field]);
    const look = Object.fromEntries(fields.map((field) => [field, told[field]]));
    this.known.set({ ...known, ...look });
    this.editor.change(look);
  }

  saveLook(field: keyof Look): void {
    if (this.discover.canEdit()) this.arrival = this.sendLook(field);
    else this.editor.change({ [field]: this.latest()[field] });
  }

  private async sendLook(field: keyof Look): Promise<void> {
    const { editor, store } = this;
    const visit = editor.visit();
    const before = this.latest();
    const look: Partial<Look> = { [field]: editor.scene()[field] };
    this.sent.update((sent) => [...sent, look]);
    const isLast = () => this.sent().findLast((each) => field in each) === look;

    let failure: TextCode | undefined;
    const words = { notice: false, say: (error: TextCode) => (failure = error) } as const;
    const [now, opened] = [{ ...before, ...look }, before].map((it) => store.getSceneSaveData(it));
    const saved = await store.save(new Visit(), this, now, opened, words);
    // Signed out meanwhile: who is here now hears nothing of it.
    if (!saved && failure === undefined) return;
    await this.names.keep(visit, Promise.resolve(failure), (text) => isLast() && editor.say(text));

    if (saved) {
      this.note({ ...this.known()!, ...look }, saved);
    } else if (isLast() && !visit.closed && editor.scene()[field] === look[field]) {
      editor.change({ [field]: this.scene()![field] });
    }
    this.sent.update((sent) => sent.filter((each) => each !== look));
    // Whoever shows the record reads it again: this page, or one on which it was opened meanwhile.
    const { id } = editor.scene();
    this.messages.sendMessage({ source: 'app', action: 'update_scene', id });
  }

  private note(scene: EditingScene, saved: SaveForm): void {
    const told = this.store.find(scene);
    this.known.set(scene);
    this.past = [...this.past, ...(told ? [this.store.getSceneSaveData(told)] : []), saved];
  }
}
