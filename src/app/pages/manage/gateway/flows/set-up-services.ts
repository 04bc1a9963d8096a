import { inject } from '@angular/core';
import { connectionType } from '../../../../platform/network';
import { phoneKind } from '../../../../platform/phone';
import { HttpApiService } from '../../../../service/api/http-api.service';
import { CmdApiService } from '../../../../service/cmd/cmd-api.service';
import { CmdService } from '../../../../service/cmd/cmd.service';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { EngmodeService } from '../../../../service/engmode.service';
import { EventBusService } from '../../../../service/event/event-bus.service';
import { GatewayService } from '../../../../service/gateway.service';
import { GlobalUpdateService } from '../../../../service/global-update.service';
import { CertificateHelperService } from '../../../../service/helper/certificate-helper.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HomeService } from '../../../../service/home.service';
import { LogService } from '../../../../service/log.service';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { References } from '../../../../service/references';
import { StorageService } from '../../../../service/storage.service';
import { TextService } from '../../../../service/text.service';
import { WayOut } from '../../../../service/navigator/way-out';
import { WifiService } from '../../../../service/wifi.service';

/** All that the flows use of the app. */
export const injectSetUpServices = () => ({
  api: inject(HttpApiService),
  bus: inject(EventBusService),
  certificates: inject(CertificateHelperService),
  commands: inject(CmdApiService),
  connectivity: inject(DiscoverHelperService),
  engmode: inject(EngmodeService),
  home: inject(HomeService),
  log: inject(LogService),
  navigator: inject(NavigatorService),
  record: inject(GatewayService),
  references: inject(References),
  storage: inject(StorageService),
  texts: inject(TextService),
  toast: inject(CustomToastService),
  transport: inject(CmdService),
  updates: inject(GlobalUpdateService),
  wayOut: inject(WayOut),
  wifi: inject(WifiService),
  /** Android keeps the app on the Wi-Fi that it has joined. */
  isBoundToWifi: () => phoneKind() === 'android' && connectionType() === 'wifi',
});

export type SetUpServices = ReturnType<typeof injectSetUpServices>;
