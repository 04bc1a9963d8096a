import { Component, computed, inject, input, numberAttribute, viewChild } from '@angular/core';
import { Observable } from 'rxjs';
import { IntelligentService } from '../../../service/intelligent.service';
import { NO_ANSWER } from '../../../service/intelligent/cloud-lists';
import { serialOf } from '../../../service/model/device';
import type { StepPayload } from '../../../service/model/scene';
import { armingOf, withArming } from '../../../service/security/bindings';
import { sceneTone } from '../../scene/scene-tone';
import { ShareModule } from '../../share/share.module';
import { NOT_BOUND, ScopeDialogComponent } from '../scope-dialog/scope-dialog.component';
import { SecurityScreen } from '../security-screen';

const SAVE_MS = 10_000;

interface Row {
  reportId?: number;
  name: string;
  icon: string;
  tone: string;
  arming: ReturnType<typeof armingOf>;
  /** Empty when the range watches nothing any more. */
  rangeText: string;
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

  protected readonly arms = computed(() => this.type() !== 0);
  private readonly rows = computed<Row[]>(() => {
    const devices = this.uiData.getRoster();
    return this.uiData
      .getScenes()
      .filter(({ reportId }) => reportId)
      .map(({ reportId, name, icon, actions }) => {
        const arming = armingOf({ actions });
        const isValid = arming && this.security.isValidRange(arming.rangeID, devices);
        const rangeText = isValid ? this.security.getRangeText(arming.rangeID) : '';
        return {
          reportId,
          name,
          icon: icon || 'at-home',
          tone: sceneTone(icon),
          arming,
          rangeText,
        };
      });
  });
  readonly sceneUsableList = computed(() => this.rows().filter((row) => !this.isTaken(row)));
  readonly sceneDisableList = computed(() => this.rows().filter((row) => this.isTaken(row)));

  protected onSelect(row: Row): void {
    const active = (row.rangeText && row.arming?.rangeID) || NOT_BOUND;
    const request = { title: row.name, active, showUnbind: true, disarms: !this.arms() };
    this.scopeDialog().show((rangeID) => this.bind(row, rangeID), request);
  }

  bind({ reportId, arming }: Row, rangeID: number): void {
    if (rangeID === (arming?.rangeID ?? NOT_BOUND)) return;
    const gateway = serialOf(this.home.getGatewayInfo()) || undefined;
    if (!arming && !gateway) return this.toast.showErrorToast(2014);
    const payload = this.arms() ? { enable: 1, rangeID } : { enable: 0 };
    const effect = this.save(reportId, rangeID === NOT_BOUND ? undefined : payload, gateway);
    this.change({ effect, ms: SAVE_MS, error: 'timeout' });
  }

  /** It is bound the other way. */
  private isTaken({ arming }: Row): boolean {
    return !!arming && arming.arms !== this.arms();
  }

  /** The scene is written whole, so it is read first: another phone may have changed it. */
  private save(reportId?: number, payload?: StepPayload, gateway?: string): Observable<void> {
    const { intelligent, homeId } = this;
    return new Observable((receiver) => {
      const fail = (code: number) => receiver.error(code);
      const write = () => {
        const scene = intelligent.getStoredScene(reportId);
        if (receiver.closed) return;
        if (!intelligent.hasAllScenesOf(homeId)) return fail(NO_ANSWER);
        if (!scene) return fail(2009);
        const lists = withArming(scene.lists, payload, gateway);
        intelligent.editSecurityScene(homeId, { ...scene, lists }, () => receiver.next(), fail);
      };
      intelligent.getSceneListFromCloud(homeId, write, fail);
    });
  }
}
