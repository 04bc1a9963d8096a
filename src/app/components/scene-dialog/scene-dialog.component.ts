import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { HttpApiService } from '../../service/api/http-api.service';
import { HttpService } from '../../service/api/http.service';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { ConfirmCommandService, errorIn } from '../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { CmdMgrEvent } from '../../service/event/cmd-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { DeviceReach } from '../../service/helper/device-reach';
import { GlobalService } from '../../service/helper/global.service';
import { GlobalUpdateService } from '../../service/global-update.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import type { ReplyEvent } from '../../service/model/reply-event';
import type { EditingScene, SceneStep } from '../../service/model/scene';
import { GuardState } from '../../service/security/guard-state';
import { TextService } from '../../service/text.service';
import { Visit } from '../../utils/visit';
import { differs } from './differs';
import { sceneLines } from './scene-lines';

const ANSWER_MS = 30_000;
const LINE_MS = 200;

/** "lost": it may have run, or not. */
type Answer = 'done' | 'failed' | 'lost';

/**
 * Shows how the running of a scene goes, and what the scene does. A page places one in its template and
 * calls `run`; a page in the pane may do so, too, since dialogs lie over the whole screen.
 */
@Component({
  selector: 'scene-dialog',
  templateUrl: './scene-dialog.component.html',
  styleUrl: './scene-dialog.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SceneDialogComponent {
  private readonly api = inject(HttpApiService);
  private readonly cmd = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly global = inject(GlobalService);
  private readonly guard = inject(GuardState);
  private readonly home = inject(HomeService);
  private readonly http = inject(HttpService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly reach = inject(DeviceReach);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly updates = inject(GlobalUpdateService);
  private showing = new Visit();
  private readonly answer = signal<Answer | 'going'>('going');
  /** Whether the home shows that the scene has run. */
  private readonly hasRun = signal<() => boolean>(() => false);

  protected readonly visible = signal(false);
  private readonly asked = signal<Partial<EditingScene> | undefined>(undefined);
  private readonly listed = computed(() => {
    const id = this.asked()?.id;
    return id ? this.uiData.getScenes().find((scene) => scene.id === id) : undefined;
  });
  /** The cloud runs it as it is now: another phone may have changed it. */
  protected readonly scene = computed(() => this.listed() ?? this.asked());
  protected readonly status = computed(() => {
    // Followed from the start: what is switched by hand afterwards takes nothing back.
    const hasRun = this.hasRun()();
    const answer = this.answer();
    if (answer !== 'lost') return answer;
    return hasRun ? 'done' : 'unknown';
  });
  private readonly cause = signal('');
  /** Why it has failed, or may have, where that is known. */
  protected readonly reason = computed(() => {
    if (this.status() === 'unknown') return this.cause();
    if (this.answer() !== 'failed') return '';
    const { id } = this.asked() ?? {};
    const isGone = id && !this.listed() && this.knowledge.isGone(id, 'scenes');
    return isGone ? 'errors.gone' : this.cause();
  });
  /** The devices that no order would reach when the scene was started. */
  private readonly away = signal<ReadonlySet<string | undefined>>(new Set());
  protected readonly lines = computed(() =>
    sceneLines(this.scene()?.actions ?? [], this.texts, ({ id }) => this.away().has(id)),
  );
  /** How many of the lines are in sight. */
  protected readonly revealed = signal(0);
  protected readonly isDone = computed(() => this.status() === 'done');

  constructor() {
    inject(DestroyRef).onDestroy(() => this.showing.unsubscribe());
  }

  /**
   * Has the cloud run one of its scenes. One without an id isn't there any more: it fails at once, and
   * nothing is sent. Resolves when the dialog is closed.
   */
  run(scene: Partial<EditingScene>): Promise<void> {
    const closed = this.show(scene);
    if (!scene.id) {
      this.onSceneExecuteResp(false);
      return closed;
    }
    const { showing } = this;
    const hasRun = this.hasRun();
    // Any other request leaves, whatever the last test of the internet has said.
    const isUnsent = this.http.isOffline();
    const end = (answer: Answer, cause = '') => {
      if (!showing.closed) return this.onAnswer(answer, cause);
      // Who has closed the dialog in the meantime must still hear of it.
      if (answer === 'done' || (answer === 'lost' && hasRun())) return;
      const reason = answer === 'lost' ? 'home.scene_unknown' : cause || 'home.scene_failed';
      const text = this.texts.get(reason);
      this.toast.showFailToast(`${scene.name ?? ''}: ${text}`);
    };
    const needsInternet = 'home.scene_needs_internet';
    this.api.executeScene(scene.id, this.home.getHomeId() ?? '').subscribe((reply) => {
      if (reply) return end(reply.code === 200 ? 'done' : 'failed', this.reasonOf(reply.code));
      if (isUnsent) return end('failed', needsInternet);
      // Over the local link the home's devices still answer, so that a scene that doesn't run needs a word.
      const isCutOff = this.global.isNetworkAvailable() === false;
      this.updates.lookAtHome(() => end('lost', isCutOff ? needsInternet : ''));
    });
    void this.knowledge.renew('scenes');
    return closed;
  }

  private reasonOf(code: number): string {
    const key = `errors.${code}`;
    return this.texts.find(key) ? key : '';
  }

  /** The same for an installer who tries a home out: the gateway is asked, and answers itself. */
  runOnGateway(scene: EditingScene): Promise<void> {
    const closed = this.show(scene);
    const stop = this.bus.subscribe(CmdMgrEvent.SceneExecuteRsp, (event: ReplyEvent) => {
      // All phones hear all answers: the next one is somebody else's.
      stop();
      this.onSceneExecuteResp(!errorIn(event));
    });
    this.showing.add(stop);
    const send = () => this.cmd.executeScene(scene.id, this.home.getHomeId() ?? '');
    const error = () => this.onSceneExecuteResp(false);
    this.showing.add(this.commands.leave(send).subscribe({ error }));
    return closed;
  }

  private show(scene: Partial<EditingScene>): Promise<void> {
    this.showing.unsubscribe();
    const showing = (this.showing = new Visit());
    const away = scene.actions?.filter((action) => this.isAway(action)) ?? [];
    this.away.set(new Set(away.map(({ id }) => id)));
    this.asked.set(scene);
    this.revealed.set(0);
    this.hasRun.set(this.effectOf(scene.actions));
    this.answer.set('going');
    this.visible.set(true);
    showing.after(ANSWER_MS, () => this.answer() === 'going' && this.onAnswer('lost'));
    return new Promise((resolve) => showing.add(resolve));
  }

  /** Of a remote, its hub. */
  private isAway({ id, device }: SceneStep): boolean {
    const parts = this.uiData.getDeviceParts(device?.irDeviceId ?? id ?? '');
    return !parts.some((part) => this.reach.isServed(part));
  }

  /** Tells whether all that wasn't so before is so by now; where there was nothing of the kind, it never is. */
  private effectOf(actions: readonly SceneStep[] = []): () => boolean {
    const due = actions.filter(
      (action) => !action.delay && (action.type === 'security' || !this.isAway(action)),
    );
    const isOpen = () => due.some((action) => this.isOpen(action));
    if (!isOpen()) return () => false;
    return linkedSignal<boolean, boolean>({
      source: () => !isOpen(),
      computation: (isSo, before) => isSo || !!before?.value,
    });
  }

  private isOpen({ type, id = '', payload = {} }: SceneStep): boolean {
    if (type !== 'security') {
      return this.uiData
        .getDeviceParts(id)
        .some(({ payload: told }) => differs(payload, { Level: told?.Mode?.[1]?.Level, ...told }));
    }
    const { status, rangeId } = this.guard.told() ?? {};
    return payload.enable ? !status || differs(payload.rangeID, rangeId) : status !== 0;
  }

  hide(): void {
    this.visible.set(false);
    this.showing.unsubscribe();
  }

  onSceneExecuteResp(succeeded: boolean): void {
    this.onAnswer(succeeded ? 'done' : 'failed');
  }

  /** One that comes late still corrects what the dialog says. */
  private onAnswer(answer: Answer, cause = ''): void {
    const isFirst = this.answer() === 'going';
    this.answer.set(answer);
    this.cause.set(cause);
    if (isFirst) {
      this.showing.every(LINE_MS, () =>
        this.revealed.update((count) => Math.min(count + 1, this.lines().length)),
      );
    }
  }
}
