import { Directive, inject, signal, viewChild } from '@angular/core';
import { Subscription } from 'rxjs';
import { ProgressTipDialogComponent } from '../../../components/progress-tip-dialog/progress-tip-dialog.component';
import { BIND_LIMIT_MS, bindInCloud } from '../../../service/api/bind-in-cloud';
import { HttpApiService } from '../../../service/api/http-api.service';
import { GatewayDialogComponent } from '../../manage/gateway-dialog/gateway-dialog.component';
import { READING_MS, SetUpPage } from './set-up-page';

/** A page that puts a device on the Wi-Fi and binds it. Its template holds the two dialogs. */
@Directive()
export abstract class ProvisioningPage extends SetUpPage {
  protected readonly api = inject(HttpApiService);
  protected readonly homeId = this.home.getHomeId() ?? '';

  /** What the progress dialog says. */
  protected readonly tip = signal('');
  protected readonly progress = viewChild.required(ProgressTipDialogComponent);
  private readonly failure = viewChild.required(GatewayDialogComponent);
  private limit = Subscription.EMPTY;

  /** At the limit the user hears what may be wrong. Unless `giveUp` ends it, the work goes on behind that. */
  protected startLimit(giveUp?: () => void): void {
    this.cancelLimit();
    this.limit = this.visit.after(BIND_LIMIT_MS, () => {
      giveUp?.();
      this.showCauses();
    });
  }

  protected cancelLimit(): void {
    this.limit.unsubscribe();
  }

  protected showCauses(): void {
    this.finish();
    this.failure().show();
  }

  protected finish(): void {
    this.cancelLimit();
    this.progress().hide();
    this.failure().hide();
  }

  protected servBind(serialNo: string, randomNo: string, onBound: () => void): void {
    const binding = bindInCloud(() => this.api.bindGateway(this.homeId, serialNo, randomNo));
    this.visit.add(
      binding.subscribe((code) => {
        if (code === 200) {
          onBound();
          this.succeed('bind', () => this.openNaming(serialNo));
        } else {
          this.finish();
          this.presentAlertMessage(
            code,
            this.whileShown(() => this.backToTip()),
          );
        }
      }),
    );
  }

  protected succeed(notice: 'bind' | 'change', leave: () => void): void {
    this.finish();
    this.toast.showSuccessMessageToast(notice);
    this.visit.after(READING_MS, leave);
  }
}
