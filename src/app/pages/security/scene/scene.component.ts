/*
 * Shows the home's scenes that have a reportId in two groups: those that can be bound on this
 * page, and those already bound the other way. Both groups come from one list of rows, derived
 * from the stored scenes and the text of the range that they arm. A tap on a row opens the scope
 * dialog, and the range picked there goes to bind, which turns it into one change of the stored
 * scene.
 */
import { Component, computed, inject, input, numberAttribute, viewChild } from '@angular/core';
import { IntelligentService } from '../../../service/intelligent.service';
import { serialOf } from '../../../service/model/device';
import { armingOf, withArming } from '../../../service/security/bindings';
import { sceneTone } from '../../scene/scene-tone';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { ShareModule } from '../../share/share.module';
import { NOT_BOUND, ScopeDialogComponent } from '../scope-dialog/scope-dialog.component';
import { SecurityScreen } from '../security-screen';

interface Row {
  reportId?: number;
  name: string;
  icon: string;
  tone: string;
  arming: ReturnType<typeof armingOf>;
  rangeText: string;
  /** It watches nothing any more. */
  isRangeGone: boolean;
}

/** The manual scenes that arm the home when they run, or those that disarm it. */
@Component({
  selector: 'app-security-scene',
  templateUrl: './scene.component.html',
  styleUrls: ['../_screen.scss', './scene.component.scss'],
  imports: [ShareModule, ScopeDialogComponent],
})
export class SceneComponent extends SecurityScreen {
  private readonly intelligent = inject(IntelligentService);
  private readonly scopeDialog = viewChild.required(ScopeDialogComponent);

  /** 1 arms, 0 disarms. */
  readonly type = input(1, { transform: numberAttribute });

  /**
   * Anything but 0 arms, also a text that is no number, which numberAttribute turns into NaN.
   */
  protected readonly arms = computed(() => this.type() !== 0);
  private readonly rows = computed<Row[]>(() =>
    this.uiData
      .getScenes()
      .filter(({ reportId }) => reportId)
      .map(({ reportId, name, icon, actions }) => {
        const arming = armingOf({ actions });
        return {
          reportId,
          name,
          icon: icon || 'at-home',
          tone: sceneTone(icon),
          arming,
          rangeText: this.security.getRangeText(arming?.rangeID),
          isRangeGone: !!arming && this.isEmptyRange(arming.rangeID),
        };
      }),
  );
  readonly sceneUsableList = computed(() => this.rows().filter((row) => !this.isTaken(row)));
  readonly sceneDisableList = computed(() => this.rows().filter((row) => this.isTaken(row)));
  protected readonly drawn = frameByFrame(this.sceneUsableList);

  protected onSelect(row: Row): void {
    // A row whose range is gone is marked as not bound, and so is one without a rangeID.
    const active = (!row.isRangeGone && row.arming?.rangeID) || NOT_BOUND;
    const request = { sceneName: row.name, active, showUnbind: true, disarms: !this.arms() };
    void this.scopeDialog().show((rangeID) => this.bind(row, rangeID), request);
  }

  async bind({ reportId, arming }: Row, rangeID: number): Promise<void> {
    // A scene without arming counts as -1, so "Not bound" ends here for it. Where the bound range
    // is gone, the mark is -1 but arming.rangeID is not, so the same pick goes on and unbinds.
    if (rangeID === (arming?.rangeID ?? NOT_BOUND)) return;
    const gateway = serialOf(this.home.getGatewayInfo()) || undefined;
    // Only a first binding needs the gateway's serial; a scene that has an arming already goes on
    // without it.
    if (!arming && !gateway) return this.toast.showErrorToast(2014);
    const binding = this.arms() ? { enable: 1, rangeID } : { enable: 0 };
    const payload = rangeID === NOT_BOUND ? undefined : binding;
    const stored = this.intelligent.getStoredScenes().find((scene) => scene.reportId === reportId);
    // The lists are built from the scene handed to the callback, not from the row, so actions that
    // another phone has changed since stay.
    await this.writes.change(this.visit, this.records.scenes, stored?.id ?? '', (scene) => ({
      ...scene,
      lists: withArming(scene.lists, payload, gateway),
    }));
  }

  /** It is bound the other way. */
  private isTaken({ arming }: Row): boolean {
    // A scene without arming is never taken, so both pages offer it.
    return !!arming && arming.arms !== this.arms();
  }
}
