import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { RemoteControllerCircleComponent } from '../../../components/remote-controller-circle/remote-controller-circle.component';
import { ShareModule } from '../../share/share.module';

/** The settings of a device. */
@Component({
  selector: 'app-equip-detail',
  templateUrl: './equip-detail.component.html',
  imports: [ShareModule, RemoteControllerCircleComponent],
})
export class EquipDetailComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly uiData = inject(UIDataService);

  readonly id = input('');
  readonly dimmerScenePanel = input(false, { transform: booleanAttribute });

  readonly device = computed(() => this.uiData.getDeviceById(this.id()));
  readonly roomId = computed(() => this.uiData.getDeviceRoomId(this.id()));
  readonly hasSceneKeys = computed(
    () => this.dimmerScenePanel() || !!this.device()?.type.includes('SceneSwitch'),
  );

  onBack(): void {
    this.navigator.pop();
  }
}
