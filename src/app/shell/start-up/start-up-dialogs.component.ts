/*
 * Turns the user's taps in the two start-up dialogs into changes of the signals in
 * `StartUpChecks`, and keeps no state of its own.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { exitApp } from '../../platform/app-life';
import { openPublicPage } from '../../platform/browser';
import { BaseDialogComponent } from '../../components/base-dialog/base-dialog.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CustomToastService } from '../../service/custom-toast.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { UserService } from '../../service/user.service';
import { StartUpChecks } from './start-up-checks';

/** Newer legal texts to accept, and devices whose firmware has to be upgraded. */
@Component({
  selector: 'app-start-up-dialogs',
  templateUrl: './start-up-dialogs.component.html',
  styleUrl: './start-up-dialogs.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BaseDialogComponent, TranslatePipe],
})
export class StartUpDialogsComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  protected readonly checks = inject(StartUpChecks);

  /**
   * Without pending texts the chain gives undefined, and that is what `openPublicPage` receives.
   */
  protected openPolicy(): void {
    openPublicPage(this.checks.latestTermData()?.policy?.url[this.user.getCurrentLang()]);
  }

  protected exit(): void {
    // Clearing the signal here bypasses `agree`, so nothing is stored as accepted. When `exitApp`
    // returns false, the texts stay pending behind the alert.
    if (exitApp()) this.checks.latestTermData.set(null);
    else this.toast.showAlertMessage('disagreed', 'disagreed_tip', 'confirm');
  }

  protected upgradeDevices(): void {
    // The home stays marked as checked, so its list does not come back with the next firmware
    // check, unless another home was checked in between.
    this.checks.closeFirmwareDialog();
    this.navigator.navigateForward('/manage/equip');
  }
}
