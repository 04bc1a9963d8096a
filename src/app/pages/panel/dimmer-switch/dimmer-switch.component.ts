import { Component, computed, inject, signal } from '@angular/core';
import { finalize } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import type { EditingScene } from '../../../service/model/scene';
import { getDeviceDisplayName } from '../../../utils/device-icon-util';
import { ShareModule } from '../../share/share.module';
import { LightControlsComponent } from '../light/light-controls.component';
import { LightPanel } from '../light/light-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';

const KEYS = [1, 2];

/** One channel of a dimmer on the wall. Its work mode tells whether the lamp there can be dimmed. */
@Component({
  selector: 'app-dimmer-switch',
  templateUrl: './dimmer-switch.component.html',
  styleUrl: './dimmer-switch.component.scss',
  imports: [ShareModule, PanelFrameComponent, LightControlsComponent],
})
export class DimmerSwitchComponent extends LightPanel {
  private readonly http = inject(HttpApiService);
  private readonly intelligent = inject(IntelligentService);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);

  readonly deviceName = computed(() => getDeviceDisplayName(this.device()));
  readonly workModel = computed(() => this.device().payload?.workMode?.[this.switchIndex()] ?? 0);
  /** The scene on each key of the switch; none on a free one. */
  readonly sceneList = signal<(EditingScene | undefined)[]>([]);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.initSceneList();
  }

  protected override canDim(): boolean {
    if (this.workModel()) return super.canDim();
    this.toast.showMessageToast('open_smart_light_mode', 3000, 'alert');
    return false;
  }

  private initSceneList(): void {
    this.toast.showWaitToast('', { canLeave: true });
    this.visit.add(
      this.http
        .getSceneSwitchList(this.userInfo.getHomeId() ?? '', this.deviceId())
        .pipe(finalize(() => this.toast.hideToast()))
        .subscribe((reply) => {
          const keys = reply?.code === 200 ? reply.body : {};
          const scenes = this.intelligent.getSceneList();
          this.sceneList.set(
            KEYS.map((key) => scenes.find(({ id }) => id && id === keys[key]?.autoId)),
          );
        }),
    );
  }
}
