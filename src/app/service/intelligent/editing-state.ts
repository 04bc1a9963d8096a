import { signal } from '@angular/core';
import { isPanelGateway } from '../device/type-lists';
import type {
  DeviceTimerState,
  EditMotion,
  EditingScene,
  SceneStep,
  ValidTimeRecord,
} from '../model/scene';
import { ALWAYS } from './clock-time';
import { hasChannels } from './device-states';

/** The tabs of the scenes page. */
export type SceneKind = 'scene' | 'automation' | 'linkage' | 'light-group';

/** A trigger or an action in the making. It gets into the record only with a type. */
export type StepDraft = Partial<SceneStep>;
export type PickedDevice = Pick<SceneStep, 'id' | 'name' | 'payload' | 'device'>;

const LISTS = { condition: 'conditions', action: 'actions' } as const;
type Target = keyof typeof LISTS;

/**
 * What the pages of the editor hand to one another: the record, the trigger and the action in the making,
 * and what is being done with them. All that is read is a copy.
 */
export class EditingState {
  /** What the user works on; the scenes page opens on its tab. */
  readonly activeType = signal<SceneKind | undefined>(undefined);

  private readonly scene = signal<Partial<EditingScene>>({});
  private readonly drafts = { condition: signal<StepDraft>({}), action: signal<StepDraft>({}) };
  private motion: EditMotion = {};
  private timerList: readonly DeviceTimerState[] = [];
  private filterDevices: readonly string[] = [];
  private lastStamp = 0;
  /** Another one for each record that is begun: an editor that is returned to sees whether this is still its own. */
  turn: object = {};
  /** How each turn was left, for as long as a page holds it. */
  private readonly left = new WeakMap<object, () => void>();

  /** Begins with this record. The next page asks for it. */
  setCurrentScene(scene: Partial<EditingScene> = {}): void {
    this.leaveTurn({});
    this.put(scene);
  }

  /** For a page that is returned to: a link or a notice may have led to others, on which something else was begun. */
  resume(turn: object): void {
    if (turn === this.turn) return;
    const restore = this.left.get(turn);
    this.leaveTurn(turn);
    restore?.();
  }

  private leaveTurn(next: object): void {
    const { motion, timerList, filterDevices } = this;
    const scene = this.scene();
    const { condition, action } = this.drafts;
    const drafts = [condition(), action()];
    this.left.set(this.turn, () => {
      Object.assign(this, { motion, timerList, filterDevices });
      this.scene.set(scene);
      condition.set(drafts[0]);
      action.set(drafts[1]);
    });
    this.turn = next;
  }

  private put(scene: Partial<EditingScene>): void {
    this.scene.set({
      ...scene,
      conditions: scene.conditions?.map(withTypeIcon),
      actions: scene.actions?.map(withTypeIcon),
    });
  }

  getCurrentScene(): EditingScene & { validTime: ValidTimeRecord } {
    const scene = structuredClone(this.scene());
    const { id = '', name = '', icon = '', conditions = [], actions = [] } = scene;
    const validTime = scene.validTime ?? structuredClone(ALWAYS);
    return { ...scene, id, name, icon, conditions, actions, validTime };
  }

  /** Changes some fields of the record. */
  changeCurrentScene(change: Partial<EditingScene>): void {
    this.put({ ...this.scene(), ...change });
  }

  cleanScene(): void {
    this.setCurrentScene();
    this.setCondition();
    this.setAction();
    this.setMotion();
    this.setTimerList();
    this.setFilterDevices();
  }

  setCondition = (condition: StepDraft = {}): void => this.setDraft('condition', condition);
  getCondition = (): StepDraft => structuredClone(this.drafts.condition());
  setAction = (action: StepDraft = {}): void => this.setDraft('action', action);
  getAction = (): StepDraft => structuredClone(this.drafts.action());

  setMotion = (motion: EditMotion = {}): void => void (this.motion = { ...motion });
  getMotion = (): EditMotion => ({ ...this.motion });

  /** The states of the device's timer that is edited. */
  setTimerList(list: readonly DeviceTimerState[] = []): void {
    this.timerList = structuredClone(list);
  }
  getTimerList = (): DeviceTimerState[] => structuredClone([...this.timerList]);

  /** The types that the device picker offers; none means all. */
  setFilterDevices(types: readonly string[] = []): void {
    this.filterDevices = [...types];
  }
  getFilterDevices = (): string[] => [...this.filterDevices];

  /** Puts the trigger and the action into the record, each once: in place of the edited one, or at the end. */
  updateCurrentScene(): void {
    for (const target of ['condition', 'action'] as const) {
      const step = this.drafts[target]() as SceneStep;
      const list = [...(this.scene()[LISTS[target]] ?? [])];
      if (!step.type || list.some(({ timestamp }) => timestamp === step.timestamp)) continue;
      const { type, index = list.length } = this.motion;
      list.splice(type === 'edit' ? index : list.length, 1, step);
      this.changeCurrentScene({ [LISTS[target]]: list });
    }
  }

  /** Takes what the device picker or the value panel has chosen into the record. */
  saveDevice(picked: PickedDevice): void {
    const { type, target } = this.motion;
    const [condition, action] = [this.getCondition(), this.getAction()];
    if (!type) {
      // A new record gets its first trigger, then its first action; a second choice replaces the first.
      const first = action.type ? 'action' : 'condition';
      this.changeCurrentScene({ [LISTS[first]]: [] });
      this.save(first, { ...this.drafts[first](), ...picked });
    } else if (target === 'condition') {
      const kind = !condition.type || condition.type === 'timer' ? 'device' : condition.type;
      this.save(target, { type: kind, ...picked });
    } else if (target === 'action') {
      const { delay } = action;
      this.save(target, { type: 'device', ...(delay !== undefined && { delay }), ...picked });
    }
  }

  deleteCurrentCondition = (): void => this.delete('condition');
  deleteCurrentAction = (): void => this.delete('action');

  private setDraft(target: Target, draft: StepDraft): void {
    // Two steps that are set in the same millisecond are still two.
    this.lastStamp = Math.max(Date.now(), this.lastStamp + 1);
    this.drafts[target].set({ ...structuredClone(draft), timestamp: this.lastStamp });
  }

  private save(target: Target, draft: StepDraft): void {
    this.setDraft(target, draft);
    this.updateCurrentScene();
  }

  private delete(target: Target): void {
    const list = this.scene()[LISTS[target]];
    const left = list?.filter((_, index) => index !== this.motion.index);
    this.changeCurrentScene({ [LISTS[target]]: left });
  }
}

/** Only channels have icons of their own in a scene. */
function withTypeIcon(step: SceneStep): SceneStep {
  const { device } = step;
  if (!device || isPanelGateway(device.type) || hasChannels(device)) return step;
  return { ...step, device: { ...device, icon: device.type } };
}
