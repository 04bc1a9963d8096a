/*
 * Offers a user without a home two ways on: a page that creates one, or the scan of a code to join
 * one. Either choice is first noted in `active`.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { ScanCodeWidgetComponent } from '../../../components/scan-code-widget/scan-code-widget.component';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';

/** The home's settings for a user who has no home: he makes one, or joins one. */
@Component({
  selector: 'app-no-home',
  templateUrl: './no-home.component.html',
  styleUrl: './no-home.component.scss',
  imports: [ShareModule, ScanCodeWidgetComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NoHomeComponent {
  private readonly navigator = inject(NavigatorService);
  /**
   * A required view child can be read only once the view exists, so it is read on a tap and not
   * during construction.
   */
  private readonly scanner = viewChild.required(ScanCodeWidgetComponent);

  /**
   * Undefined until the first tap. Nothing in this class resets it, so the last choice stays
   * marked.
   */
  protected readonly active = signal<'create' | 'join' | undefined>(undefined);

  onBack(): void {
    this.navigator.navigateBack('/userCenter');
  }

  protected onCreate(): void {
    this.active.set('create');
    this.navigator.navigateForward('/manage/create_home');
  }

  protected onJoin(): void {
    this.active.set('join');
    this.scanner().scanAction();
  }
}
