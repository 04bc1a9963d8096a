import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { IntelligentService } from '../../../service/intelligent.service';
import {
  type Recommendation,
  recommendedScene,
} from '../../../service/intelligent/recommendations';
import { NavigatorService } from '../../../service/navigator/navigator.service';

/** A recommended scene, which can be tried out in the editor. */
@Component({
  selector: 'image-card',
  template: `
    @if (image()) {
      <img alt="" [src]="image()" (error)="image.set('')" />
    } @else {
      <app-room-picture />
    }
    <footer>
      <div>
        <h2>{{ content().name }}</h2>
        <p>{{ content().desc }}</p>
      </div>
      <button type="button" class="button small" (click)="tryOut()">
        {{ 'scene.try_out' | translate }}<span class="sr-only"> {{ content().name }}</span>
      </button>
    </footer>
  `,
  styleUrl: './image-card.component.scss',
  imports: [RoomPictureComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImageCardComponent {
  readonly content = input.required<Recommendation>();

  private readonly discover = inject(DiscoverHelperService);
  private readonly intelligent = inject(IntelligentService);
  private readonly navigator = inject(NavigatorService);
  protected readonly image = linkedSignal(() => this.content().image);

  protected tryOut(): void {
    if (!this.discover.canHomeEdit()) return;
    this.intelligent.cleanScene();
    this.intelligent.setCurrentScene(recommendedScene(this.content()));
    this.navigator.navigateForward('/scene/detail');
  }
}
