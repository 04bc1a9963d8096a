import { Directive, inject, signal, viewChild } from '@angular/core';
import type { Observable } from 'rxjs';
import { ProgressTipDialogComponent } from '../../../components/progress-tip-dialog/progress-tip-dialog.component';
import { BIND_LIMIT_MS, BOUND_ELSEWHERE, bindInCloud } from '../../../service/api/bind-in-cloud';
import { HttpApiService } from '../../../service/api/http-api.service';
import type { TextCode } from '../../../service/custom-toast.service';
import { countDown } from '../../../utils/countdown';
import { Visit } from '../../../utils/visit';
import { GatewayDialogComponent } from '../../manage/gateway-dialog/gateway-dialog.component';
import { READING_MS, SetUpPage } from './set-up-page';

/** A device that has the right password is in the network by then. */
const DOUBT_MS = 25_000;

/** A page that puts a device on the Wi-Fi and binds it. Its template holds the progress, and the causes of a failure. */
@Directive()
export abstract class ProvisioningPage extends SetUpPage {
  protected readonly api = inject(HttpApiService);
  protected readonly homeId = this.home.getHomeId() ?? '';

  /** What the progress dialog says. */
  protected readonly tip = signal('');
  protected readonly doubt = signal('');
  protected readonly secondsLeft = signal<number | undefined>(undefined);
  protected readonly progress = viewChild.required(ProgressTipDialogComponent);
  private readonly failure = viewChild(GatewayDialogComponent);
  protected readonly limitMs: number = BIND_LIMIT_MS;
  private limit = new Visit();
  /** At the limit the user hears what may be wrong. The work goes on behind that: he may wait longer. */
  protected startLimit(): void {
    this.cancelLimit();
    this.limit = this.begin();
    this.limit.add(countDown(this.limitMs / 1000, (left) => this.secondsLeft.set(left)));
    this.limit.after(this.limitMs, () => this.showCauses());
  }

  protected cancelLimit(): void {
    this.limit.unsubscribe();
  }

  /** Unless this part ends soon, the user hears what is wrong most often. */
  protected doubtPassword(joining: Visit): void {
    joining.after(DOUBT_MS, () => this.doubt.set('gateway.bind_dialog.likely_password'));
    joining.add(() => this.doubt.set(''));
  }

  protected showCauses(): void {
    this.finish();
    this.failure()?.show();
  }

  protected finish(): void {
    this.cancelLimit();
    this.progress().hide();
    this.failure()?.hide();
  }

  protected servBind(part: Visit, serialNo: string, randomNo: string, onBound: () => void): void {
    const request = () => this.api.bindGateway(this.homeId, serialNo, randomNo);
    this.awaitCloud(part, bindInCloud(request), serialNo, () => {
      onBound();
      this.succeed('bind', () => this.openNaming(serialNo));
    });
  }

  protected awaitCloud(
    part: Visit,
    answer: Observable<number>,
    id: string,
    onBound: () => void,
  ): void {
    const refused = (code: TextCode) => {
      this.finish();
      const leave = this.whileShown(() => this.backToTip());
      const thing = /Gateway|Socket/.test(this.type()) ? 'socket' : 'lock';
      this.presentAlertMessage(code === BOUND_ELSEWHERE ? `${code}_${thing}` : code, leave);
    };
    const onAnswer = (code: number) => {
      if (code === 200) return onBound();
      this.ifRefused(id, onBound, (isKnown) => refused(isKnown ? code : 'not_known'), part);
    };
    part.add(answer.subscribe(onAnswer));
  }

  protected succeed(notice: 'bind' | 'change', leave: () => void): void {
    this.finish();
    this.toast.showSuccessMessageToast(notice);
    this.leadOn(READING_MS, leave);
  }
}
