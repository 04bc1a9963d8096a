import { type Observable, NEVER, type Subscription } from 'rxjs';
import { remember } from '../../../../service/adding/remembered-wifi';
import { untilHeard } from '../../../../service/api/bind-in-cloud';
import type { TextCode } from '../../../../service/custom-toast.service';
import { CmdGatewayEvent } from '../../../../service/event/cmd-events';
import type { ReplyEvent } from '../../../../service/model/reply-event';
import type { Result } from '../../../../service/model/result';
import { isHotspot } from '../../../../utils/hotspot';
import { Visit } from '../../../../utils/visit';
import { ALL_DEVICES } from '../../../home/dashboard/room-entries';
import type { SetUpServices } from './set-up-services';

export type ReplaceStage = 'backup' | 'transfer' | 'replaced';
export type SetUpDialog = 'none' | 'progress' | 'help' | ReplaceStage;

/** Who answers on a hotspot: "gateway/info" calls the serial number `sn`. */
export interface Identity {
  data?: { randomNo?: string; serialNo?: string; sn?: string };
}

/** The page that shows a set-up. */
export interface SetUpHost {
  visit: Visit;
  isInFront(): boolean;
  show(dialog: SetUpDialog): void;
  /** Tells why it has ended; the way on leads back to the gateway's button, unless another is given. */
  alert(code: TextCode, onRead?: () => void): void;
}

/** How long the cloud is asked again, and how often. */
export interface Patience {
  window: Visit;
  pauseMs?: () => number;
}

/** Where the set-up goes on over the same hotspot. */
export const WIRED_PAGE = '/manage/gateway/wired';
/** The gateway needs a moment to store what it was told. */
export const BEFORE_EXIT_MS = 1_000;
const INTERNET_POLL_MS = 3_000;
const ONLINE_POLL_MS = 3_000;
const READING_MS = 2_000;

/** One visit's set-up of a gateway: the waits that all its flows are made of. None outlasts the visit. */
export class SetUpRun {
  readonly homeId: string;
  private isWaiting = false;

  constructor(
    readonly app: SetUpServices,
    readonly host: SetUpHost,
  ) {
    this.homeId = app.home.getHomeId() ?? '';
    host.visit.add(() => {
      app.record.isAdding = false;
      app.record.holdsLink = false;
      this.endWait();
      if (!app.navigator.leadsTo(WIRED_PAGE)) {
        app.wifi.leaveHotspot();
        app.connectivity.leaveAPMode();
      }
      host.show('none');
    });
  }

  /** A part of the run that can be ended by itself. */
  begin(within = this.host.visit): Visit {
    const part = new Visit();
    within.add(part);
    return part;
  }

  after(ms: number, work: () => void): Subscription {
    return this.host.visit.after(ms, work);
  }

  /** The gateway is in: whoever goes back now goes on, or the home would not know of it. */
  leadOn(ms: number, work: () => void): void {
    this.app.wayOut.leadOn(this.host.visit, ms, work);
  }

  /** A callback that does nothing once that part has ended. */
  during<A extends unknown[]>(work: (...args: A) => void, part = this.host.visit) {
    return (...args: A): void => void (part.closed || work(...args));
  }

  onReply<Data>(
    part: Visit,
    topic: `${string}/rsp`,
    receiver: (reply: ReplyEvent<Data>['data']) => void,
  ): void {
    const hear = this.during(({ data }: ReplyEvent<Data>) => receiver(data), part);
    part.add(this.app.bus.subscribe(topic, hear));
  }

  /**
   * Goes on only with the gateway that is meant. Another one's hotspot looks the same, and a phone joins it
   * unasked: nothing may be told to who hasn't said that he is it.
   */
  recognise(part: Visit, goOn: () => void): void {
    const { commands, record } = this.app;
    const asking = this.begin(part);
    // One that is in no home yet is sure to answer the other question.
    const isInHome = record.formPage === 'change_con_type';
    if (isInHome) commands.gatewayInfo();
    else commands.bindGateway();
    const answer = isInHome ? CmdGatewayEvent.InfoRsp : CmdGatewayEvent.BindRsp;
    this.onReply<Identity>(asking, answer, ({ data = {} }) => {
      asking.unsubscribe();
      if ((data.serialNo ?? data.sn) === record.serialNo) {
        record.randomNo = data.randomNo ?? record.randomNo;
        return goOn();
      }
      part.unsubscribe();
      this.refuse('is_other_gateway');
    });
  }

