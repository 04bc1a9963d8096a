import { Component, computed, inject, input } from '@angular/core';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { HomeService } from '../../../../service/home.service';
import { HomeKnowledge } from '../../../../service/home/home-knowledge';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';

/** A remote lives on an infrared hub: the user picks the room whose hub it will be. */
@Component({
  selector: 'app-infrared-main',
  templateUrl: './infrared-main.component.html',
  imports: [ShareModule],
})
export class InfraredMainComponent extends VisitedPage {
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly toast = inject(CustomToastService);

  readonly roomId = input<string>();

  protected readonly rooms = computed(() => this.home.getInfraredRoom());
  protected readonly isKnown = computed(() => this.knowledge.has('rooms'));

  override onBack(): void {
    this.navigator.navigateBack('/device', { roomId: this.roomId() });
  }

  protected onCheckRoom({ id, num }: { id: string; num: number }): void {
    if (num) this.navigator.navigateForward('/device/infrared/type', { roomId: id });
    else this.toast.showModuleErrorToast('infrared', 'add_first');
  }
}
