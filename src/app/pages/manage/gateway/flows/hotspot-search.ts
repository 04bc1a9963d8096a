import { isGatewayHotspot } from '../../../../utils/hotspot';
import type { SetUpRun } from './set-up-run';

export interface SearchView {
  /** The hotspots among which the user must choose. */
  offer(names: string[]): void;
  /** The user must join by hand. */
  giveUp(): void;
  onJoined(): void;
}

const SCAN_MS = 15_000;
const SCAN_LIMIT_MS = 120_000;
/** The phone has joined before it has an address there. */
const SETTLE_MS = 5_000;
const MAX_RETRY_COUNT = 3;

/** Finds a gateway's hotspot and joins it, which only Android lets an app do. */
export class HotspotSearch {
  constructor(
    private readonly run: SetUpRun,
    private readonly view: SearchView,
  ) {}

  start(): void {
    const { record } = this.run.app;
    // The one that the phone is on has led nowhere.
    const searchesAnew = record.searchesAnew;
    record.searchesAnew = false;
    const decide = this.run.during((name: string) =>
      this.mayBeIt(name) && !searchesAnew ? this.settle() : this.scan(),
    );
    this.run.app.wifi.getCurrentWifi(decide, () => decide(''));
  }

  join(ssid: string, retries = 0): void {
    const { wifi } = this.run.app;
    this.run.wait('wait.connect_to_gateway', true);
    const failed = this.run.during(() => {
      if (retries < MAX_RETRY_COUNT) return this.join(ssid, retries + 1);
      this.run.endWait();
      this.view.giveUp();
    });
    wifi.connectToWifi(ssid, undefined, undefined, false, () => this.settle(), failed);
  }

  private scan(): void {
    const { toast, wifi } = this.run.app;
    const scanning = this.run.begin();
    const onList = this.run.during((list: { SSID: string }[]) => {
      // A network is listed once for each band.
      const names = [...new Set(list.map(({ SSID }) => SSID))].filter((name) => this.mayBeIt(name));
      if (!names.length) return;
      scanning.unsubscribe();
      if (names.length === 1) this.join(names[0]);
      else this.view.offer(names);
    }, scanning);
    const look = () => wifi.getWifiList(onList, () => undefined);
    scanning.every(SCAN_MS, look);
    scanning.after(SCAN_LIMIT_MS, () => {
      scanning.unsubscribe();
      toast.showErrorToast('scan_not_found');
      this.view.giveUp();
    });
    look();
  }

  /** Another one's hotspot may be open for minutes before the right one is: only the user joins that again. */
  private mayBeIt(name: string): boolean {
    return isGatewayHotspot(name) && !this.run.app.record.refused.includes(name);
  }

  private settle(): void {
    this.run.after(SETTLE_MS, () => this.view.onJoined());
  }
}
