import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewWillEnter } from '@ionic/angular/common';
import { UIDataService } from '../../../service/helper/ui-data.service';
import type { DeviceRecord } from '../../../service/model/device';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { getSafeParam } from '../../../utils/safe-param';
import { RemoteControllerCircleComponent } from '../../../components/remote-controller-circle/remote-controller-circle.component';
import { ShareModule } from '../../share/share.module';

/** The settings of a device. */
@Component({
  selector: 'app-equip-detail',
  templateUrl: './equip-detail.component.html',
  imports: [ShareModule, RemoteControllerCircleComponent],
})
export class EquipDetailComponent implements ViewWillEnter {
  private readonly navigator = inject(NavigatorService);
  private readonly route = inject(ActivatedRoute);
  private readonly uiData = inject(UIDataService);

  readonly device = signal<DeviceRecord | undefined>(undefined);
  readonly roomId = signal<string | undefined>(undefined);
  readonly hasSceneKeys = signal(false);

  ionViewWillEnter(): void {
    const device = this.uiData.getDeviceById(getSafeParam(this.route, 'id'));
    this.device.set(device);
    this.roomId.set(device && this.uiData.getDeviceRoomId(device.id));
    const isDimmerScenePanel = getSafeParam(this.route, 'dimmerScenePanel') === 'true';
    this.hasSceneKeys.set(isDimmerScenePanel || !!device?.type.includes('SceneSwitch'));
  }

  onBack(): void {
    this.navigator.pop();
  }
}
