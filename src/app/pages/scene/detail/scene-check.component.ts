/*
 * Sends the actions whose devices aren't yet in the wanted state as one confirmed command, then
 * matches the incoming reports against them. Success and failure both end in the same list, one
 * line per device, and the caller hears the outcome through the callback given to check.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { filter, finalize, forkJoin, take, tap } from 'rxjs';
import { BaseDialogComponent } from '../../../components/base-dialog/base-dialog.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { isNeedCheckSceneStep2Device } from '../../../service/device/type-derivation';
import { UIDataService } from '../../../service/helper/ui-data.service';
import {
  hasStatus,
  stepChannel,
  stepKind,
  stepName,
  stepValue,
} from '../../../service/intelligent/device-states';
import type { DeviceRecord } from '../../../service/model/device';
import type { SceneStep } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { isRecord } from '../../../utils/shape';
import type { Visit } from '../../../utils/visit';
import { joinWords } from '../../../utils/languages';

const CHECK_MS = 10_000;

/**
 * A scene with switches of the product line is tried before it is stored: this brings them into the state
 * that it sets, and shows how that went.
 */
@Component({
  selector: 'app-scene-check',
  templateUrl: './scene-check.component.html',
  styleUrl: './scene-check.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SceneCheckComponent {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);

  protected readonly visible = signal(false);
  protected readonly lines = signal<readonly { text: string; isOK: boolean }[]>([]);
  protected readonly isAllOK = computed(() => this.lines().every(({ isOK }) => isOK));
  /**
   * Runs check again with the same arguments. Devices that have arrived meanwhile are filtered
   * out, so only the rest are sent again.
   */
  protected retry?: () => void;
  private onEnd?: (isPassed: boolean) => void;

  /** @param onEnd is told once; at once when there is nothing to do */
  check(visit: Visit, actions: readonly SceneStep[], onEnd: (isPassed: boolean) => void): void {
    // Must come first: giveUp takes a visible dialog as a sign that a result was shown, so one
    // left open from the last round would keep it silent.
    this.visible.set(false);
    const checked = actions.filter((action) => this.needsCheck(action));
    if (!checked.length) return onEnd(true);
    this.onEnd = onEnd;
    this.retry = () => this.check(visit, actions, onEnd);

    // Remembers matching reports, so a device counts as done even if its stored record doesn't
    // show the state when the list is built.
    const confirmed = new Set<SceneStep>();
    // Reports that don't match are passed over. take(1) completes the stream at the first match,
    // which forkJoin needs from each action before it emits.
    const confirmation = (action: SceneStep) =>
      this.commands.reportsOf(action.id!).pipe(
        filter((report) => isAsMeant(action, report)),
        take(1),
        tap(() => confirmed.add(action)),
      );
    const show = () => {
      const isOK = (action: SceneStep) => confirmed.has(action) || this.hasArrived(action);
      this.lines.set(checked.map((action) => ({ text: this.textOf(action), isOK: isOK(action) })));
      this.visible.set(true);
    };
    // When another command has taken the wait over, there is no result to show.
    const giveUp = () => this.visible() || onEnd(false);
    // Mapping before includes sends every action, where some() would stop at the first success;
    // one accepted send is enough to go on. As finalize also runs on normal completion, giveUp
    // waits for a microtask, so that show can open the dialog first.
    this.commands.confirm(visit, {
      send: () => checked.map((action) => this.send(action)).includes(true),
      effect: forkJoin(checked.map(confirmation)).pipe(finalize(() => queueMicrotask(giveUp))),
      ms: CHECK_MS,
      notice: 'verify_scene',
      // The dialog tells of each device.
      error: () => undefined,
      done: show,
      failed: show,
    });
  }

  protected onComplete(): void {
    this.visible.set(false);
    this.onEnd?.(this.isAllOK());
  }

  /**
   * Devices already as meant are left out, so a scene that matches the home passes without a
   * dialog.
   */
  private needsCheck(action: SceneStep): boolean {
    const device = action.type === 'device' ? this.uiData.getDeviceById(action.id) : undefined;
    if (!device || !isNeedCheckSceneStep2Device(device.modelId)) return false;
    return isRecord(action.payload?.status) && !isAsMeant(action, device);
  }

  /**
   * Stands in when no matching report was caught. A matching stored state doesn't count unless the
   * device is alive.
   */
  private hasArrived(action: SceneStep): boolean {
    const device = this.uiData.getDeviceById(action.id);
    return !!device?.alive && isAsMeant(action, device);
  }

  private send({ id, device, payload }: SceneStep): boolean {
    return this.api.controlDevicePayload(id!, device!.type!, payload!);
  }

  /**
   * The inequality flips the verb for curtains: where hasStatus is true, a switch reads turn_on
   * and a curtain turn_off.
   */
  private textOf(action: SceneStep): string {
    // Curtains count from open.
    const isOn = hasStatus(action) !== (stepKind(action) === 'curtain');
    const verb = this.texts.get(isOn ? 'scene_panel.turn_on' : 'scene_panel.turn_off');
    return joinWords(this.texts, verb, stepName(action));
  }
}

/**
 * Takes a report as well as a stored device, since only the payload is read. A payload without the
 * step's channel is no match, so the wait goes on. Comparing as numbers lets "1", 1 and true
 * agree.
 */
function isAsMeant(action: SceneStep, { payload }: Partial<DeviceRecord>): boolean {
  const told = isRecord(payload?.status) ? payload.status[stepChannel(action)] : undefined;
  return told !== undefined && Number(told) === Number(stepValue(action, 'status'));
}
