/*
 * Decides where an interrupted hotspot installation goes on. The kept record is first put back
 * into the working template; then its serial number, the connection and the gateway's own status
 * are checked in that order. Each outcome ends in one navigation or in a dialog, whose two buttons
 * lead to the same private exits that the checks use.
 */
import { stepPage } from './steps';
import { Injectable, inject } from '@angular/core';
import { CmdProxyService } from '../cmd/cmd-proxy.service';
import { CmdService } from '../cmd/cmd.service';
import { CustomToastService } from '../custom-toast.service';
import { EngmodeService } from '../engmode.service';
import { GatewayService } from '../gateway.service';
import { NavigatorService } from '../navigator/navigator.service';
import type { UnfinishedInstallRecord } from './kept-templates';

/** Takes up an installation over the gateway's own hotspot, which only that same gateway can finish. */
@Injectable({ providedIn: 'root' })
export class InstallResume {
  private readonly cmd = inject(CmdService);
  private readonly onboarding = inject(GatewayService);
  private readonly engmode = inject(EngmodeService);
  private readonly navigator = inject(NavigatorService);
  private readonly proxy = inject(CmdProxyService);
  private readonly toast = inject(CustomToastService);

  /** The phone is in a gateway's hotspot. */
  connectAPMode(): boolean {
    // Both must hold: a connection of another model counts as no hotspot, and sends the installer
    // to connect first.
    return this.cmd.isConnected() && this.cmd.model() === 'ws';
  }

  /**
   * The order matters: the status is asked only once the connected gateway has the recorded serial
   * number, so another gateway's answer can't decide about this record.
   */
  async unFinishProgress(): Promise<void> {
    const { engmode, navigator, proxy } = this;
    const record = engmode.getUnfinishedInstall();
    if (record) this.restore(record);
    // A record may be kept with a null serial number. It then goes the same way as no record at
    // all, though its lists have been restored by now.
    const sn = record?.sn;
    if (!sn) {
      engmode.setPatchInstallFlag(true);
      navigator.navigateForward(stepPage('install'), { from: 'engmode' });
    } else if (!this.connectAPMode()) {
      this.connectGateway();
    } else if (engmode.getGatewayInfo().sn !== sn) {
      this.notOriginalGn();
    } else if ((await proxy.getMassiveStatus()) !== 1) {
      // Any result other than 1 ends here, nothing at all included.
      this.giveUp();
    } else if (proxy.massiveStatusInfo?.status) {
      navigator.navigateForward(stepPage('wait-complete'), { from: 'unFinished' });
    } else {
      navigator.navigateForward(stepPage('install'), { from: 'gateway' });
    }
  }

  notOriginalGn(): void {
    this.toast.showAlertDialog(
      'gateway.not_original',
      undefined,
      { text: 'gateway.connect_other', handler: () => this.connectGateway() },
      { text: 'gateway.re_install', cssClass: 'secondary', handler: () => this.giveUp() },
    );
  }

  /** After a restart only the record knows what was scanned, and the first page would write over it. */
  private restore(record: UnfinishedInstallRecord): void {
    const { toInstallRooms, toInstallDevices, toInstallScenes, toInstallAutoList } = record;
    const { engmode } = this;
    engmode.closeTemplate();
    engmode.setToInstallAllData(
      toInstallRooms,
      toInstallDevices,
      toInstallScenes,
      toInstallAutoList,
    );
    // The hotspot pages have no title of their own and bear this name, so it must be back before
    // one of them opens.
    engmode.setNewTemplateName(record.name);
  }

  private connectGateway(): void {
    this.onboarding.beginAdd();
    this.navigator.navigateForward('/manage/gateway-get-wlan');
  }

  private giveUp(): void {
    this.engmode.clearUnfinishedTpl();
    this.navigator.navigateBack('/engmode');
  }
}