  /** The next try has to find another hotspot, and makes a link of its own. */
  refuse(code: TextCode): void {
    const { record, transport, wifi } = this.app;
    wifi.getCurrentWifi(
      (name) => record.refused.push(name),
      () => undefined,
    );
    transport.close();
    this.fail(code);
  }

  /** Puts up a waiting notice, unless one stands; it goes with the page. */
  wait(text?: string, canLeave = false): void {
    const { texts, toast } = this.app;
    if (!this.isWaiting) toast.showWaitToast(text && texts.get(text), { canLeave });
    this.isWaiting = true;
  }

  endWait(): void {
    if (this.isWaiting) this.app.toast.hideToast();
    this.isWaiting = false;
  }

  fail(code: TextCode, onRead?: () => void): void {
    this.app.record.isAdding = false;
    this.host.show('none');
    this.host.alert(code, onRead);
  }

  /** The gateway closes its hotspot, and the phone falls back to its usual network. */
  leaveHotspot(): void {
    // Without the internet it may have lost the time, which it needs to trust the cloud.
    this.app.commands.updateUTC(Math.round(Date.now() / 1000));
    this.app.commands.exitAPMode();
    this.app.record.holdsLink = false;
  }

  /** Asks anew each time: the last check may be from before the hotspot, and the next half a minute away. */
  waitForInternet(within: Visit, onBack: () => void): void {
    const { connectivity, wifi, isBoundToWifi } = this.app;
    const waiting = this.begin(within);
    const end = this.during(() => {
      waiting.unsubscribe();
      onBack();
    }, waiting);
    // Android may reach the internet by mobile data while the app is still bound to the hotspot.
    const onOnline = () =>
      isBoundToWifi() ? wifi.getCurrentWifi((name) => isHotspot(name) || end(), end) : end();
    waiting.every(INTERNET_POLL_MS, () => void connectivity.checkCurrentNetAvailable(onOnline));
  }

  /**
   * After a change of its uplink. Only what the cloud says of this gateway from now on counts: the phone
   * has heard nothing on the hotspot, and another gateway may be online.
   */
  waitForGateway(within: Visit, onOnline: () => void): void {
    const { home, record, toast, updates } = this.app;
    const read = () => updates.getThingShadowByHttp(look, again);
    const again = this.during(() => void within.after(ONLINE_POLL_MS, read), within);
    const look = this.during((isFresh: boolean) => {
      if (!isFresh || home.getDeviceById(record.serialNo)?.alive !== 1) return again();
      within.unsubscribe();
      this.rememberWifi();
      onOnline();
      toast.showSuccessMessageToast('change');
      // The home page takes the notice away.
      this.leadOn(READING_MS, () => this.openHome());
    }, within);
    this.waitForInternet(within, read);
  }

  /** Repeats a request until the cloud has heard of the gateway. Its answer ends the patience. */
  askCloud<T>(
    { window, pauseMs }: Patience,
    request: () => Observable<Result<T> | null>,
    onAnswer: (reply: Result<T>) => void,
  ): void {
    const ask = () => (this.host.isInFront() && !window.closed ? request() : NEVER);
    window.add(
      untilHeard(ask, pauseMs).subscribe((reply) => {
        window.unsubscribe();
        if (reply.code === 200) this.rememberWifi();
        onAnswer(reply);
      }),
    );
  }

  /** The gateway has joined with that password, so it is offered for the next device. */
  private rememberWifi(): void {
    const { log, record, storage } = this.app;
    if (record.connectType === 'wired') return;
    remember(storage, { ssid: record.ssid, password: record.key }).catch((error: unknown) =>
      log.warn('SetUpRun rememberWifi', error),
    );
  }

  /** Where the gateway is seen: it stands in no room. */
  openHome(): void {
    this.app.home.currentRoomId = ALL_DEVICES;
    this.app.navigator.navigateRoot('/welcome');
  }
}
