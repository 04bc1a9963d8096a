import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  signal,
} from '@angular/core';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { HttpApiService } from '../../service/api/http-api.service';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { ConfirmCommandService, errorIn } from '../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { CmdMgrEvent } from '../../service/event/cmd-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { DeviceReach } from '../../service/helper/device-reach';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import type { ReplyEvent } from '../../service/model/reply-event';
import type { EditingScene, SceneStep } from '../../service/model/scene';
import { SecurityService } from '../../service/security.service';
import { TextService } from '../../service/text.service';
import { Visit } from '../../utils/visit';
import { type SceneLine, sceneLines } from './scene-lines';

const ANSWER_MS = 30_000;
const LINE_MS = 200;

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
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly reach = inject(DeviceReach);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private showing = new Visit();

  protected readonly visible = signal(false);
  protected readonly scene = signal<Partial<EditingScene> | undefined>(undefined);
  protected readonly status = signal<'going' | 'done' | 'failed'>('going');
  /** Why it has failed, where that is known. */
  protected readonly reason = signal('');
  protected readonly lines = signal<readonly SceneLine[]>([]);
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
    this.api.executeScene(scene.id, this.home.getHomeId() ?? '').subscribe((reply) => {
      const hasFailed = reply?.code !== 200;
      if (!showing.closed) this.onSceneExecuteResp(!hasFailed, reply?.code);
      else if (hasFailed) this.tellFailure(scene, reply?.code);
    });
    return closed;
  }

  /** Who has closed the dialog in the meantime must still hear of it. */
  private tellFailure({ name = '' }: Partial<EditingScene>, code?: number): void {
    const reason = this.reasonOf(code) || 'home.scene_failed';
    this.toast.showFailToast(`${name}: ${this.texts.get(reason)}`);
  }

  /** Over the local link the home's devices still answer, so that a scene that doesn't run needs a word. */
  private reasonOf(code?: number): string {
    if (this.discover.isOffline()) return 'home.scene_needs_internet';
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
    const { texts, security: ranges } = this;
    const devices = this.uiData.getDevices();
    const isAway = (action: SceneStep) => this.isAway(action);
    this.scene.set(scene);
    this.lines.set(sceneLines(scene.actions ?? [], { texts, ranges, devices, isAway }));
    this.revealed.set(0);
    this.status.set('going');
    this.reason.set('');
    this.visible.set(true);
    showing.after(ANSWER_MS, () => this.status() === 'going' && this.onSceneExecuteResp(false));
    return new Promise((resolve) => showing.add(resolve));
  }

  /** Of a remote, its hub. */
  private isAway({ id, device }: SceneStep): boolean {
    const parts = this.uiData.getDeviceParts(device?.irDeviceId ?? id ?? '');
    return !parts.some((part) => this.reach.isServed(part));
  }

  hide(): void {
    this.visible.set(false);
    this.showing.unsubscribe();
  }

  /** An answer that comes late still corrects what the dialog says. */
  onSceneExecuteResp(succeeded: boolean, code?: number): void {
    const isFirst = this.status() === 'going';
    this.status.set(succeeded ? 'done' : 'failed');
    this.reason.set(succeeded ? '' : this.reasonOf(code));
    if (isFirst) {
      this.showing.every(LINE_MS, () =>
        this.revealed.update((count) => Math.min(count + 1, this.lines().length)),
      );
    }
  }
}
