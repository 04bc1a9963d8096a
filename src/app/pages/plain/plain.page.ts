import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { ShareModule } from '../share/share.module';

/** The title of an area whose own pages are still to come, and the way back. */
@Component({
  selector: 'app-plain',
  template: `
    <vob-nav-bar [title]="title | translate" (iconClick)="onBack()" />
    <ion-content />
  `,
  imports: [ShareModule],
})
export class PlainPage {
  private readonly navigator = inject(NavigatorService);
  protected readonly title = inject(ActivatedRoute).snapshot.data['title'] as string;

  onBack(): void {
    this.navigator.pop();
  }
}
