import { Injectable, inject } from '@angular/core';
import { HttpApiService } from './api/http-api.service';
import { CustomToastService } from './custom-toast.service';
import { GatewayService } from './gateway.service';
import { HomeService } from './home.service';
import { LogService } from './log.service';
import { NavigatorService } from './navigator/navigator.service';
import { TextService } from './text.service';

const MAX_GATEWAYS = 4;

/** Adds the touch-panel gateway whose code the phone's camera has read, or puts it in another's place. */
@Injectable({ providedIn: 'root' })
export class TouchPanelLink {
  private readonly api = inject(HttpApiService);
  private readonly gateway = inject(GatewayService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  ask(code: string, replaceGateway = false): void {
    this.toast.showAlertDialog(
      'scan.sure_add_touch_gateway',
      '',
      {
        text: 'scan.confirm',
        handler: () => (replaceGateway ? this.replace(code) : this.add(code)),
      },
      { text: 'scan.cancel', role: 'cancel' },
      false,
    );
  }

  private add(code: string): void {
    const homeId = this.home.getHomeId();
    if (this.home.getGatewayInfo()?.type === 'Gateway_COO') {
      this.toast.showErrorToast('diff_type_gateway');
    } else if (this.home.getGateways().length >= MAX_GATEWAYS) {
      this.toast.showErrorToast('touch_panel_gateway_max_num');
    } else if (homeId) {
      this.toast.showWaitToast();
      this.api.bindTouchPanelGatewayWithQRCode(homeId, code).subscribe((reply) => {
        if (reply?.code === 200 && reply.body.serialNo) {
          this.toast.hideToast();
          setTimeout(() => this.configure(reply.body.serialNo), 1000);
        } else {
          this.log.warn('TouchPanelLink add', reply?.code);
          this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
        }
      });
    }
  }

  private replace(code: string): void {
    const homeId = this.home.getHomeId() ?? '';
    const { oldSerialNo } = this.gateway;
    this.toast.showWaitToast();
    this.api.replaceTouchPanelGatewayWithQRCode(oldSerialNo, homeId, code).subscribe((reply) => {
      if (reply?.code !== 200) {
        this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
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

  private configure(serialNo: string): void {
    this.navigator.navigateForward('/manage/select-param', {
      id: serialNo,
      name: this.texts.get('device_type.TouchPanelGateway'),
    });
  }
}
