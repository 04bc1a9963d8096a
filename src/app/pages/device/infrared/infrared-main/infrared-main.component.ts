import { Component, computed, inject, input } from '@angular/core';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { HomeService } from '../../../../service/home.service';
import { DEVICES, HomeKnowledge } from '../../../../service/home/home-knowledge';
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
  /** Before, a room or a hub may only not have been read yet. */
  protected readonly isKnown = computed(() => this.knowledge.has(...DEVICES));

  override onBack(): void {
    this.navigator.navigateBack('/device', { roomId: this.roomId() });
  }

  protected async onCheckRoom({ id }: { id: string }): Promise<void> {
    const hasHub = () => this.rooms().some((room) => room.id === id && room.num);
    if (!hasHub() && !(await this.knowledge.ensure(this.visit, ...DEVICES))) return;
    if (hasHub()) this.navigator.navigateForward('/device/infrared/type', { roomId: id });
    else this.toast.showModuleErrorToast('infrared', 'add_first');
  }
}
