import { Injectable, inject } from '@angular/core';
import { number, record } from '../utils/shape';
import { HttpApiService } from './api/http-api.service';

/** The notebook of a gateway's set-up, which runs over several pages. They read and write it themselves. */
@Injectable({ providedIn: 'root' })
export class GatewayService {
  private readonly api = inject(HttpApiService);

  /** Where the set-up started: "init", "device-select", "change_con_type", "replace_gateway" … */
  formPage = '';
  connectType?: 'wired' | 'wireless';

  /** The home's Wi-Fi, which the gateway is to join. */
  ssid = '';
  key = '';
  encryption = 'psk2';

  /** From the gateway's own reply: with both, the cloud binds it to the home. */
  randomNo = '';
  serialNo = '';
  /** The gateway that is being replaced. */
  oldSerialNo = '';
  /** What the new one is given is as old as this: "2026-03-02". */
  backupDay = '';

  /** The cloud's answer: anything but 0 has the user asked whether the gateway becomes the master. */
  checkKeep = 0;
  /** The user's answer: 2 makes it the master, 1 doesn't. */
  keep?: 1 | 2;

  /** The last hotspot has led to no gateway: the next search doesn't take it for granted. */
  searchesAnew = false;
  /** The hotspots that turned out to be another gateway's. */
  refused: string[] = [];
  /** The phone is changing networks because the set-up needs it: the connectivity manager looks away. */
  isAdding = false;
  /** The link to the hotspot is needed: it stays, also where mobile data reaches the internet. */
  holdsLink = false;

  /** Every road's first step, so that it inherits nothing from an abandoned one but the home's Wi-Fi. */
  beginAdd(): void {
    this.formPage = '';
    this.connectType = undefined;
    this.encryption = 'psk2';
    this.oldSerialNo = '';
    this.backupDay = '';
    this.isAdding = false;
    this.holdsLink = false;
    this.searchesAnew = false;
    this.refused = [];
    this.setNumber('', '');
  }

  setNumber(randomNo: string, serialNo: string): void {
    this.randomNo = randomNo;
    this.serialNo = serialNo;
    // The answers were given for another gateway.
    this.checkKeep = 0;
    this.keep = undefined;
  }

  setOldSerialNo(serialNo: string): void {
    this.oldSerialNo = serialNo;
  }

  setConnectType(connectType: 'wired' | 'wireless'): void {
    this.connectType = connectType;
  }

  /** Asks the cloud whether the user must choose how a gateway joins the home. */
  getCheckKeepVal(gateway: { homeId: string } & ({ serialNo: string } | { qrCode: string })) {
    const reply = record({ checkKeep: number });
    return this.api.httpRequest('put', 'member-management/home-gateway-service', gateway, reply);
  }
}
