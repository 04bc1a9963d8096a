import { Component, inject, input } from '@angular/core';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { ShareModule } from '../share/share.module';

/** In place of a page that is still to come: the title of its area, and the way back. */
@Component({
  selector: 'app-plain',
  template: `
    <vob-nav-bar [title]="title() | translate" (iconClick)="onBack()" />
    <ion-content />
  `,
  imports: [ShareModule],
})
export class PlainPage {
  private readonly navigator = inject(NavigatorService);

  readonly title = input('');

  onBack(): void {
    this.navigator.pop();
  }
}
