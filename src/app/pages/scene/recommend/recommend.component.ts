/*
 * Shows the recommended scenes as a grid of cards, or an icon with a short notice when there are
 * none. The list comes from `IntelligentService`; this page starts no download of its own. Its
 * only action is the way back.
 */
import { Component, computed, inject } from '@angular/core';
import { IntelligentService } from '../../../service/intelligent.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';
import { ImageCardComponent } from '../image-card/image-card.component';

/** All recommended scenes, as the scenes page has downloaded them. */
@Component({
  selector: 'app-recommend',
  template: `
    <vob-nav-bar fullWidth [title]="'scene.recommend' | translate" (iconClick)="onBack()" />
    <ion-content class="page">
      @if (recommends().length) {
        <div class="cards">
          @for (content of recommends(); track $index) {
            <image-card [content]="content" />
          }
        </div>
      } @else {
        <div class="empty">
          <app-icon name="scene_def" [size]="58" />
          <h2>{{ 'scene.no_recommend' | translate }}</h2>
        </div>
      }
    </ion-content>
  `,
  styles: `
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 300px), 1fr));
      gap: 14px;
      padding: var(--space-1);
    }
  `,
  imports: [ShareModule, ImageCardComponent],
})
export class RecommendComponent {
  private readonly intelligent = inject(IntelligentService);
  private readonly navigator = inject(NavigatorService);

  /**
   * Being computed, it is worked out again only when a signal that `getRecommends` reads has
   * changed.
   */
  protected readonly recommends = computed(() => this.intelligent.getRecommends());

  onBack(): void {
    // Names its target, so the way back leads to the scenes page from wherever this one was
    // opened.
    this.navigator.navigateBack('/scene');
  }
}
