import { Injectable, inject } from '@angular/core';
import { type Observable, map, of, switchMap } from 'rxjs';
import { AddingService } from './adding/adding.service';
import { HttpApiService } from './api/http-api.service';
import { CustomToastService } from './custom-toast.service';
import { GatewayService } from './gateway.service';
import { HomeService } from './home.service';
import { LogService } from './log.service';
import { isFresh } from './model/result';
import { NavigatorService } from './navigator/navigator.service';
import { TextService } from './text.service';

/** Adds the touch-panel gateway whose code the phone's camera has read, or puts it in another's place. */
@Injectable({ providedIn: 'root' })
export class TouchPanelLink {
  private readonly adding = inject(AddingService);
  private readonly api = inject(HttpApiService);
  private readonly gateway = inject(GatewayService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  /** For a link: the scan widget has a dialog of its own, with one more choice. */
  ask(code: string): void {
    this.toast.showAlertDialog(
      'scan.sure_add_touch_gateway',
      '',
      { text: 'scan.confirm', handler: () => this.add(code) },
      { text: 'scan.cancel', role: 'cancel' },
      false,
    );
  }

  add(code: string, asMaster = false): void {
    const homeId = this.home.getHomeId();
    const refusal = this.adding.refusalOf('TouchPanelGateway');
    if (refusal) {
      this.toast.showErrorToast(refusal);
    } else if (homeId) {
      this.toast.showWaitToast();
      this.roleOf(homeId, code, asMaster)
        .pipe(switchMap((keep) => this.api.bindTouchPanelGatewayWithQRCode(homeId, code, keep)))
        .subscribe((reply) => {
          if (reply?.code === 200 && reply.body.serialNo) {
            this.toast.hideToast();
            setTimeout(() => this.configure(reply.body.serialNo), 1000);
          } else {
            this.log.warn('TouchPanelLink add', reply?.code);
            this.toast.showErrorToast(reply?.code ?? 'network_error');
          }
        });
    }
  }

  replace(code: string): void {
    const homeId = this.home.getHomeId() ?? '';
    const { oldSerialNo } = this.gateway;
    this.toast.showWaitToast();
    this.api.replaceTouchPanelGatewayWithQRCode(oldSerialNo, homeId, code).subscribe((reply) => {
      if (reply?.code !== 200) {
        this.toast.showErrorToast(reply?.code ?? 'network_error');
        return;
      }
      this.toast.showSuccessMessageToast('replace_gateway');
      // Nothing that the app holds of the home is true any more.
      const reopen = () => {
        if (homeId === this.home.getHomeId()) this.navigator.navigateRoot('/welcome', { homeId });
      };
      setTimeout(() => this.home.initCurrentHome(reopen, reopen), 3000);
    });
  }

  /** 2 makes it the home's master. So does the cloud's word where the app knows of no other gateway. */
  private roleOf(homeId: string, qrCode: string, asMaster: boolean): Observable<1 | 2> {
    if (asMaster || this.home.isLed()) return of(asMaster ? 2 : 1);
    return this.gateway
      .getCheckKeepVal({ homeId, qrCode })
      .pipe(map((reply) => (isFresh(reply) && reply.body.checkKeep ? 2 : 1)));
  }

  private configure(serialNo: string): void {
    this.navigator.navigateForward('/manage/select-param', {
      id: serialNo,
      name: this.texts.get('device_type.TouchPanelGateway'),
    });
  }
}
