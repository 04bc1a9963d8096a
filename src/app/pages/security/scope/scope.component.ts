import { Component, computed } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { SecurityScreen } from '../security-screen';

const MOST_RANGES = 16;

/** The sets of sensors that can be armed in place of the whole house. */
@Component({
  selector: 'app-scope',
  templateUrl: './scope.component.html',
  styleUrl: '../_screen.scss',
  imports: [ShareModule, GuardTroubleComponent],
})
export class ScopeComponent extends SecurityScreen {
  protected readonly ranges = computed(() => this.security.getSecurityRangeFromCloud());
  protected readonly mayAdd = computed(() => this.ranges().length < MOST_RANGES);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Back from the editor, its word of success is still to be read.
    this.load(this.reading() !== 'asked');
  }

  protected onAddRange(): void {
    this.navigator.navigateForward('/security/scope-detail');
  }

  protected onEditRange(id: number): void {
    this.navigator.navigateForward('/security/scope-detail', { id });
  }
}
