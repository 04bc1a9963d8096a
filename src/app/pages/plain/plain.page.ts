import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { ShareModule } from '../share/share.module';

/** The title of an area whose own pages are still to come, and the way back. */
@Component({
  selector: 'app-plain',
  template: `
    <ion-content>
      <header class="page-bar">
        <button type="button" class="page-bar-back" (click)="onBack()">
          <app-icon name="back" />
          <span class="sr-only">{{ 'back' | translate }}</span>
        </button>
        <h1>{{ title | translate }}</h1>
      </header>
    </ion-content>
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
