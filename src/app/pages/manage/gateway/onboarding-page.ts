import { Directive, signal } from '@angular/core';
import { SetUpPage } from '../../device/set-up/set-up-page';
import { type SetUpDialog, SetUpRun } from './flows/set-up-run';
import { injectSetUpServices } from './flows/set-up-services';

/** A page that shows a gateway's set-up while the phone is on its hotspot, and after. */
@Directive()
export abstract class OnboardingPage extends SetUpPage {
  protected readonly app = injectSetUpServices();
  protected readonly dialog = signal<SetUpDialog>('none');

  /** @param path the page's own */
  protected beginRun(path: string): SetUpRun {
    return new SetUpRun(this.app, {
      visit: this.visit,
      isInFront: () => this.navigator.isActive(path),
      show: (dialog) => this.dialog.set(dialog),
      alert: (code, onRead) =>
        this.presentAlertMessage(code, onRead ? this.whileShown(onRead) : this.backToConfig()),
    });
  }

  /** For an alert's button, which may outlast the page. */
  protected backToConfig(): () => void {
    return this.whileShown(() => this.navigator.navigateBack('/manage/gateway-config'));
  }
}
