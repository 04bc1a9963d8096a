import { type EnvironmentInjector, createComponent } from '@angular/core';
import { HomeService } from '../../service/home.service';
import { CardGridComponent } from './card-grid/card-grid.component';
import { CardList } from './card-list';

/**
 * Makes the first room's cards, has them laid out and throws them away, all before the next frame. The phone has
 * then compiled their code and loaded their letters, which is most of what the first cards cost.
 */
export function rehearseCards(environmentInjector: EnvironmentInjector): void {
  const [room] = environmentInjector.get(HomeService).getRooms();
  if (!room) return;
  const grid = createComponent(CardGridComponent, { environmentInjector });
  const element = grid.location.nativeElement as HTMLElement;
  try {
    grid.setInput('cards', environmentInjector.get(CardList).getEquipments(room));
    grid.changeDetectorRef.detectChanges();
    document.body.appendChild(element).getBoundingClientRect();
  } finally {
    grid.destroy();
    element.remove();
  }
}
